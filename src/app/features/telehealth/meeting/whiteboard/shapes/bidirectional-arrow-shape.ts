import { Group } from 'konva/lib/Group';
import { Arrow } from 'konva/lib/shapes/Arrow';
import type { Vector2d } from 'konva/lib/types';
import { type NodeAttributes, WhiteboardShapeType } from '../../../visits/whiteboard-shape';
import { readAttributes } from './node-attributes';
import { transformDefaults } from './transform-defaults';
import { WhiteboardShapeBase } from './whiteboard-shape-base';

/** Two arrows laid over each other, one for each head. */
export class BidirectionalArrowShape extends WhiteboardShapeBase<Group, readonly NodeAttributes[]> {
  readonly type = WhiteboardShapeType.BidirectionalArrow;

  protected create(): Group {
    return new Group().add(new Arrow({ points: [] }), new Arrow({ points: [] }));
  }

  protected begin({ x, y }: Vector2d): readonly NodeAttributes[] {
    const arrow = { ...this.paint(), lineCap: 'round', points: [x, y, x, y] };
    return [transformDefaults, arrow, arrow];
  }

  protected stretch(group: Group, { x, y }: Vector2d): void {
    const [forward, backward] = group.getChildren() as [Arrow, Arrow];
    const [startX = x, startY = y] = forward.points();
    forward.points([startX, startY, x, y]);
    backward.points([x, y, startX, startY]);
  }

  protected override paint(): NodeAttributes {
    return { ...super.paint(), fill: this.format.color };
  }

  protected override repaint([group = {}, ...arrows]: readonly NodeAttributes[]): readonly NodeAttributes[] {
    return [group, ...arrows.map((arrow) => ({ ...arrow, ...this.paint() }))];
  }

  /** @uncalled */
  getAttributes(): readonly NodeAttributes[] {
    return this.node ? (readAttributes(this.node) as readonly NodeAttributes[]) : [];
  }
}
