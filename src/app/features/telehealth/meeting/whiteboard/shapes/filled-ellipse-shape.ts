import { type NodeAttributes, WhiteboardShapeType } from '../../../visits/whiteboard-shape';
import { OpenEllipseShape } from './open-ellipse-shape';

export class FilledEllipseShape extends OpenEllipseShape {
  override readonly type = WhiteboardShapeType.FilledEllipse;

  protected override paint(): NodeAttributes {
    return { ...super.paint(), fill: this.format.fillColor };
  }
}
