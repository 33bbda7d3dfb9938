import { type NodeAttributes, WhiteboardShapeType } from '../../../visits/whiteboard-shape';
import { OpenRectangleShape } from './open-rectangle-shape';

export class FilledRectangleShape extends OpenRectangleShape {
  override readonly type = WhiteboardShapeType.FilledRectangle;

  protected override paint(): NodeAttributes {
    return { ...super.paint(), fill: this.format.fillColor };
  }
}
