import type { Line } from 'konva/lib/shapes/Line';
import type { Vector2d } from 'konva/lib/types';

/** Moves the second end of a line. */
export function moveEnd(line: Line, { x, y }: Vector2d): void {
  line.points([...line.points().slice(0, 2), x, y]);
}
