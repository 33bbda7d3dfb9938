/** Sent with every line, so that undoing a move also restores the former place. */
export const transformDefaults = {
  offsetX: 0,
  offsetY: 0,
  rotation: 0,
  scaleX: 1,
  scaleY: 1,
  skewX: 0,
  skewY: 0,
  x: 0,
  y: 0,
};
