import { provideHttpClient } from '@angular/common/http';
import { HttpTestingController, provideHttpClientTesting } from '@angular/common/http/testing';
import { TestBed } from '@angular/core/testing';
import { lastValueFrom, NEVER } from 'rxjs';
import { Overlays } from '../../base/feedback/overlays';
import { pretendPhone } from '../../base/native/pretended-phone.testing';
import { appEnvironment } from '../../core/config/environment';
import { fillStorage } from '../../core/storage/fill-storage.testing';
import { ResourcesService } from './resources-service';

const docx = 'application/vnd.openxmlformats-officedocument.wordprocessingml.document';

/** A phone with one file on it. */
function becomePhone(writeFile = ({ path }: { path: string }) => ({ uri: `file:///data${path}/` })) {
  const stat = ({ path }: { path: string }) => {
    if (path !== '/ZUNA/Plan.docx') throw new Error('File does not exist');
  };
  const answers = { 'Filesystem.stat': stat, 'Filesystem.writeFile': writeFile, 'FileOpener.open': null };
  return pretendPhone({ system: 'android', answers });
}

describe('ResourcesService', () => {
  const askAlert = vi.fn<Overlays['askAlert']>(() => Promise.resolve(undefined));

  beforeEach(() => {
    fillStorage({ sub: 'a/b' });
    TestBed.configureTestingModule({
      providers: [provideHttpClient(), provideHttpClientTesting(), { provide: Overlays, useValue: { askAlert } }],
    });
  });

  afterEach(() => {
    vi.useRealTimers();
    pretendPhone({ system: 'web' });
    vi.restoreAllMocks();
  });

  it.each([
    ['Đơn thuốc.pdf', 'Đơn thuốc.pdf'],
    ['Bill 12/2026.pdf', 'Bill 12_2026.pdf'],
    ['../../databases/app.db', '.._.._databases_app.db'],
    ['..\\a\nb', '.._a_b'],
    ['..', '_'],
    ['', '_'],
  ])('keeps "%s" inside the folder', (name, file) => {
    expect(TestBed.inject(ResourcesService).prependFolder(name)).toBe(`/ZUNA/${file}`);
  });

  it('replaces an older document and opens the new one', async () => {
    const phone = becomePhone();
    await TestBed.inject(ResourcesService).storeAndOpen(new Blob(['new']), 'Plan.docx', docx);
    const file = { path: '/ZUNA/Plan.docx', directory: 'CACHE' };
    expect(phone.calls).toEqual([
      { name: 'Filesystem.stat', options: file },
      { name: 'Filesystem.deleteFile', options: file },
      { name: 'Filesystem.writeFile', options: { ...file, data: btoa('new'), recursive: true } },
      {
        name: 'FileOpener.open',
        options: { filePath: 'file:///data/ZUNA/Plan.docx', contentType: 'application/msword' },
      },
    ]);
  });

  it.each([
    ['Care plan', 'application/pdf', 'Care plan.pdf'],
    ['Visit 12.3.2026', 'application/pdf', 'Visit 12.3.2026.pdf'],
    ['Care plan', docx, 'Care plan.docx'],
    ['Care plan', 'application/octet-stream', 'Care plan.docx'],
    ['CARE.PDF', 'application/pdf', 'CARE.PDF'],
    ['Fees.xlsx', 'application/octet-stream', 'Fees.xlsx'],
    ['Scan', 'image/x-unknown', 'Scan'],
  ])('keeps "%s" of the type %s as "%s", as iPhones show nothing without an ending', async (name, type, file) => {
    const { calls } = becomePhone();
    await TestBed.inject(ResourcesService).storeAndOpen(btoa('new'), name, type);
    expect(calls.at(-1)?.options).toMatchObject({ filePath: `file:///data/ZUNA/${file}` });
  });

  it('lets nobody wait for a document that hangs', async () => {
    vi.useFakeTimers();
    askAlert.mockResolvedValueOnce('cancel');
    const opening = lastValueFrom(TestBed.inject(ResourcesService).fetchAndOpen(NEVER), { defaultValue: 'given up' });
    await vi.advanceTimersByTimeAsync(9999);
    expect(askAlert).not.toHaveBeenCalled();
    await vi.advanceTimersByTimeAsync(1);
    await expect(opening).resolves.toBe('given up');
  });

  it('opens nothing that could not be written', async () => {
    const phone = becomePhone(() => {
      throw new Error('No space left');
    });
    const opening = TestBed.inject(ResourcesService).storeAndOpen(btoa('new'), 'a.pdf', 'application/pdf');
    await expect(opening).rejects.toThrow('No space left');
    expect(phone.calls.map(({ name }) => name)).toEqual(['Filesystem.stat', 'Filesystem.writeFile']);
  });

  it('opens and keeps nothing if the session ends while the phone is writing', async () => {
    const phone = becomePhone((file) => {
      fillStorage();
      return { uri: file.path };
    });
    await TestBed.inject(ResourcesService).storeAndOpen(btoa('new'), 'a.pdf', 'application/pdf');
    expect(phone.calls.slice(2)).toEqual(
      ['CACHE', 'DATA'].map((directory) => ({
        name: 'Filesystem.rmdir',
        options: { path: '/ZUNA', directory, recursive: true },
      })),
    );
  });

  it('says so when the phone has no app for a file', async () => {
    pretendPhone({
      system: 'android',
      answers: {
        'Filesystem.writeFile': { uri: 'file:///data/a.doc' },
        'FileOpener.open': () => {
          throw Object.assign(new Error('Activity not found: No Activity found to handle Intent'), { code: '8' });
        },
      },
    });
    const opening = TestBed.inject(ResourcesService).storeAndOpen(btoa('new'), 'a.doc', docx);
    await expect(opening).rejects.toThrow('app.NO_VIEWER');
  });

  it('says in a browser that it cannot open files', async () => {
    await TestBed.inject(ResourcesService).storeAndOpen(btoa('new'), 'a.pdf', 'application/pdf');
    expect(askAlert).toHaveBeenCalledWith(expect.objectContaining({ header: 'Open File Error' }));
  });

  it.each(['https://portal.example.com/api', ''])('downloads from the built-in address "%s"', (address) => {
    const before = appEnvironment.API_BASE_PATH;
    appEnvironment.API_BASE_PATH = address;
    TestBed.inject(ResourcesService).getDocumentBlob(7).subscribe();
    appEnvironment.API_BASE_PATH = before;
    const { request } = TestBed.inject(HttpTestingController).expectOne(`${address}/v1/patients/a%2Fb/documents/7`);
    expect(request.responseType).toBe('blob');
  });
});
