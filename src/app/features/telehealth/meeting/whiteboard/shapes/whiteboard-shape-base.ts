import type { Node } from 'konva/lib/Node';
import type { Vector2d } from 'konva/lib/types';
import {
  defaultPaintFormat,
  type NodeAttributes,
  type PaintFormat,
  type ShapeAttributes,
  type WhiteboardShape,
  type WhiteboardShapeAction,
  type WhiteboardShapeType,
} from '../../../visits/whiteboard-shape';
import { applyAttributes, deepCopy, readAttributes } from './node-attributes';

/** Called when a text has been written or changed. */
export type ShapeCallback = (text: WhiteboardShapeBase) => void;

/** One shape: the tool that draws it, and afterwards its record and its node on the board. */
export abstract class WhiteboardShapeBase<N extends Node = Node, A extends ShapeAttributes = ShapeAttributes> {
  abstract readonly type: WhiteboardShapeType;
  id = '';
  ownerId = '';
  /** Undefined until the shape is finished or has come from somebody else. */
  attributes: A | undefined;
  node: N | undefined;

  constructor(
    public format: PaintFormat = defaultPaintFormat,
    protected readonly callback: ShapeCallback = () => undefined,
  ) {}

  protected abstract create(): N;
  /** The attributes of a new shape that begins where the pointer went down. */
  protected abstract begin(at: Vector2d): A;
  protected abstract stretch(node: N, to: Vector2d): void;

  /** The attributes that come from `format`. */
  protected paint(): NodeAttributes {
    return { stroke: this.format.color, strokeWidth: this.format.strokeWidth };
  }

  mouseDown(at: Vector2d): N | undefined {
    const node = this.build(this.begin(at));
    this.id = crypto.randomUUID();
    node.id(this.id);
    return node;
  }

  mouseMove(to: Vector2d): N | undefined {
    if (this.node) this.stretch(this.node, to);
    return this.node;
  }

  /** Keeps in `attributes` what was drawn, moved or resized. */
  mouseUp(): N | undefined {
    if (this.node) this.attributes = readAttributes(this.node) as A;
    return this.node;
  }

  import(attributes: A): N {
    this.attributes = attributes;
    return this.build(attributes);
  }

  /** The new attributes, which the caller gives to the node. */
  setAttributes(format: PaintFormat): A | undefined {
    this.format = format;
    return this.attributes && this.repaint(deepCopy(this.attributes));
  }

  protected repaint(attributes: A): A {
    return Object.assign(attributes, this.paint());
  }

  /** The shape as the others receive it. */
  toRecord(action: WhiteboardShapeAction): WhiteboardShape {
    const { id, type, ownerId, format, attributes } = this;
    return {
      id,
      type,
      ownerId,
      format,
      action,
      ...(attributes && { attributes: deepCopy<ShapeAttributes>(attributes) }),
    };
  }

  private build(attributes: A): N {
    const node = this.create();
    applyAttributes(node, attributes);
    this.node = node;
    return node;
  }
}
