/*
 * Cuts `data` in two: rows that are drawn straight away and, for a schedule, a fold with those
 * after the third. The first unfolding draws the fold's rows a few per frame. After that, folding
 * only switches a style class, since rows once drawn stay in the page.
 */
import { Component, computed, input, output, signal } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import type { AppointmentDto } from '../../../api/portal/appointment';
import { ShowLessMoreButtonComponent } from '../../../shared/widgets/show-less-more-button-component';
import { appointmentName } from '../list/appointment-name';
import { AppointmentItemComponent } from './appointment-item-component';

const maxLengthForShortView = 3;
const rowsAtOnce = 3;

/** Appointments as rows of a card. A schedule shows the first three until the patient unfolds the rest. */
@Component({
  selector: 'kpt-appointment-list',
  imports: [AppointmentItemComponent, ShowLessMoreButtonComponent, TranslatePipe],
  template: `
    @for (item of first(); track nameOf(item)) {
      <kpt-appointment-item
        [item]="item"
        [isDetail]="isDetail()"
        [isCheckInAvailable]="isCheckInAvailable()"
        [viewOnly]="viewOnly()"
        [showButtons]="showButtons()"
      />
    } @empty {
      @if (isSchedule()) {
        <p class="blank muted">{{ 'appointments.NO_APPOINTMENT' | translate }}</p>
      }
    }
    @if (rest().length > 0) {
      <div class="fold" [class.open]="isExpanded()">
        <div>
          @for (item of rest().slice(0, drawnLength()); track nameOf(item)) {
            <kpt-appointment-item
              [item]="item"
              [isDetail]="isDetail()"
              [viewOnly]="viewOnly()"
              [showButtons]="showButtons()"
            />
          }
        </div>
      </div>
      <kpt-show-less-more-button [condition]="true" [isExpanded]="isExpanded()" (toggleItem)="toggleAppt()" />
    }
  `,
})
export class AppointmentListComponent {
  readonly data = input.required<readonly AppointmentDto[]>();
  /** Not shown: the page has the heading. */
  readonly title = input('');
  /** @uncalled */
  readonly hasData = input(false);
  /**
   * Decides both whether the list is cut and whether an empty one says so.
   */
  readonly isSchedule = input(false);
  readonly isDetail = input(false);
  readonly isCheckInAvailable = input(false);
  readonly viewOnly = input(false);
  readonly showButtons = input(false);
  readonly statusChanged = output();

  /**
   * A template reaches only members of its class, so the imported function needs a name here.
   */
  protected readonly nameOf = appointmentName;
  protected readonly isExpanded = signal(false);
  /** How many rows of `rest` are drawn: none until the patient first unfolds them. */
  protected readonly drawnLength = signal(0);
  /**
   * With `Infinity`, `first` takes all rows and `rest` is empty, so neither the fold nor its
   * button appears.
   */
  private readonly shortLength = computed(() => (this.isSchedule() ? maxLengthForShortView : Infinity));
  protected readonly first = computed(() => this.data().slice(0, this.shortLength()));
  protected readonly rest = computed(() => this.data().slice(this.shortLength()));

  protected toggleAppt(): void {
    this.isExpanded.update((isExpanded) => !isExpanded);
    // Any length above 0 means that drawing has begun. Without this check, folding and unfolding
    // quickly would start a second chain of frames beside the first.
    if (this.drawnLength() === 0) this.drawMore();
  }

  /** Draws a few rows in each frame: all at once would freeze a cheap phone. */
  private drawMore(): void {
    // With 8 rows in `rest` the steps are 3, then 6, and then 9, which covers them all and ends
    // the chain.
    const length = this.drawnLength() + rowsAtOnce;
    const isAll = length >= this.rest().length;
    // `Infinity` rather than the present length, so that rows which a reload adds later are drawn
    // too.
    this.drawnLength.set(isAll ? Infinity : length);
    if (isAll) return;
    // Waiting for the next frame lets the browser paint the rows set so far. The length of `rest`
    // is read anew each time, so data that changes meanwhile is counted correctly.
    requestAnimationFrame(() => {
      this.drawMore();
    });
  }
}
