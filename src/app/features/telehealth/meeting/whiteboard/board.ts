import { Layer } from 'konva/lib/Layer';
import type { Vector2d } from 'konva/lib/types';
import type { WhiteboardShapeBase } from './shapes/whiteboard-shape-base';

/** Points around a touch where shapes are looked for, since a finger hardly hits a thin line. In pixels. */
const nearby = [0, 3, 6, 9].flatMap((reach) => [
  { right: 0, down: -reach },
  { right: 0, down: reach },
  { right: -reach, down: 0 },
  { right: reach, down: 0 },
]);

/**
 * The shapes of one board, and the layer that shows them. A shape that was removed and came back is a new object with
 * the same id.
 */
export class Board {
  readonly layer = new Layer({ listening: false });
  private paintedShape: WhiteboardShapeBase[] = [];

  get shapes(): readonly WhiteboardShapeBase[] {
    return this.paintedShape;
  }

  find(id: string): WhiteboardShapeBase | undefined {
    return this.paintedShape.find((shape) => shape.id === id);
  }

  /** How many shapes lie below this one. */
  positionOf({ node }: WhiteboardShapeBase): number {
    return node?.getLayer() === this.layer ? node.zIndex() : 0;
  }

  /** Puts a shape on top, or back into its former place. */
  add(shape: WhiteboardShapeBase, position = this.paintedShape.length): void {
    if (!shape.node || this.find(shape.id)) return;
    this.layer.add(shape.node as Parameters<Layer['add']>[0]);
    shape.node.zIndex(Math.min(position, this.layer.getChildren().length - 1));
    this.paintedShape.splice(position, 0, shape);
  }

  remove(id: string): void {
    this.find(id)?.node?.destroy();
    this.paintedShape = this.paintedShape.filter((shape) => shape.id !== id);
  }

  clear(): void {
    this.layer.destroyChildren();
    this.paintedShape = [];
  }

  /** Takes a place in pixels of the screen. */
  shapeAt({ x, y }: Vector2d): WhiteboardShapeBase | undefined {
    for (const { right, down } of nearby) {
      const hit = this.layer.getIntersection({ x: x + right, y: y + down });
      const shape = hit && this.paintedShape.find(({ node }) => hit === node || hit.getParent() === node);
      if (shape) return shape;
    }
    return undefined;
  }
}
