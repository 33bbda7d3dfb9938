import { Line } from 'konva/lib/shapes/Line';
import type { Vector2d } from 'konva/lib/types';
import { type NodeAttributes, WhiteboardShapeType } from '../../../visits/whiteboard-shape';
import { moveEnd } from './line-end';
import { transformDefaults } from './transform-defaults';
import { WhiteboardShapeBase } from './whiteboard-shape-base';

export class StraightLineShape extends WhiteboardShapeBase<Line, NodeAttributes> {
  readonly type = WhiteboardShapeType.StraightLine;
  protected readonly stretch = moveEnd;

  protected create(): Line {
    return new Line();
  }

  protected begin({ x, y }: Vector2d): NodeAttributes {
    return { ...transformDefaults, ...this.paint(), lineCap: 'round', points: [x, y, x, y] };
  }
}
