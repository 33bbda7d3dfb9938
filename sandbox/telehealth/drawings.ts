// What the provider draws: one shape of each kind, on a scene of 1280 × 720.
import {
  defaultPaintFormat,
  type NodeAttributes,
  type WhiteboardShape,
  WhiteboardShapeAction,
  WhiteboardShapeType as Kind,
} from '../../src/app/features/telehealth/visits/whiteboard-shape.ts';

const red = '#b3261e';
const line = { stroke: red, strokeWidth: 8, lineCap: 'round' };
const arrow = { ...line, fill: red };

/** A wave of a hundred points, in three pieces that come in the wrong order. */
const wave = Array.from({ length: 100 }, (_, at) => [80 + at * 4, 120 + 40 * Math.sin(at / 8)]).flat();
const pieces = [2, 0, 1].map((index) => ({
  index,
  chunkData: wave.slice(index * 67, (index + 1) * 67),
  totalChunks: 3,
}));

/** `arrows` are the two halves of an arrow with two heads. */
function shape(type: Kind, node: NodeAttributes, ...arrows: readonly NodeAttributes[]): WhiteboardShape {
  const id = `provider-${String(type)}`;
  const own = { id, ...node };
  return {
    id,
    type,
    attributes: arrows.length > 0 ? [own, ...arrows] : own,
    ownerId: 'provider',
    format: { ...defaultPaintFormat, color: red },
    action: WhiteboardShapeAction.Add,
  };
}

export const drawings: readonly WhiteboardShape[] = [
  ...pieces.map((pointsChunk) => shape(Kind.FreeLine, { ...line, pointsChunk })),
  shape(Kind.StraightLine, { ...line, points: [80, 240, 400, 240] }),
  shape(Kind.UnidirectionalArrow, { ...arrow, points: [80, 320, 400, 320] }),
  shape(
    Kind.BidirectionalArrow,
    { x: 0, y: 0 },
    { ...arrow, points: [80, 400, 400, 400] },
    { ...arrow, points: [400, 400, 80, 400] },
  ),
  shape(Kind.OpenRectangle, { ...line, x: 520, y: 80, width: 200, height: 120, name: 'rect' }),
  shape(Kind.FilledRectangle, { ...arrow, x: 820, y: 80, width: 200, height: 120, name: 'rect' }),
  shape(Kind.OpenEllipse, { ...line, x: 620, y: 320, radiusX: 100, radiusY: 60 }),
  shape(Kind.FilledEllipse, { ...arrow, x: 920, y: 320, radiusX: 100, radiusY: 60 }),
  shape(Kind.Text, { x: 80, y: 500, text: 'Breathe <b>out</b>', fill: '#1d5fa6', fontSize: 64, visible: true }),
];
