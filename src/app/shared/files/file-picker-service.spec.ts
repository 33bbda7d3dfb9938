/*
 * Checks how the picker service turns the plugin's answer into a chosen file: its type, its size,
 * and when its content is fetched. Both the plugin's answers and `fetch` are faked, so each test
 * decides what the phone lists and what can be read.
 */
import { TestBed } from '@angular/core/testing';
import { pretendPhone } from '../../base/native/pretended-phone.testing';
import { FilePickerService } from './file-picker-service';

describe('FilePickerService', () => {
  afterEach(() => {
    pretendPhone({ system: 'web' });
    vi.unstubAllGlobals();
  });

  // The phone is set up before the service is injected, because the service asks for its port as
  // it is created.
  const pickPhoto = (answer: () => unknown) => {
    pretendPhone({ system: 'ios', answers: { 'FilePicker.pickImages': answer } });
    return TestBed.inject(FilePickerService).pickPhoto();
  };
  const photo = { name: 'CARD.HEIF', size: 3, mimeType: '', webPath: 'https://localhost/_capacitor_file_/CARD.HEIF' };
  const answerPhoto = () => ({ files: [photo] });
  const fetchFile = vi.fn<(address: string) => Promise<Response>>();

  beforeEach(() => {
    // The body of a real response is Node's own kind of Blob, which the specs' browser can't read.
    const blob = () => Promise.resolve(new Blob([new Uint8Array(3)]));
    fetchFile.mockReset().mockResolvedValue({ ok: true, blob } as Response);
    vi.stubGlobal('fetch', fetchFile);
  });

  it('takes a missing type from the name, and reads a file only when it is wanted', async () => {
    const file = await pickPhoto(answerPhoto);
    expect(file).toMatchObject({ name: 'CARD.HEIF', size: 3, mimeType: 'image/heif' });
    expect(fetchFile).not.toHaveBeenCalled();
    // Three zero bytes are 24 zero bits, which Base64 writes as four times "A".
    expect(await file?.read()).toEqual({ name: 'CARD.HEIF', size: 3, mimeType: 'image/heif', data: 'AAAA' });
    expect(fetchFile).toHaveBeenCalledExactlyOnceWith(photo.webPath);
  });

  it('calls a JPEG by its right name, whatever the phone calls it', async () => {
    const file = await pickPhoto(() => ({ files: [{ ...photo, name: 'CARD.jpg', mimeType: 'image/jpg' }] }));
    expect(file).toMatchObject({ mimeType: 'image/jpeg' });
    expect(await file?.read()).toMatchObject({ mimeType: 'image/jpeg' });
  });

  it('finds out a size that the phone doesn’t know', async () => {
    // A size of 0 counts as unknown, so the content is fetched at once and measured.
    expect(await pickPhoto(() => ({ files: [{ ...photo, size: 0 }] }))).toMatchObject({ size: 3 });
  });

  it('doesn’t take a file that can’t be fetched for an empty one', async () => {
    const file = await pickPhoto(answerPhoto);
    // `fetch` resolves for a 404 and rejects only when no answer comes; both must end in the same
    // message. Picking used up neither answer, since the size was known.
    fetchFile.mockResolvedValueOnce(new Response(null, { status: 404 }));
    await expect(file?.read()).rejects.toThrow('app.FILE_UNREADABLE');
    fetchFile.mockRejectedValueOnce(new TypeError('Failed to fetch'));
    await expect(file?.read()).rejects.toThrow('app.FILE_UNREADABLE');
  });

  it('tells a closed picker from one that failed', async () => {
    const fail = (message: string) => () => {
      throw new Error(message);
    };
    expect(await pickPhoto(fail('pickFiles canceled.'))).toBeUndefined();
    // The service is a singleton that keeps its port, so the second answer needs a new instance.
    TestBed.resetTestingModule();
    await expect(pickPhoto(fail('No space left'))).rejects.toThrow('No space left');
  });

  it('fails where the browser would never open its chooser', async () => {
    // Without a recent tap the browser's picker throws before it opens anything, and that message
    // isn't taken for a cancellation.
    vi.stubGlobal('navigator', { userActivation: { isActive: false } });
    await expect(TestBed.inject(FilePickerService).pickFile()).rejects.toThrow('only after a tap');
  });
});
