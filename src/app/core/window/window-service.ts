import { inject, Injectable } from '@angular/core';
import { ConfigService } from '../config/config-service';
import { Globals } from './globals';

declare global {
  interface Window {
    /** What the frames of this app share. */
    tarnelFrameStore?: Record<string, unknown>;
  }
}

const localDevelopmentOrigin = 'http://localhost:4200';

/** Other windows and frames, and this window's address. */
@Injectable({ providedIn: 'root' })
export class WindowService {
  readonly globals = inject(Globals);
  readonly configService = inject(ConfigService);
  readonly basePath = this.configService.config.APP_BASE_PATH ?? '/';
  private readonly window = this.globals.window;

  constructor() {
    this.window.tarnelFrameStore ??= {};
  }

  get opener(): unknown {
    return this.window.opener as unknown;
  }

  get pathname(): string {
    return this.window.location.pathname;
  }

  get search(): string {
    return this.window.location.search;
  }

  get queryParams(): Record<string, string> {
    return Object.fromEntries(new URLSearchParams(this.search));
  }

  open(path: string, target = '_blank', features = 'noopener'): Window | null {
    // The base may be "/" alone, and "//path" would be another host.
    return this.openUrl(`${this.basePath.replace(/\/$/, '')}/${path}`, target, features);
  }

  openUrl(url: string, target = '_blank', features = 'noopener'): Window | null {
    return this.window.open(url, target, features);
  }

  openWithPostMethod(url: string, fields: Record<string, string>, target = '_blank', features = ''): Window | null {
    const form = this.createForm(url, fields, target);
    this.globals.document.body.append(form);
    const opened = this.window.open('', target, features);
    form.submit();
    form.remove();
    return opened;
  }

  createForm(url: string, fields: Record<string, string>, target: string): HTMLFormElement {
    const form = Object.assign(this.globals.document.createElement('form'), { method: 'POST', action: url, target });
    for (const [name, value] of Object.entries(fields)) {
      form.append(Object.assign(this.globals.document.createElement('input'), { type: 'hidden', name, value }));
    }
    return form;
  }

  resizeTo(width: number, height: number): void {
    this.window.resizeTo(width, height);
  }

  addEventListenerToWindow(event: string, listener: EventListener, options?: AddEventListenerOptions): void {
    this.window.addEventListener(event, listener, options);
  }

  removeEventListenerFromWindow(event: string, listener: EventListener, options?: EventListenerOptions): void {
    this.window.removeEventListener(event, listener, options);
  }

  close(): void {
    this.window.close();
  }

  removeFrameFromParent(id: string): void {
    const frame = this.window.top?.document.getElementById(id);
    frame?.dispatchEvent(new Event('close'));
    frame?.remove();
  }

  deleteQueryParam(name: string): void {
    const query = new URLSearchParams(this.search);
    query.delete(name);
    this.window.history.replaceState(this.window.history.state, '', `${this.pathname}?${query.toString()}`);
  }

  /** Whether this window is a frame of a page that is ours too. */
  inSpaIFrame(): boolean {
    try {
      const { parent } = this.window;
      return parent !== this.window && [this.globals.origin, localDevelopmentOrigin].includes(parent.location.origin);
    } catch {
      return false; // the parent's address can't be read: it isn't ours
    }
  }

  getFromParentFrame(key: string): unknown {
    return this.window.parent.tarnelFrameStore?.[key];
  }

  addToFrameStore(key: string, value: unknown): void {
    this.window.tarnelFrameStore = { ...this.window.tarnelFrameStore, [key]: value };
  }

  reload(clearHandlers = false): void {
    if (clearHandlers) this.clearBeforeUnloadHandlersForReload();
    this.window.location.reload();
  }

  clearBeforeUnloadHandlersForReload(): void {
    this.window.onbeforeunload = null;
    for (const frame of this.globals.document.querySelectorAll('iframe')) frame.remove();
  }
}
