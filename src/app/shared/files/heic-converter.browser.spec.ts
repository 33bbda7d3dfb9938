/*
 * Runs the converter in a real browser, since it needs a worker, a canvas and a picture decoder. A
 * tiny two-coloured picture goes in, and the colours of the JPEG are read back. The other cases
 * cover files that must pass through untouched and one that can't be decoded.
 */
import { TestBed } from '@angular/core/testing';
import { provideTranslateService } from '@ngx-translate/core';
import { HeicConverter } from './heic-converter';

// 16 × 16 pixels, the left half red, the right half blue.
const heic =
  'AAAAGGZ0eXBoZWljAAAAAG1pZjFoZWljAAABL21ldGEAAAAAAAAAIWhkbHIAAAAAAAAAAHBpY3QAAAAAAAAAAAAAAAAAAAAADnBpdG0AAAAAAAEAAAAeaWxvYwAAAABEAAABAAEAAAABAAABTwAAAYsAAAAjaWluZgAAAAAAAQAAABVpbmZlAgAAAAABAABodmMxAAAAALNpcHJwAAAAlWlwY28AAABmaHZjQwEDcAAAAJAAAAAAAB7wAPz9+PgAAA8DoAABABdAAQwB//8DcAAAAwCQAAADAAADAB7wJKEAAQAaQgEBA3AAAAMAkAAAAwAAAwAeoIhF/W8XdcGiAAEAB0QBwHGApIAAAAAUaXNwZQAAAAAAAAAQAAAAEAAAABNjb2xybmNseAABAA0ABoAAAAAWaXBtYQAAAAAAAAABAAEDgQIDAAABk21kYXQAAAGHJgGvhoBMTExMTExMTB0dHR0dHR0dTExMTExMTEwdHR0dHR0dHUxMTExMTExMHR0dHR0dHR1MTExMTExMTB0dHR0dHR0dTExMTExMTEwdHR0dHR0dHUxMTExMTExMHR0dHR0dHR1MTExMTExMTB0dHR0dHR0dTExMTExMTEwdHR0dHR0dHUxMTExMTExMHR0dHR0dHR1MTExMTExMTB0dHR0dHR0dTExMTExMTEwdHR0dHR0dHUxMTExMTExMHR0dHR0dHR1MTExMTExMTB0dHR0dHR0dTExMTExMTEwdHR0dHR0dHUxMTExMTExMHR0dHR0dHR1MTExMTExMTB0dHR0dHR0dVVVVVf////9VVVVV/////1VVVVX/////VVVVVf////9VVVVV/////1VVVVX/////VVVVVf////9VVVVV//////////9ra2tr/////2tra2v/////a2tra/////9ra2tr/////2tra2v/////a2tra/////9ra2tr/////2tra2v+gA==';

/** The first bytes of a file, which name its kind. */
const header = (brand: string) => btoa(`\0\0\0\x18ftyp${brand}\0\0\0\0`);

const convert = (name: string, mimeType: string, data: string) =>
  TestBed.inject(HeicConverter).convertPickedFile({ name, mimeType, size: 730, data });

/**
 * Looks at the first and last pixel of the top row. JPEG is lossy, so each channel is only
 * compared with the middle: a red such as 250, 3, 1 with alpha 255 becomes true, false, false,
 * true.
 */
async function readColours(dataUrl: string) {
  const picture = await createImageBitmap(await (await fetch(dataUrl)).blob());
  const context = new OffscreenCanvas(picture.width, picture.height).getContext('2d');
  context?.drawImage(picture, 0, 0);
  return [0, picture.width - 1].map((x) => [...(context?.getImageData(x, 0, 1, 1).data ?? [])].map((c) => c > 127));
}

describe('HeicConverter', () => {
  beforeEach(() => {
    TestBed.configureTestingModule({ providers: [provideTranslateService()] });
  });

  // Only an existing ending is replaced; a name without one stays as it is.
  it.each([
    ['IMG_0001.HEIC', 'IMG_0001.jpeg'],
    ['My card', 'My card'],
  ])('makes a JPEG of %s', async (name, newName) => {
    const converted = await convert(name, 'image/heic', heic);
    expect(converted).toMatchObject({ name: newName, mimeType: 'image/jpeg', size: 730 });
    const colours = await readColours(TestBed.inject(HeicConverter).toDataUrl(converted));
    expect(colours).toEqual([
      [true, false, false, true],
      [false, false, true, true],
    ]);
  });

  // The content decides, not the name or type: "avif" is no HEIC brand, the second file ends after
  // eight bytes and so has no brand at all, and the PDF has ordinary text there.
  it.each([
    ['photo.heic', 'image/heic', header('avif')],
    ['short.heic', 'image/heic', btoa('ftypheic')],
    ['bill.pdf', 'application/pdf', btoa('%PDF-1.4 no picture at all')],
  ])('leaves %s as it is', async (name, mimeType, data) => {
    expect(await convert(name, mimeType, data)).toEqual({ name, mimeType, size: 730, data });
  });

  it('fails for a damaged picture', async () => {
    // The brand passes the check, so the failure comes from decoding. No translations are loaded,
    // so the message is the key itself.
    await expect(convert('photo.heic', 'image/heic', header('heic'))).rejects.toThrow('app.PICTURE_UNREADABLE');
  });
});
