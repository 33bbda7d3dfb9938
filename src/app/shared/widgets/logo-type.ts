export const LogoType = {
  NoText: 'no-text',
  ShapeAndText: 'shape-and-text',
  Text: 'text',
  Transparent: 'transparent',
  TransparentWithText: 'transparent-with-text',
  TransparentWithTextLeft: 'transparent-with-text-left',
  White: 'white',
} as const;
export type LogoType = (typeof LogoType)[keyof typeof LogoType];
