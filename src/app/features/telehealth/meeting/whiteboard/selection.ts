import type { Layer } from 'konva/lib/Layer';
import { Transformer } from 'konva/lib/shapes/Transformer';
import { WhiteboardShapeType } from '../../visits/whiteboard-shape';
import type { WhiteboardShapeBase } from './shapes/whiteboard-shape-base';

const corners = ['top-left', 'top-right', 'bottom-left', 'bottom-right'];
/** A text is as high as its lines. */
const sides = ['middle-left', 'middle-right'];

/** The shapes that are selected, in a frame that moves, turns and resizes them. */
export class Selection {
  /** Its corners are larger under a finger than they look: they keep clear of what is selected. */
  private readonly transformer = new Transformer({ anchorSize: 18, anchorCornerRadius: 9, padding: 14 });
  private chosen: readonly WhiteboardShapeBase[] = [];

  constructor(layer: Layer, changed: () => void) {
    layer.add(this.transformer);
    this.transformer.on('dragend transformend', changed);
  }

  get shapes(): readonly WhiteboardShapeBase[] {
    const nodes = new Set(this.transformer.nodes()); // those that somebody has removed are no longer among them
    return this.chosen.filter(({ node }) => node && nodes.has(node));
  }

  set(shapes: readonly WhiteboardShapeBase[]): void {
    for (const node of this.transformer.nodes()) node.off('visibleChange.selection');
    const nodes = shapes.flatMap(({ node }) => node ?? []);
    // A text that is being edited is hidden, and its frame with it.
    for (const node of nodes)
      node.on('visibleChange.selection', () => {
        this.transformer.visible(node.visible());
      });
    const isText = shapes.length === 1 && shapes[0]?.type === WhiteboardShapeType.Text;
    this.chosen = shapes;
    this.transformer.nodes(nodes);
    // A thin line is hard to grab, so its whole frame is. That would keep double clicks from a text.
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
