import { ErrorHandler } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { provideIonicAngular } from '@ionic/angular/provide';
import { provideTranslateService } from '@ngx-translate/core';
import { finalize, NEVER, type Observable, of, throwError } from 'rxjs';
import { cdp, page, userEvent } from 'vitest/browser';
import { Overlays } from '../../base/feedback/overlays';
import { PdfViewerComponent } from './pdf-viewer-component';

const twoPages = `%PDF-1.4
1 0 obj
<< /Type /Catalog /Pages 2 0 R >>
endobj
2 0 obj
<< /Type /Pages /Kids [3 0 R 4 0 R] /Count 2 >>
endobj
3 0 obj
<< /Type /Page /Parent 2 0 R /MediaBox [0 0 612 792] /Resources << /Font << /F 5 0 R >> >> /Contents 6 0 R >>
endobj
4 0 obj
<< /Type /Page /Parent 2 0 R /MediaBox [0 0 612 792] /Resources << /Font << /F 5 0 R >> >> /Contents 7 0 R >>
endobj
5 0 obj
<< /Type /Font /Subtype /Type1 /BaseFont /Helvetica >>
endobj
6 0 obj
<< /Length 44 >>
stream
BT /F 36 Tf 72 700 Td (Your statement) Tj ET
endstream
endobj
7 0 obj
<< /Length 39 >>
stream
BT /F 36 Tf 72 700 Td (Thank you) Tj ET
endstream
endobj
xref
0 8
0000000000 65535 f 
0000000009 00000 n 
0000000058 00000 n 
0000000121 00000 n 
0000000246 00000 n 
0000000371 00000 n 
0000000441 00000 n 
0000000535 00000 n 
trailer
<< /Size 8 /Root 1 0 R >>
startxref
624
%%EOF
`;

const asDataUrl = (pdf: string) => `data:application/pdf;base64,${btoa(pdf)}`;

function open(downloader$: Observable<string>) {
  const handleError = vi.fn();
  TestBed.configureTestingModule({
    providers: [
      provideIonicAngular({ mode: 'ios', animated: false, useSetInputAPI: true }),
      provideTranslateService(),
      { provide: ErrorHandler, useValue: { handleError } },
    ],
  });
  const closed = TestBed.inject(Overlays).openModal(
    () => Promise.resolve(PdfViewerComponent),
    { downloader$ },
    { cssClass: 'modal-fullscreen', keyboardClose: false },
  );
  return { closed, handleError };
}

/** Two fingers, one above the other, move apart. */
async function spreadFingers(): Promise<void> {
  const session = cdp() as unknown as { send(method: string, params: unknown): Promise<void> };
  const touch = (type: string, ...places: number[]) =>
    session.send('Input.dispatchTouchEvent', { type, touchPoints: places.map((y, id) => ({ id, x: 200, y })) });
  await touch('touchStart', 250, 350);
  await touch('touchMove', 200, 400);
  await touch('touchEnd');
}

describe('PdfViewerComponent', () => {
  it('fits the pages to the screen and enlarges them by two fingers or a key', async () => {
    const { closed } = open(of(asDataUrl(twoPages)));
    await expect.element(page.getByText('Your statement')).toBeInTheDocument();
    await expect.element(page.getByText('Thank you')).toBeInTheDocument();
    await expect.poll(() => document.querySelectorAll('kpt-pdf-page canvas')).toHaveLength(2);
    expect(document.querySelector('kpt-loading')).toBeNull();

    const width = () => (document.querySelector('kpt-pdf-page')?.clientWidth ?? 0) / innerWidth;
    expect(width()).toBeCloseTo(0.9, 2);
    await spreadFingers();
    expect(width()).toBeCloseTo(1.8, 2);
    await userEvent.keyboard('0');
    expect(width()).toBeCloseTo(0.9, 2);
    await userEvent.keyboard('+');
    expect(width()).toBeCloseTo(1.125, 2);

    document.querySelector('.pages')?.scrollTo(0, 10_000);
    const endOfText = document.querySelector('kpt-pdf-page:last-of-type')?.getBoundingClientRect().bottom;
    expect(endOfText).toBeLessThan(page.getByRole('button').element().getBoundingClientRect().top);
    await page.getByRole('button').click();
    await closed;
  });

  it.each([
    ['a failed download', throwError(() => new Error('No connection found')), 'No connection found'],
    ['a damaged document', of(asDataUrl('no PDF')), 'Invalid PDF structure.'],
  ])('closes after %s and says why', async (_, downloader$, message) => {
    const { closed, handleError } = open(downloader$);
    await closed;
    await expect
      .poll(() => handleError.mock.calls)
      .toEqual([[expect.objectContaining({ failure: expect.objectContaining({ message }) as unknown })]]);
  });

  it('can be left while it loads, which ends the download', async () => {
    const download = vi.fn();
    const { closed } = open(NEVER.pipe(finalize(download)));
    await expect.element(page.getByRole('button')).toBeInTheDocument();
    expect(document.querySelector('kpt-loading')).not.toBeNull();
    await page.getByRole('button').click();
    await closed;
    expect(download).toHaveBeenCalledOnce();
  });
});
