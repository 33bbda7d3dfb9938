import type { Text } from 'konva/lib/shapes/Text';
import type { Vector2d } from 'konva/lib/types';
import type { PaintFormat } from '../../../visits/whiteboard-shape';
import { textDecorationOf } from './text-style';

/** What somebody has written, and the width that it took on the scene. */
export interface Written {
  readonly text: string;
  readonly width: number;
}

const className = 'whiteboard-text';
/** In characters. A longer text might not fit into a message to the others. */
const longestText = 400;

let closeBox: (() => void) | undefined;
export const isTextBoxOpen = () => closeBox !== undefined;
/** Closes the box without keeping its text. */
export const dropTextBox = () => closeBox?.();

/**
 * Opens a box over the text's place on the board to type in. A click elsewhere closes it and calls `done` with what was
 * written; `dropTextBox` calls `done` without. `scale`: pixels of the screen for each unit of the scene.
 */
export function openTextBox(node: Text, format: PaintFormat, scale: Vector2d, done: (written?: Written) => void): void {
  const box = document.createElement('textarea');
  box.className = className;
  box.value = node.text();
  box.maxLength = longestText;
  box.setAttribute('aria-labelledby', 'drawing-tools');
  Object.assign(box.style, styleOf(node, format, scale));
  box.addEventListener('input', () => {
    box.style.height = '5px';
    box.style.height = `${String(box.scrollHeight)}px`;
  });
  surfaceOf()?.after(box);

  const end = (written?: Written): void => {
    closeBox = undefined;
    window.removeEventListener('click', hear, true);
    box.remove();
    done(written);
  };
  const hear = ({ target }: Event): void => {
    if (target !== box) end({ text: box.value, width: box.offsetWidth / scale.x });
  };
  closeBox = end;
  setTimeout(() => {
    if (!box.isConnected) return;
    box.focus();
    window.addEventListener('click', hear, true); // hears a click before the clicked button changes the tool
  });
}

const surfaceOf = () => document.querySelector<HTMLElement>('#stage-parent .konvajs-content');

function styleOf(node: Text, format: PaintFormat, scale: Vector2d): Partial<CSSStyleDeclaration> {
  const { clientWidth = 1, clientHeight = 1 } = surfaceOf() ?? {};
  const px = (value: number) => `${String(value)}px`;
  const percent = (share: number) => `${String(share * 100)}%`;
  const left = (node.x() * scale.x) / clientWidth;
  const fontSize = format.fontSize * scale.y;
  const minHeight = fontSize + 50;
  const isFirefox = navigator.userAgent.toLowerCase().includes('firefox');
  return {
    // In percent of the board, whose size changes with the keyboard.
    top: percent((node.y() * scale.y) / clientHeight),
    left: percent(left),
    maxWidth: percent(1 - left),
    width: node.text() ? px(node.width() * scale.x) : '',
    transform: `rotateZ(${String(node.rotation())}deg) translateY(-${px(isFirefox ? Math.round(2 + fontSize / 20) : 0)})`,
    minHeight: px(minHeight),
    height: px(node.text() ? node.height() * scale.y + 1 : minHeight),
    color: format.color,
    fontFamily: node.fontFamily(),
    fontSize: px(fontSize),
    fontWeight: format.fontStyle.bold ? 'bold' : 'unset',
    fontStyle: format.fontStyle.italic ? 'italic' : 'unset',
    textDecoration: textDecorationOf(format) || 'none',
    lineHeight: String(node.lineHeight()),
  };
}
