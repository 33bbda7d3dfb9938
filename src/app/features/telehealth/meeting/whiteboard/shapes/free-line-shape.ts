import { Line } from 'konva/lib/shapes/Line';
import type { Vector2d } from 'konva/lib/types';
import { type NodeAttributes, type PointsChunk, WhiteboardShapeType } from '../../../visits/whiteboard-shape';
import { applyAttributes } from './node-attributes';
import { joinChunks } from './shape-messages';
import { transformDefaults } from './transform-defaults';
import { WhiteboardShapeBase } from './whiteboard-shape-base';

export class FreeLineShape extends WhiteboardShapeBase<Line, NodeAttributes> {
  readonly type = WhiteboardShapeType.FreeLine;

  protected create(): Line {
    return new Line();
  }

  protected begin({ x, y }: Vector2d): NodeAttributes {
    const hitStrokeWidth = this.format.strokeWidth + 3;
    return { ...transformDefaults, ...this.paint(), lineCap: 'round', points: [x, y, x, y], hitStrokeWidth };
  }

  protected stretch(line: Line, { x, y }: Vector2d): void {
    line.points([...line.points(), x, y]);
  }

  get isComplete(): boolean {
    return !!this.attributes?.points;
  }

  /** Adds a piece of the line, unless it came before. */
  addChunk(chunk: PointsChunk): void {
    const known = this.attributes?.pointsArray ?? [];
    if (known.some(({ index }) => index === chunk.index)) return;
    const pointsArray = [...known, chunk];
    const points = joinChunks(pointsArray);
    this.attributes = { ...this.attributes, pointsArray, ...(points && { points }) };
    if (points && this.node) applyAttributes(this.node, { points });
  }
}
