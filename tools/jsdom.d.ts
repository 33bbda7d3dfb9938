declare module 'jsdom' {
  /** What the checks use of it: reading XML. */
  export class JSDOM {
    constructor(text: string, options: { readonly contentType: 'text/xml' });
    readonly window: { readonly document: XMLDocument };
  }
}
