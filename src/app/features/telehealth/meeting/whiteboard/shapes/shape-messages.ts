import {
  type NodeAttributes,
  type PointsChunk,
  type WhiteboardShape,
  WhiteboardShapeAction,
  WhiteboardShapeType,
} from '../../../visits/whiteboard-shape';

/** The bytes that a coordinate may take in a message. */
const MAX_POINT_PER_CHUNK = 30;

/** The messages that tell the others of one change. None when the shape's own record leaves no room for its points. */
export function toMessages(shape: WhiteboardShape, maxBytes: number): WhiteboardShape[] {
  const { id, action } = shape;
  if (action === WhiteboardShapeAction.Remove) return [{ id, action }];
  if (shape.type !== WhiteboardShapeType.FreeLine) return [shape];
  const { points, pointsArray, pointsChunk, ...attributes } = shape.attributes as NodeAttributes;
  // Sends no points: the others have them already.
  if (action === WhiteboardShapeAction.Update)
    return [{ ...shape, attributes: { ...attributes, points: null, pointsArray: [] } }];

  const bytes = new TextEncoder().encode(JSON.stringify({ ...shape, attributes })).length;
  const chunks = split(points ?? [], Math.floor((maxBytes - bytes) / MAX_POINT_PER_CHUNK));
  return chunks.map((chunk) => ({ ...shape, attributes: { ...attributes, pointsChunk: chunk } }));
}

function split(points: readonly number[], size: number): PointsChunk[] {
  if (size <= 0) return [];
  const totalChunks = Math.ceil(points.length / size);
  return Array.from({ length: totalChunks }, (_, index) => ({
    index,
    chunkData: points.slice(index * size, (index + 1) * size),
    totalChunks,
  }));
}

/** The points of a free line once all its pieces are there. */
export function joinChunks(chunks: readonly PointsChunk[]): number[] | undefined {
  if (chunks.length !== chunks[0]?.totalChunks) return undefined;
  return [...chunks].sort((one, other) => one.index - other.index).flatMap(({ chunkData }) => chunkData);
}
