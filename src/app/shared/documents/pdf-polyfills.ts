// What the PDF library needs in the page and in its worker, and older browsers lack: Safari before version 17.4 and
// Chromium before 119.

const promises = Promise as { withResolvers?: () => unknown };
promises.withResolvers ??= () => {
  const parts = {};
  const promise = new Promise((resolve, reject) => Object.assign(parts, { resolve, reject }));
  return Object.assign(parts, { promise });
};

const buffers = ArrayBuffer.prototype as { transferToFixedLength?: (this: ArrayBuffer, length: number) => ArrayBuffer };
buffers.transferToFixedLength ??= function (length) {
  const copy = new Uint8Array(length);
  copy.set(new Uint8Array(this, 0, Math.min(length, this.byteLength)));
  return copy.buffer;
};
