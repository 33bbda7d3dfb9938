import { Ellipse } from 'konva/lib/shapes/Ellipse';
import type { Vector2d } from 'konva/lib/types';
import { type NodeAttributes, WhiteboardShapeType } from '../../../visits/whiteboard-shape';
import { WhiteboardShapeBase } from './whiteboard-shape-base';

export class OpenEllipseShape extends WhiteboardShapeBase<Ellipse, NodeAttributes> {
  readonly type: WhiteboardShapeType = WhiteboardShapeType.OpenEllipse;
  private start: Vector2d = { x: 0, y: 0 };

  protected create(): Ellipse {
    return new Ellipse();
  }

  protected begin({ x, y }: Vector2d): NodeAttributes {
    this.start = { x, y };
    return { ...this.paint(), x, y, radiusX: 10, radiusY: 5 };
  }

  /** Fits the ellipse between the first touch and the pointer. */
  protected stretch(ellipse: Ellipse, { x, y }: Vector2d): void {
    const { start } = this;
    ellipse.position({ x: (start.x + x) / 2, y: (start.y + y) / 2 });
    ellipse.radius({ x: Math.abs(x - start.x) / 2, y: Math.abs(y - start.y) / 2 });
  }
}
