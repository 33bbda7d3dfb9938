import { inject, Injectable } from '@angular/core';
import { ConfigService } from '../config/config-service';
import { Globals } from './globals';

declare global {
  interface Window {
    /** Data shared by all frames of this app. */
    tarnelFrameStore?: Record<string, unknown>;
  }
}

const localDevelopmentOrigin = 'http://localhost:4200';

/** This window's address, and other windows and frames. */
@Injectable({ providedIn: 'root' })
export class WindowService {
  readonly globals = inject(Globals);
  readonly configService = inject(ConfigService);
  readonly basePath = this.configService.config.APP_BASE_PATH ?? '/';
  private readonly window = this.globals.window;

  constructor() {
    this.window.tarnelFrameStore ??= {};
  }

  /** @uncalled */
  get opener(): unknown {
    return this.window.opener as unknown;
  }

  /** @uncalled */
  get pathname(): string {
    return this.window.location.pathname;
  }

  /** @uncalled */
  get search(): string {
    return this.window.location.search;
  }

  /** @uncalled */
  get queryParams(): Record<string, string> {
    return Object.fromEntries(new URLSearchParams(this.search));
  }

  open(path: string, target = '_blank', features = 'noopener'): Window | null {
    // Removes the base's last slash: with "/" alone the result would be "//path", which names another host.
    return this.openUrl(`${this.basePath.replace(/\/$/, '')}/${path}`, target, features);
  }

  openUrl(url: string, target = '_blank', features = 'noopener'): Window | null {
    return this.window.open(url, target, features);
  }

  /** @uncalled */
  openWithPostMethod(url: string, fields: Record<string, string>, target = '_blank', features = ''): Window | null {
    const form = this.createForm(url, fields, target);
    this.globals.document.body.append(form);
    const opened = this.window.open('', target, features);
    form.submit();
    form.remove();
    return opened;
  }

  /** @uncalled */
  createForm(url: string, fields: Record<string, string>, target: string): HTMLFormElement {
    const form = Object.assign(this.globals.document.createElement('form'), { method: 'POST', action: url, target });
    for (const [name, value] of Object.entries(fields)) {
      form.append(Object.assign(this.globals.document.createElement('input'), { type: 'hidden', name, value }));
    }
    return form;
  }

  /** @uncalled */
  resizeTo(width: number, height: number): void {
    this.window.resizeTo(width, height);
  }

  addEventListenerToWindow(event: string, listener: EventListener, options?: AddEventListenerOptions): void {
    this.window.addEventListener(event, listener, options);
  }

  removeEventListenerFromWindow(event: string, listener: EventListener, options?: EventListenerOptions): void {
    this.window.removeEventListener(event, listener, options);
  }

  /** @uncalled */
  close(): void {
    this.window.close();
  }

  /** @uncalled */
  removeFrameFromParent(id: string): void {
    const frame = this.window.top?.document.getElementById(id);
    frame?.dispatchEvent(new Event('close'));
    frame?.remove();
  }

  /** @uncalled */
  deleteQueryParam(name: string): void {
    const query = new URLSearchParams(this.search);
    query.delete(name);
    this.window.history.replaceState(this.window.history.state, '', `${this.pathname}?${query.toString()}`);
  }

  /** Whether this window is a frame in a page of our own. @uncalled */
  inSpaIFrame(): boolean {
    try {
      const { parent } = this.window;
      return parent !== this.window && [this.globals.origin, localDevelopmentOrigin].includes(parent.location.origin);
    } catch {
      return false; // a page of another origin doesn't show its address
    }
  }

  /** @uncalled */
  getFromParentFrame(key: string): unknown {
    return this.window.parent.tarnelFrameStore?.[key];
  }

  /** @uncalled */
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
