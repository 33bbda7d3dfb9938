import type { Layer } from 'konva/lib/Layer';
import { Transformer } from 'konva/lib/shapes/Transformer';
import { WhiteboardShapeType } from '../../visits/whiteboard-shape';
import type { WhiteboardShapeBase } from './shapes/whiteboard-shape-base';

const corners = ['top-left', 'top-right', 'bottom-left', 'bottom-right'];
/** A text is resized only in width: its lines decide how high it is. */
const sides = ['middle-left', 'middle-right'];

/** The shapes that are selected, in a frame that moves, turns and resizes them. */
export class Selection {
  /** `padding` keeps the corners off the selected shapes: for a finger they are larger than they look. */
  private readonly transformer = new Transformer({ anchorSize: 18, anchorCornerRadius: 9, padding: 14 });
  private chosen: readonly WhiteboardShapeBase[] = [];

  constructor(layer: Layer, changed: () => void) {
    layer.add(this.transformer);
    this.transformer.on('dragend transformend', changed);
  }

  get shapes(): readonly WhiteboardShapeBase[] {
    const nodes = new Set(this.transformer.nodes()); // without those that somebody has removed
    return this.chosen.filter(({ node }) => node && nodes.has(node));
  }

  set(shapes: readonly WhiteboardShapeBase[]): void {
    for (const node of this.transformer.nodes()) node.off('visibleChange.selection');
    const nodes = shapes.flatMap(({ node }) => node ?? []);
    // Hides the frame of a text that is hidden while it is edited.
    for (const node of nodes)
      node.on('visibleChange.selection', () => {
        this.transformer.visible(node.visible());
      });
    const isText = shapes.length === 1 && shapes[0]?.type === WhiteboardShapeType.Text;
    this.chosen = shapes;
    this.transformer.nodes(nodes);
    // The whole frame can be dragged, since thin lines are hard to hit. The frame of a text can't: it would catch the
    // double click that opens the text.
    this.transformer.shouldOverdrawWholeArea(!isText);
    this.transformer.enabledAnchors(isText ? sides : corners);
    this.transformer.visible(true);
  }

  toggle(shape: WhiteboardShapeBase): void {
    const others = this.shapes.filter((one) => one !== shape);
    this.set(others.length < this.shapes.length ? others : [...others, shape]);
  }

  clear(): void {
    this.set([]);
  }
}
