import { Rect } from 'konva/lib/shapes/Rect';
import type { Vector2d } from 'konva/lib/types';
import { type NodeAttributes, WhiteboardShapeType } from '../../../visits/whiteboard-shape';
import { WhiteboardShapeBase } from './whiteboard-shape-base';

export class OpenRectangleShape extends WhiteboardShapeBase<Rect, NodeAttributes> {
  readonly type: WhiteboardShapeType = WhiteboardShapeType.OpenRectangle;

  protected create(): Rect {
    return new Rect();
  }

  protected begin({ x, y }: Vector2d): NodeAttributes {
    return { ...this.paint(), x, y, width: 10, height: 5, name: 'rect' };
  }

  /** To the left and up its sizes are negative. */
  protected stretch(rectangle: Rect, { x, y }: Vector2d): void {
    rectangle.size({ width: x - rectangle.x(), height: y - rectangle.y() });
  }
}
