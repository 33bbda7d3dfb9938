// The messages between the participants of a visit about the shared whiteboard.

export const WhiteboardShapeType = {
  FreeLine: 0,
  StraightLine: 1,
  UnidirectionalArrow: 2,
  BidirectionalArrow: 3,
  OpenRectangle: 4,
  OpenEllipse: 5,
  FilledRectangle: 6,
  FilledEllipse: 7,
  Text: 8,
  /** The frame that selects shapes. It is never sent. */
  SelectionRectangle: 9,
} as const;
export type WhiteboardShapeType = (typeof WhiteboardShapeType)[keyof typeof WhiteboardShapeType];

export const WhiteboardShapeAction = { Add: 0, Remove: 1, Update: 2 } as const;
export type WhiteboardShapeAction = (typeof WhiteboardShapeAction)[keyof typeof WhiteboardShapeAction];

export const TextStyle = {
  Bold: 'bold',
  Italic: 'italic',
  Underline: 'underline',
  StrikeThrough: 'line-through',
} as const;
export type TextStyle = (typeof TextStyle)[keyof typeof TextStyle];

export interface PaintFormat {
  readonly color: string;
  readonly strokeWidth: number;
  /** In pixels of the scene. */
  readonly fontSize: number;
  readonly fontStyle: Readonly<Record<TextStyle, boolean>>;
  readonly fillColor: string;
}

export const defaultPaintFormat: PaintFormat = {
  color: '#0d0d0d',
  strokeWidth: 2,
  fontSize: 12,
  fontStyle: { bold: false, italic: false, underline: false, 'line-through': false },
  fillColor: '#0d0d0d',
};

/** A piece of a free line: the whole one is often too long for a message. */
export interface PointsChunk {
  readonly index: number;
  /** x and y in turn; a piece may end between the two. */
  readonly chunkData: readonly number[];
  readonly totalChunks: number;
}

/** The drawing library's data of one node, sent as it is, in the coordinates of the scene. */
export interface NodeAttributes {
  readonly points?: readonly number[] | null;
  /** The pieces of a free line received so far. */
  readonly pointsArray?: readonly PointsChunk[];
  readonly pointsChunk?: PointsChunk;
  readonly [key: string]: unknown;
}
/** An arrow with two heads has three nodes: the group and both arrows in it. */
export type ShapeAttributes = NodeAttributes | readonly NodeAttributes[];

/** One change of the whiteboard; one that removes a shape holds no more than `id` and `action`. */
export interface WhiteboardShape {
  readonly id: string;
  readonly action: WhiteboardShapeAction;
  readonly type?: WhiteboardShapeType;
  /** The attendee id of the one who drew the shape. */
  readonly ownerId?: string;
  readonly attributes?: ShapeAttributes;
  readonly format?: PaintFormat;
}
