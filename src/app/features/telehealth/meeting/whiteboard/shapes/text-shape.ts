import { Text } from 'konva/lib/shapes/Text';
import type { Vector2d } from 'konva/lib/types';
import { type NodeAttributes, WhiteboardShapeType } from '../../../visits/whiteboard-shape';
import { isTextBoxOpen, openTextBox, type Written } from './text-box';
import { fontStyleOf, textDecorationOf } from './text-style';
import { WhiteboardShapeBase } from './whiteboard-shape-base';

const editable = ['x', 'y', 'text', 'fill', 'fontSize', 'fontStyle', 'textDecoration', 'width'] as const;

/** A text on the board. A double click opens it for editing. */
export class TextShape extends WhiteboardShapeBase<Text, NodeAttributes> {
  readonly type = WhiteboardShapeType.Text;

  protected create(): Text {
    // Without an outline, which others could make so wide that it takes the browser minutes.
    const text = new Text({ strokeEnabled: false });
    text.on('pointerdblclick', () => {
      if (text.draggable() && !isTextBoxOpen()) this.openBox(text, text.getStage()?.scale());
    });
    // Resizing changes the lines' length, not the letters' size.
    text.on('transform', () => {
      text.setAttrs({ width: text.width() * text.scaleX(), scaleX: 1, scaleY: 1 });
    });
    return text;
  }

  protected begin({ x, y }: Vector2d): NodeAttributes {
    return { ...this.paint(), x, y, text: '' };
  }

  protected stretch(): void {
    // A text gets its size from the text box, not from the pointer.
  }

  protected override paint(): NodeAttributes {
    const { format } = this;
    return {
      fill: format.color,
      fontSize: format.fontSize,
      fontStyle: fontStyleOf(format),
      textDecoration: textDecorationOf(format),
    };
  }

  /** One text at a time: a click beside an open box only closes it. */
  override mouseDown(at: Vector2d, scale?: Vector2d): Text | undefined {
    if (isTextBoxOpen()) return undefined;
    const text = super.mouseDown(at);
    if (text) this.openBox(text, scale);
    return text;
  }

  private openBox(text: Text, scale: Vector2d = { x: 1, y: 1 }): void {
    const layer = text.getLayer();
    layer?.listening(false); // a tap on another shape has to close the box
    text.hide();
    openTextBox(text, this.format, scale, (written) => {
      layer?.listening(true);
      if (written) this.takeOver(text, written);
      else text.show();
    });
  }

  /** An emptied text stays hidden on this board. */
  private takeOver(node: Text, { text, width }: Written): void {
    if (!text) return;
    node.setAttrs({ ...this.paint(), text, width, visible: true });
    const attributes = node.getAttrs() as NodeAttributes;
    if (editable.some((key) => attributes[key] !== this.attributes?.[key])) this.callback(this);
  }
}
