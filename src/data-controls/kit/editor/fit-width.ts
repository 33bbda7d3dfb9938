import { firstInteger } from '../../../app/base/helpers/string-helpers';

type Size = string | number | undefined;

export interface WidthLimits {
  readonly maxWidth: Size;
  /** Limits the width when there is no `maxWidth`. */
  readonly containerElement: HTMLElement | undefined;
  readonly containerSpace: number;
}

/** The width that a field needs for its text, up to a limit; undefined if that is less than `first`. */
export function fitWidth(field: HTMLElement, text: string, first: number, limits: WidthLimits): number | undefined {
  const style = getComputedStyle(field);
  const pen = document.createElement('canvas').getContext('2d');
  if (!pen) return undefined;
  pen.font = `${style.fontStyle} ${style.fontVariant} ${style.fontWeight} ${style.fontSize} ${style.fontFamily}`;
  const needed = Math.ceil(pen.measureText(text).width) + sidePadding(style);
  const limit = readLimit(limits);
  if (limit && needed > limit) return limit;
  return needed >= first ? needed : undefined;
}

function readLimit({ maxWidth, containerElement, containerSpace }: WidthLimits): number {
  if (maxWidth === undefined && containerElement) {
    const inner = containerElement.clientWidth - sidePadding(getComputedStyle(containerElement));
    return Math.max(inner - containerSpace, 0);
  }
  return firstInteger(String(maxWidth ?? '')) ?? 0;
}

function sidePadding(style: CSSStyleDeclaration): number {
  return (firstInteger(style.paddingLeft) ?? 0) + (firstInteger(style.paddingRight) ?? 0);
}
