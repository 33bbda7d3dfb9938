/*
 * Collects files from a file chooser or a drop, checks them and passes them on as the control's
 * value. Both sources meet in `take`, which splits the files into refused ones, kept in
 * `rejected`, and good ones, kept in `waiting`. `handOver` then reports the waiting files together
 * with those the control already has, either at once or when the upload button is pressed. The
 * list on screen joins `files` and `rejected`, and files are told apart by identity, not by name.
 */
import { Component, computed, type ElementRef, input, signal, viewChild } from '@angular/core';
import { FileSizePipe } from '../../../../app/base/helpers/file-size-pipe';
import { ButtonComponent } from '../../button-component';
import { KitIconComponent } from '../../kit-icon-component';
import { EditorPart } from '../editor-part';

/** Chosen or dropped files become the control's value; nothing is uploaded here. */
@Component({
  selector: 'kpt-file-uploader',
  imports: [ButtonComponent, FileSizePipe, KitIconComponent],
  template: `
    <div
      class="kpt-drop"
      [class.over]="isOver()"
      (dragover)="$event.preventDefault(); isOver.set(!isFixed())"
      (dragleave)="isOver.set(false)"
      (drop)="drop($event)"
    >
      <kpt-button
        [text]="multiple() ? 'Select files' : 'Select a file'"
        [disabled]="isFixed()"
        [elementAttr]="spoken()"
        (pressed)="chooser.click()"
      />
      <span>or drop {{ multiple() ? 'them' : 'it' }} here</span>
      @if (waiting().length > 0) {
        <kpt-button
          class="end"
          text="Upload"
          type="default"
          [disabled]="isFixed()"
          (pressed)="handOver($event.event)"
        />
      }
      <input
        #chooser
        type="file"
        hidden
        [multiple]="multiple()"
        [accept]="acceptFileExtensions() === '*' ? '' : acceptFileExtensions()"
        (change)="take(chooser.files, $event)"
      />
    </div>
    @if (files().length + rejected().length > 0) {
      <ul class="kpt-files">
        @for (file of [...files(), ...rejected()]; track file) {
          <li [class.rejected]="rejected().includes(file)">
            <span>{{ file.name }}</span> <small>{{ file.size | fileSize }}</small>
            <button
              type="button"
              class="kpt-icon-button"
              [attr.aria-label]="'Remove ' + file.name"
              [disabled]="isFixed()"
              (click)="remove(file)"
            >
              <kpt-kit-icon icon="fa-xmark" />
            </button>
          </li>
        }
      </ul>
    }
  `,
})
export class FileUploaderPart extends EditorPart {
  readonly multiple = input(false);
  /**
   * Limits only what the browser's chooser offers; "*" becomes an empty `accept`. Dropped files
   * bypass it, so the real check is `allowedFileExtensions`.
   */
  readonly acceptFileExtensions = input('*');
  readonly allowedFileExtensions = input<readonly string[]>();
  /**
   * In bytes, like `File.size`. Both size limits are inclusive: a file of exactly this size is
   * accepted.
   */
  readonly maxFileSize = input<number | string>();
  readonly minFileSize = input<number | string>();
  /** With "useButtons" a second button hands the files to the control; otherwise it gets them at once. */
  readonly uploadMode = input('useForm');
  readonly invalidFileExtensionMessage = input('');
  readonly invalidMaxFileSizeMessage = input('');
  readonly invalidMinFileSizeMessage = input('');

  protected readonly waiting = signal<readonly File[]>([]);
  protected readonly files = computed(() => this.add(this.waiting()));
  /** Refused files, shown until somebody removes them or chooses again. */
  protected readonly rejected = signal<readonly File[]>([]);
  protected readonly isFixed = computed(() => this.disabled() || this.readOnly());
  protected readonly isOver = signal(false);
  private readonly chooser = viewChild.required<ElementRef<HTMLInputElement>>('chooser');

  /**
   * Empties the list without emitting `refused`, unlike `reject`.
   */
  override forgetRefused(): void {
    this.rejected.set([]);
  }

  protected drop(event: DragEvent): void {
    // Needed even when the field is fixed, since the browser would otherwise open the dropped
    // file.
    event.preventDefault();
    this.isOver.set(false);
    if (!this.isFixed()) this.take(event.dataTransfer?.files, event);
  }

  protected take(chosen: FileList | null | undefined, event: Event): void {
    // Copies the files into an array, so they outlast the reset of the chooser below. In single
    // mode only the first counts: of three dropped files two are ignored without a message.
    const files = [...(chosen ?? [])].slice(0, this.multiple() ? undefined : 1);
    const good = files.filter((file) => !this.findProblem(file));
    // Runs even when nothing was refused, because an empty list clears the previous refusals and
    // emits null.
    this.reject(files.filter((file) => !good.includes(file)));
    if (good.length > 0) {
      this.waiting.set(this.multiple() ? [...this.waiting(), ...good] : good);
      if (this.uploadMode() !== 'useButtons') this.handOver(event);
    }
    this.chooser().nativeElement.value = ''; // lets the same file be chosen again
  }

  protected handOver(event?: Event): void {
    // Must be read before `waiting` is emptied, since `files` is derived from it. With [a] in the
    // control and [b] waiting it gives [a, b]; afterwards it would give only [a].
    const files = this.files();
    this.waiting.set([]);
    this.tellChange(files, event);
  }

  protected remove(file: File): void {
    if (this.rejected().includes(file)) {
      this.reject(this.rejected().filter((other) => other !== file));
      return;
    }
    // Looked up before the update removes the file. A waiting file was never handed over, so
    // dropping it changes nothing in the control. In single mode the control's own file then shows
    // up again.
    const isWaiting = this.waiting().includes(file);
    this.waiting.update((files) => files.filter((other) => other !== file));
    if (!isWaiting) this.tellChange(this.handedOver().filter((other) => other !== file));
  }

  private reject(files: readonly File[]): void {
    this.rejected.set(files);
    // Joins one message per file, such as "a.exe: File type is not allowed". No files give an
    // empty text, which becomes null, meaning no problem.
    this.refused.emit(files.map((file) => `${file.name}: ${this.findProblem(file)}`).join(' ') || null);
  }

  private handedOver(): readonly File[] {
    // Any value that isn't an array counts as no files.
    return Array.isArray(this.value()) ? (this.value() as File[]) : [];
  }

  /** The control's files with these added, or in their place where there can be only one. */
  private add(files: readonly File[]): readonly File[] {
    return this.multiple() || files.length === 0 ? [...this.handedOver(), ...files] : files;
  }

  /**
   * Gives the first problem found, or an empty text for a good file. Endings are compared without
   * regard to case, so ".pdf" accepts "Report.PDF", and a missing or empty list allows every type.
   */
  private findProblem({ name, size }: File): string {
    const endings = this.allowedFileExtensions();
    if (endings?.length && !endings.some((ending) => name.toLowerCase().endsWith(ending.toLowerCase()))) {
      return this.invalidFileExtensionMessage() || 'File type is not allowed';
    }
    if (size > Number(this.maxFileSize() ?? Infinity)) return this.invalidMaxFileSizeMessage() || 'File is too large';
    if (size < Number(this.minFileSize() ?? 0)) return this.invalidMinFileSizeMessage() || 'File is too small';
    return '';
  }
}
