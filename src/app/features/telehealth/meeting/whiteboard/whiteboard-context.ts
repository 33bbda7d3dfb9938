import { defaultPaintFormat, type PaintFormat, WhiteboardShapeType } from '../../visits/whiteboard-shape';

/** The tools, and the commands beside them. */
export const WhiteboardActionType = {
  Select: 0,
  Text: 1,
  Draw: 2,
  Eraser: 3,
  Format: 4,
  Undo: 5,
  Redo: 6,
  Clear: 7,
  Save: 8,
} as const;
export type WhiteboardActionType = (typeof WhiteboardActionType)[keyof typeof WhiteboardActionType];

export const ClearOption = {
  AllContent: 'All content',
  ContentAddedByMe: 'Content added by me',
  ContentAddedByOthers: 'Content added by others',
} as const;
export type ClearOption = (typeof ClearOption)[keyof typeof ClearOption];

/** What is chosen in the toolbar. */
export interface WhiteboardContext {
  readonly action: WhiteboardActionType | null;
  /** What "draw" draws. */
  readonly shapeType: WhiteboardShapeType;
  /** In pixels of the screen. */
  readonly paintFormat: PaintFormat;
  readonly canDraw: boolean;
  readonly canHighlight: boolean;
}

export const initialContext: WhiteboardContext = {
  action: WhiteboardActionType.Draw,
  shapeType: WhiteboardShapeType.FreeLine,
  paintFormat: { ...defaultPaintFormat, strokeWidth: 3, fontSize: 17 },
  canDraw: false,
  canHighlight: false,
};
