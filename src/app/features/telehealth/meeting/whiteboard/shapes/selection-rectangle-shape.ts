import type { Vector2d } from 'konva/lib/types';
import { type NodeAttributes, WhiteboardShapeType } from '../../../visits/whiteboard-shape';
import { OpenRectangleShape } from './open-rectangle-shape';

/** Selects what it touches, and disappears. */
export class SelectionRectangleShape extends OpenRectangleShape {
  override readonly type = WhiteboardShapeType.SelectionRectangle;

  protected override begin(at: Vector2d): NodeAttributes {
    return { ...super.begin(at), fill: 'rgba(0,0,255,0.5)', strokeWidth: 0 };
  }
}
