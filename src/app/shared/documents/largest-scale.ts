/** In pixels: an iPhone leaves larger canvases empty. */
const largestCanvas = 16_777_216;

/** How far a picture of this size can be enlarged; below 1 it must be made smaller. */
export function largestScale(width: number, height: number): number {
  return Math.sqrt(largestCanvas / (width * height));
}
