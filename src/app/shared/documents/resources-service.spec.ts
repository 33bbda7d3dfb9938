import { provideHttpClient } from '@angular/common/http';
import { HttpTestingController, provideHttpClientTesting } from '@angular/common/http/testing';
import { TestBed } from '@angular/core/testing';
import { Capacitor } from '@capacitor/core';
import { of } from 'rxjs';
import { appEnvironment } from '../../core/config/environment';
import { StorageHelper } from '../../core/storage/storage-helper';
import { Overlays } from '../feedback/overlays';
import { ResourcesService } from './resources-service';

const docx = 'application/vnd.openxmlformats-officedocument.wordprocessingml.document';

/** Answers the app as the native side of a phone would, with one file on it. */
function becomePhone() {
  const existing = '/ZUNA/Plan.docx';
  const call = vi.fn((_plugin: string, method: string, { path = '' }: { path?: string }) => {
    if (method === 'stat' && path !== existing) return Promise.reject(new Error('File does not exist'));
    return Promise.resolve(method === 'writeFile' ? { uri: `file:///data${path}/` } : {});
  });
  const methods = ['stat', 'deleteFile', 'writeFile', 'open'].map((name) => ({ name, rtype: 'promise' }));
  const PluginHeaders = ['Filesystem', 'FileOpener'].map((name) => ({ name, methods }));
  vi.stubGlobal('androidBridge', {});
  vi.spyOn(console, 'warn').mockReturnValue(); // each new service registers its plugin again
  Object.assign(Capacitor, { PluginHeaders, nativePromise: call });
  return call;
}

describe('ResourcesService', () => {
  const askAlert = vi.fn(() => Promise.resolve());

  beforeEach(() => {
    TestBed.configureTestingModule({
      providers: [
        provideHttpClient(),
        provideHttpClientTesting(),
        { provide: StorageHelper, useValue: { get: () => of('a/b') } },
        { provide: Overlays, useValue: { askAlert } },
      ],
    });
  });

  afterEach(() => {
    vi.unstubAllGlobals();
    Object.assign(Capacitor, { PluginHeaders: undefined, nativePromise: undefined });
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
    const file = { path: '/ZUNA/Plan.docx', directory: 'DATA' };
    expect(phone.mock.calls).toEqual([
      ['Filesystem', 'stat', file],
      ['Filesystem', 'deleteFile', file],
      ['Filesystem', 'writeFile', { ...file, data: btoa('new'), recursive: true }],
      ['FileOpener', 'open', { filePath: 'file:///data/ZUNA/Plan.docx', contentType: 'application/msword' }],
    ]);
  });

  it('opens nothing that could not be written', async () => {
    const phone = becomePhone();
    phone.mockRejectedValue(new Error('No space left'));
    const opening = TestBed.inject(ResourcesService).storeAndOpen(btoa('new'), 'a.pdf', 'application/pdf');
    await expect(opening).rejects.toThrow('No space left');
    expect(phone).not.toHaveBeenCalledWith('FileOpener', 'open', expect.anything());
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
