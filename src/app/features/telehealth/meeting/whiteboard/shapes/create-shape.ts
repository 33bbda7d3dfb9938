import { type PaintFormat, WhiteboardShapeType } from '../../../visits/whiteboard-shape';
import { BidirectionalArrowShape } from './bidirectional-arrow-shape';
import { FilledEllipseShape } from './filled-ellipse-shape';
import { FilledRectangleShape } from './filled-rectangle-shape';
import { FreeLineShape } from './free-line-shape';
import { OpenEllipseShape } from './open-ellipse-shape';
import { OpenRectangleShape } from './open-rectangle-shape';
import { SelectionRectangleShape } from './selection-rectangle-shape';
import { StraightLineShape } from './straight-line-shape';
import { TextShape } from './text-shape';
import { UnidirectionalArrowShape } from './unidirectional-arrow-shape';
import type { ShapeCallback, WhiteboardShapeBase } from './whiteboard-shape-base';

const kinds: Readonly<Record<number, new (format?: PaintFormat, callback?: ShapeCallback) => WhiteboardShapeBase>> = {
  [WhiteboardShapeType.FreeLine]: FreeLineShape,
  [WhiteboardShapeType.StraightLine]: StraightLineShape,
  [WhiteboardShapeType.UnidirectionalArrow]: UnidirectionalArrowShape,
  [WhiteboardShapeType.BidirectionalArrow]: BidirectionalArrowShape,
  [WhiteboardShapeType.OpenRectangle]: OpenRectangleShape,
  [WhiteboardShapeType.OpenEllipse]: OpenEllipseShape,
  [WhiteboardShapeType.FilledRectangle]: FilledRectangleShape,
  [WhiteboardShapeType.FilledEllipse]: FilledEllipseShape,
  [WhiteboardShapeType.Text]: TextShape,
  [WhiteboardShapeType.SelectionRectangle]: SelectionRectangleShape,
};

/** A type that this version doesn't know becomes a free line. */
export function createShape(type: number, format?: PaintFormat, callback?: ShapeCallback): WhiteboardShapeBase {
  return new (kinds[type] ?? FreeLineShape)(format, callback);
}
