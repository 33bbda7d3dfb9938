import { Arrow } from 'konva/lib/shapes/Arrow';
import type { Vector2d } from 'konva/lib/types';
import { type NodeAttributes, WhiteboardShapeType } from '../../../visits/whiteboard-shape';
import { moveEnd } from './line-end';
import { transformDefaults } from './transform-defaults';
import { WhiteboardShapeBase } from './whiteboard-shape-base';

export class UnidirectionalArrowShape extends WhiteboardShapeBase<Arrow, NodeAttributes> {
  readonly type = WhiteboardShapeType.UnidirectionalArrow;
  protected readonly stretch = moveEnd;

  protected create(): Arrow {
    return new Arrow({ points: [] });
  }

  protected begin({ x, y }: Vector2d): NodeAttributes {
    return { ...transformDefaults, ...this.paint(), lineCap: 'round', points: [x, y] };
  }

  protected override paint(): NodeAttributes {
    return { ...super.paint(), fill: this.format.fillColor };
  }
}
