declare module 'jsdom' {
  /** Only what the checks use: reading XML. */
  export class JSDOM {
    constructor(text: string, options: { readonly contentType: 'text/xml' });
    readonly window: { readonly document: XMLDocument };
  }
}
