import { inject, Injectable } from '@angular/core';
import { AppLogger } from '../../../../core/logging/app-logger';
import { defaultMeetingConfiguration } from '../../visits/meeting-configuration';
import {
  type NodeAttributes,
  type PaintFormat,
  type ShapeAttributes,
  type WhiteboardShape,
  WhiteboardShapeAction,
  WhiteboardShapeType,
} from '../../visits/whiteboard-shape';
import { Board } from './board';
import { createShape } from './shapes/create-shape';
import { FreeLineShape } from './shapes/free-line-shape';
import { applyAttributes } from './shapes/node-attributes';
import { toMessages } from './shapes/shape-messages';
import { transformDefaults } from './shapes/transform-defaults';
import type { WhiteboardShapeBase } from './shapes/whiteboard-shape-base';
import { WhiteboardHistory, type WhiteboardHistoryEntry } from './whiteboard-history';
import { WhiteboardTelehealthService } from './whiteboard-telehealth-service';

const { Add, Remove, Update } = WhiteboardShapeAction;

/** Changes the open board. The patient's changes are sent to the others and can be undone. */
@Injectable({ providedIn: 'root' })
export class BoardChanges {
  private readonly data = inject(WhiteboardTelehealthService);
  private readonly logger = inject(AppLogger);
  private readonly maxBytes = defaultMeetingConfiguration().messageMaxSizeInBytes;

  readonly history = new WhiteboardHistory();
  board = new Board();
  ownerId = '';
  isHost = false;

  /** The host may change all shapes, everybody else only their own. */
  canEdit({ ownerId }: WhiteboardShapeBase): boolean {
    return this.isHost || ownerId === this.ownerId;
  }

  newShape(type: WhiteboardShapeType, format?: PaintFormat): WhiteboardShapeBase {
    return createShape(type, format, (text) => {
      if (this.board.find(text.id)) this.update([text]);
      else this.add(text);
    });
  }

  // ---------- changes by the patient ----------

  add(shape: WhiteboardShapeBase): void {
    shape.mouseUp();
    shape.ownerId = this.ownerId;
    this.put(shape);
    this.history.record({ action: Add, time: new Date(), shapes: [shape], index: this.board.positionOf(shape) });
    this.tell(shape.toRecord(Add));
  }

  remove(shapes: readonly WhiteboardShapeBase[]): void {
    const [first] = shapes;
    if (!first) return;
    this.history.record({ action: Remove, time: new Date(), shapes, index: this.board.positionOf(first) });
    for (const shape of shapes) this.take(shape);
  }

  /** Records and sends a change of place, size or format. */
  update(shapes: readonly WhiteboardShapeBase[], format?: PaintFormat): void {
    if (shapes.length === 0) return;
    const records = () => shapes.map((shape) => shape.toRecord(Update));
    const previousShapes = records();
    for (const shape of shapes) {
      if (format) this.apply(shape, shape.setAttributes(format));
      else shape.mouseUp();
    }
    this.history.record({ action: Update, time: new Date(), shapes: records(), previousShapes });
    for (const record of records()) this.tell(record);
  }

  undo(): void {
    this.replay(this.history.back(), 'previousShapes');
  }

  redo(): void {
    this.replay(this.history.forward(), 'shapes');
  }

  tell(record: WhiteboardShape): void {
    const messages = toMessages(record, this.maxBytes);
    if (messages.length === 0) this.logger.warn('A shape on the whiteboard leaves no room for its points in a message');
    for (const message of messages) this.data.sendWhiteboardData([message]);
  }

  private replay(entry: WhiteboardHistoryEntry | undefined, version: 'shapes' | 'previousShapes'): void {
    if (!entry) return;
    if (entry.action === Update) {
      for (const record of entry[version]) this.restore(record);
    } else if (entry.action === Add) {
      entry.action = Remove;
      for (const shape of entry.shapes) this.take(shape);
    } else {
      entry.action = Add;
      for (const [at, shape] of entry.shapes.entries()) this.bringBack(shape, entry.index + at);
    }
  }

  private restore(record: WhiteboardShape): void {
    const shape = this.board.find(record.id);
    if (!shape) return;
    // Adds the default transform, which some records lack.
    const attributes = Array.isArray(record.attributes)
      ? record.attributes
      : { ...transformDefaults, ...(record.attributes as NodeAttributes) };
    this.apply(shape, attributes, record.format);
    this.tell({ ...record, attributes });
  }

  /** Does nothing if somebody else has brought the shape back already. */
  private bringBack(shape: WhiteboardShapeBase, position: number): void {
    if (!shape.attributes || this.board.find(shape.id)) return;
    shape.import(shape.attributes);
    this.put(shape, position);
    this.tell(shape.toRecord(Add));
  }

  private take({ id }: WhiteboardShapeBase): void {
    this.board.remove(id);
    this.tell({ id, action: Remove });
  }

  // ---------- changes by the others ----------

  /** Makes the changes that the others have sent, and skips those that make no sense. */
  receive(messages: readonly (WhiteboardShape | null)[]): void {
    for (const message of messages) {
      try {
        if (message?.id) this.follow(message);
      } catch (failure) {
        this.logger.warn('A change on the whiteboard makes no sense', failure, message);
      }
    }
  }

  private follow(message: WhiteboardShape): void {
    const shape = this.board.find(message.id);
    if (message.action === Remove) this.board.remove(message.id);
    if (message.action === Add && message.attributes) this.receiveAdded(message, shape);
    if (message.action === Update && message.attributes && shape) this.receiveUpdated(message, shape);
    if (message.ownerId === this.ownerId) this.history.forget(message.id);
  }

  /** A free line comes in pieces: the first creates the shape, the last makes it visible. */
  private receiveAdded(message: WhiteboardShape, known: WhiteboardShapeBase | undefined): void {
    const shape = known ?? this.takeIn(message);
    const { pointsChunk } = message.attributes as NodeAttributes;
    if (shape instanceof FreeLineShape && !shape.isComplete && pointsChunk) shape.addChunk(pointsChunk);
  }

  private takeIn({ id, type, ownerId, format, attributes }: WhiteboardShape): WhiteboardShapeBase {
    const shape = this.newShape(type ?? WhiteboardShapeType.FreeLine, format ?? undefined);
    shape.id = id;
    shape.ownerId = ownerId ?? '';
    if (attributes) shape.import(attributes);
    this.put(shape);
    return shape;
  }

  /** Updates of a free line come without its points. */
  private receiveUpdated(message: WhiteboardShape, shape: WhiteboardShapeBase): void {
    const { attributes, format } = message;
    if (shape instanceof FreeLineShape) {
      const { points, pointsArray, ...others } = attributes as NodeAttributes;
      this.apply(shape, { ...shape.attributes, ...others }, format);
    } else {
      this.apply(shape, attributes, format);
    }
  }

  // ---------- for both kinds of changes ----------

  private put(shape: WhiteboardShapeBase, position?: number): void {
    this.board.add(shape, position);
    shape.node?.draggable(this.canEdit(shape));
  }

  private apply(shape: WhiteboardShapeBase, attributes?: ShapeAttributes, format?: PaintFormat): void {
    if (format) shape.format = format;
    if (!attributes || !shape.node) return;
    applyAttributes(shape.node, attributes); // fails for another kind of shape
    shape.attributes = attributes;
    shape.node.draggable(this.canEdit(shape));
  }
}
