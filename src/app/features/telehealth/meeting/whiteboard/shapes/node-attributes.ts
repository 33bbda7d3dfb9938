import type { Group } from 'konva/lib/Group';
import type { Node } from 'konva/lib/Node';
import type { NodeAttributes, ShapeAttributes } from '../../../visits/whiteboard-shape';
import { transformDefaults } from './transform-defaults';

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

const sizes = ['strokeWidth', 'hitStrokeWidth', 'width', 'height', 'radiusX', 'radiusY', 'fontSize'];
/** All attributes of drawings except `points`, by the type of their values. A size can also be "auto". */
const known: Readonly<Record<string, readonly string[]>> = {
  number: [...Object.keys(transformDefaults), ...sizes],
  string: [...sizes, 'id', 'name', 'stroke', 'fill', 'lineCap', 'text', 'fontStyle', 'textDecoration'],
  boolean: ['visible', 'draggable'],
};

function isKnown([name, value]: readonly [string, unknown]): boolean {
  if (name === 'points') return Array.isArray(value) && value.every((one) => typeof one === 'number');
  return !!known[typeof value]?.includes(name);
}

/** Leaves out all but known attributes: others may send anything, and one wrong value can stop the whole board. */
export function applyAttributes(node: Node, attributes: ShapeAttributes): void {
  const nodes = isGroup(node) ? [node, ...node.getChildren()] : [node];
  const records = (isGroup(node) ? attributes : [attributes]) as readonly NodeAttributes[];
  for (const [at, record] of records.entries())
    nodes[at]?.setAttrs(Object.fromEntries(Object.entries(record).filter(isKnown)));
}
