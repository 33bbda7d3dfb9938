import { type DestroyRef, Injectable } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { type MonoTypeOperatorFunction, Subject, takeUntil } from 'rxjs';

/**
 * Tells that a page was left, though Ionic may keep it. Each page provides its own: the next one opens before this one
 * leaves.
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

  /** Sets the callback, in place of an earlier one. */
  onLeave(callback: () => void): void {
    this.leaveCallback = callback;
  }
}

/** Ends a stream when the page is left or destroyed. */
export function takeUntilLeave<T>(
  leaveRef: LeaveRef | null | undefined,
  destroyRef?: DestroyRef | null,
): MonoTypeOperatorFunction<T> {
  return (source) => {
    const untilLeft = leaveRef ? source.pipe(takeUntil(leaveRef.leave$)) : source;
    return destroyRef ? untilLeft.pipe(takeUntilDestroyed(destroyRef)) : untilLeft;
  };
}
