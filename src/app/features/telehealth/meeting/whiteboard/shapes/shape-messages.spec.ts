import { type NodeAttributes, type WhiteboardShape, WhiteboardShapeType } from '../../../visits/whiteboard-shape';
import { joinChunks, toMessages } from './shape-messages';

const points = Array.from({ length: 100 }, (_, at) => at + 0.5);

/** A free line whose record takes this many bytes without its points. */
function lineOf(bytes: number, action: WhiteboardShape['action'] = 0): WhiteboardShape {
  const line = { id: 'ß', type: WhiteboardShapeType.FreeLine, action, attributes: { name: '' } };
  const missing = bytes - new TextEncoder().encode(JSON.stringify(line)).length;
  return { ...line, attributes: { name: '-'.repeat(missing), points, pointsArray: [] } };
}
const chunksOf = (messages: readonly WhiteboardShape[]) =>
  messages.flatMap(({ attributes }) => (attributes as NodeAttributes).pointsChunk ?? []);

describe('a free line', () => {
  it('travels in as few pieces as its record leaves room for, and comes together in any order', () => {
    const messages = toMessages(lineOf(1000), 2048);
    const chunks = chunksOf(messages);
    expect(chunks.map(({ index, totalChunks, chunkData }) => [index, totalChunks, chunkData.length])).toEqual([
      [0, 3, 34],
      [1, 3, 34],
      [2, 3, 32],
    ]);
    expect(messages.map(({ attributes }) => Object.keys(attributes ?? {}))).toEqual(
      Array(3).fill(['name', 'pointsChunk']),
    );
    const [first, second, third] = chunks;
    if (!first || !second || !third) throw new Error('Three pieces, please');
    expect(joinChunks([third, first])).toBeUndefined();
    expect(joinChunks([third, first, second])).toEqual(points);
  });

  it('stays at home when its record leaves no room', () => {
    expect(toMessages(lineOf(2020), 2048)).toEqual([]);
  });

  it('leaves its points with the others when it is changed', () => {
    const [message] = toMessages(lineOf(100, 2), 2048);
    expect(message?.attributes).toMatchObject({ points: null, pointsArray: [] });
  });
});

it('what is removed needs no more than its name', () => {
  expect(toMessages(lineOf(2020, 1), 2048)).toEqual([{ id: 'ß', action: 1 }]);
});
