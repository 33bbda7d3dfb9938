import { type DestroyRef, Injectable } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { type MonoTypeOperatorFunction, Subject, takeUntil } from 'rxjs';

/**
 * Says that a page was left, though it may stay in the DOM. Each page provides its own:
 * the next page enters before this one leaves, and a shared one would end the new page's streams.
 */
@Injectable()
export class LeaveRef {
  readonly leaveSubject = new Subject<void>();
  readonly leave$ = this.leaveSubject.asObservable();
  leaveCallback: (() => void) | undefined;

  leave(): void {
    this.leaveSubject.next();
    this.leaveCallback?.();
  }

  /** There is one callback; a later one replaces it. */
  onLeave(callback: () => void): void {
    this.leaveCallback = callback;
  }
}

/** Ends a stream when the page is left or destroyed, whichever comes first. */
export function takeUntilLeave<T>(
  leaveRef: LeaveRef | null | undefined,
  destroyRef?: DestroyRef | null,
): MonoTypeOperatorFunction<T> {
  return (source) => {
    const untilLeft = leaveRef ? source.pipe(takeUntil(leaveRef.leave$)) : source;
    return destroyRef ? untilLeft.pipe(takeUntilDestroyed(destroyRef)) : untilLeft;
  };
}
