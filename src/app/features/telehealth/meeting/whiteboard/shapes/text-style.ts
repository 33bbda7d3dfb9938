import { type PaintFormat, TextStyle } from '../../../visits/whiteboard-shape';

const { Bold, Italic, Underline, StrikeThrough } = TextStyle;

const chosen = ({ fontStyle }: PaintFormat, ...styles: readonly TextStyle[]) =>
  styles.filter((style) => fontStyle[style]).join(' ');

/** As the drawing library and style sheets write it. */
export const fontStyleOf = (format: PaintFormat): string => chosen(format, Bold, Italic) || 'normal';
export const textDecorationOf = (format: PaintFormat): string => chosen(format, Underline, StrikeThrough);
