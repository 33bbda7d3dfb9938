import type { Group } from 'konva/lib/Group';
import type { Node } from 'konva/lib/Node';
import type { ShapeAttributes } from '../../../visits/whiteboard-shape';

/** A copy as the others would receive it. */
export function deepCopy<T>(value: T): T {
  return JSON.parse(JSON.stringify(value)) as T;
}

const isGroup = (node: Node): node is Group => node.getType() === 'Group';

/** For a group, its own attributes and then those of its children. */
export function readAttributes(node: Node): ShapeAttributes {
  const nodes = isGroup(node) ? [node, ...node.getChildren()] : node;
  return deepCopy(
    Array.isArray(nodes) ? nodes.map((one) => one.getAttrs() as object) : nodes.getAttrs(),
  ) as ShapeAttributes;
}

export function applyAttributes(node: Node, attributes: ShapeAttributes): void {
  if (!isGroup(node)) {
    node.setAttrs(attributes);
    return;
  }
  const [own, ...others] = attributes as readonly object[];
  node.setAttrs(own);
  for (const [at, child] of node.getChildren().entries()) child.setAttrs(others[at]);
}
