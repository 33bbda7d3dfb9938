declare module 'libheif-js/libheif-wasm/libheif-bundle.mjs' {
  interface Picture {
    get_width(): number;
    get_height(): number;
    /** Fills in the pixels, and calls `done` with null if the picture is damaged. */
    display(pixels: ImageData, done: (pixels: ImageData | null) => void): void;
  }

  const createDecoder: () => { HeifDecoder: new () => { decode(file: ArrayBuffer): Picture[] } };
  export default createDecoder;
}
