import { TestBed } from '@angular/core/testing';
import { pretendPhone } from '../../base/native/pretended-phone';
import { FilePickerService } from './file-picker-service';

describe('FilePickerService', () => {
  afterEach(() => {
    pretendPhone({ system: 'web' });
    vi.unstubAllGlobals();
  });

  const pickPhoto = (answer: () => unknown) => {
    pretendPhone({ system: 'ios', answers: { 'FilePicker.pickImages': answer } });
    return TestBed.inject(FilePickerService).pickPhoto();
  };
  const photo = { name: 'CARD.HEIF', size: 3, data: 'AAAA' };

  it('takes a missing type from the name', async () => {
    const answer = () => ({ files: [{ ...photo, mimeType: '', path: '/tmp/CARD.HEIF' }] });
    expect(await pickPhoto(answer)).toEqual({ ...photo, mimeType: 'image/heif' });
  });

  it('tells a closed picker from one that failed', async () => {
    const fail = (message: string) => () => {
      throw new Error(message);
    };
    expect(await pickPhoto(fail('pickFiles canceled.'))).toBeUndefined();
    TestBed.resetTestingModule();
    await expect(pickPhoto(fail('No space left'))).rejects.toThrow('No space left');
  });

  it('fails where the browser would never open its chooser', async () => {
    vi.stubGlobal('navigator', { userActivation: { isActive: false } });
    await expect(TestBed.inject(FilePickerService).pickFile()).rejects.toThrow('only after a tap');
  });
});
