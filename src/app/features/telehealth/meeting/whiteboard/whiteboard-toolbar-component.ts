/*
 * Connects the drawing tools to WhiteboardService and keeps no copy of the drawing state. A choice
 * of tool or shape sends the current context back with only the changed fields replaced, so the
 * other settings survive; colours, undo, redo and clearing go to handlers of their own in the
 * service. The history and its step come back as signals, which decide whether undo and redo are
 * possible. Drawing is switched on when the component is created and off when it is destroyed.
 */
import { Component, computed, DestroyRef, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonItem } from '@ionic/angular/ion-item';
import { IonLabel } from '@ionic/angular/ion-label';
import { IonPopover } from '@ionic/angular/ion-popover';
import { TranslatePipe } from '@ngx-translate/core';
import {
  arrowRedoOutline,
  arrowUndoOutline,
  ellipsisHorizontal,
  pencilOutline,
  scanOutline,
  textOutline,
} from 'ionicons/icons';
import { InlineOverlay } from '../../../../base/feedback/inline-overlay';
import { exclusive } from '../../../../base/helpers/exclusive';
import { WhiteboardShapeType } from '../../visits/whiteboard-shape';
import { ClearOption, WhiteboardActionType } from './whiteboard-context';
import { WhiteboardService } from './whiteboard-service';

/**
 * `as const` keeps the exact enum member in every entry instead of widening it, and makes the list
 * read-only.
 */
const kinds = [
  { type: WhiteboardShapeType.FreeLine, text: 'FREE_LINE', icon: 'draw-free' },
  { type: WhiteboardShapeType.StraightLine, text: 'LINE', icon: 'draw-line' },
  { type: WhiteboardShapeType.UnidirectionalArrow, text: 'ARROW', icon: 'draw-arrow' },
  { type: WhiteboardShapeType.BidirectionalArrow, text: 'ARROW_BOTH_WAYS', icon: 'draw-arrows' },
  { type: WhiteboardShapeType.OpenRectangle, text: 'RECTANGLE', icon: 'draw-rect' },
  { type: WhiteboardShapeType.OpenEllipse, text: 'ELLIPSE', icon: 'draw-ellipse' },
  { type: WhiteboardShapeType.FilledRectangle, text: 'FILLED_RECTANGLE', icon: 'draw-rect-filled' },
  { type: WhiteboardShapeType.FilledEllipse, text: 'FILLED_ELLIPSE', icon: 'draw-ellipse-filled' },
] as const;

const colors = [
  { color: '#0d0d0d', text: 'BLACK' },
  { color: '#b3261e', text: 'RED' },
  { color: '#1d5fa6', text: 'BLUE' },
  { color: '#15703d', text: 'GREEN' },
] as const;

/** The drawing tools, shown while the provider allows drawing. */
@Component({
  selector: 'kpt-telehealth-whiteboard',
  imports: [InlineOverlay, IonButton, IonIcon, IonItem, IonLabel, IonPopover, TranslatePipe],
  templateUrl: './whiteboard-toolbar-component.html',
})
export class WhiteboardToolbarComponent {
  private readonly board = inject(WhiteboardService);
  /**
   * With `requireSync`, `toSignal` throws unless the stream emits during subscription. In return
   * the signal is never undefined, which `canUndo` and `canRedo` rely on.
   */
  private readonly entries = toSignal(this.board.whiteboardHistory$, { requireSync: true });
  private readonly step = toSignal(this.board.whiteboardHistoryStep$, { requireSync: true });

  protected readonly kinds = kinds;
  protected readonly colors = colors;
  protected readonly actions = WhiteboardActionType;
  protected readonly otherTools = [
    { action: WhiteboardActionType.Text, text: 'TEXT', icon: textOutline },
    { action: WhiteboardActionType.Select, text: 'SELECT', icon: scanOutline },
    { action: WhiteboardActionType.Eraser, text: 'ERASE', icon: 'assets/icons/eraser.svg' },
  ];
  protected readonly clearOptions = [
    { option: ClearOption.ContentAddedByMe, text: 'CLEAR_MINE' },
    { option: ClearOption.ContentAddedByOthers, text: 'CLEAR_OTHERS' },
    { option: ClearOption.AllContent, text: 'CLEAR_ALL' },
  ];
  protected readonly icons = {
    draw: pencilOutline,
    undo: arrowUndoOutline,
    redo: arrowRedoOutline,
    more: ellipsisHorizontal,
  };

  protected readonly context = this.board.context;
  /**
   * The step counts the entries in effect. With three entries, step 3 allows only undo, step 1
   * allows both, and step 0 allows only redo.
   */
  protected readonly canUndo = computed(() => this.step() > 0);
  protected readonly canRedo = computed(() => this.step() < this.entries().length);
  protected readonly save = exclusive(() => this.board.save('whiteboard'));

  constructor() {
    this.board.executeAction({ ...this.context(), canDraw: true });
    // The context is read when the component goes, not when the callback is registered. A context
    // captured earlier would bring back the tool and shape of that moment.
    inject(DestroyRef).onDestroy(() => {
      this.board.executeAction({ ...this.context(), canDraw: false });
    });
  }

  protected choose(action: WhiteboardActionType): void {
    this.board.executeAction({ ...this.context(), action });
  }

  /** Chooses the pencil, unless shapes are selected, which may get another colour. */
  protected openKinds(): void {
    if (!this.board.hasSelection) this.choose(WhiteboardActionType.Draw);
  }

  /**
   * Sets the action together with the shape, so picking a rectangle while the eraser is active
   * also goes back to drawing.
   */
  protected chooseKind(shapeType: WhiteboardShapeType): void {
    this.board.executeAction({ ...this.context(), action: WhiteboardActionType.Draw, shapeType });
  }

  /**
   * Gives outline and filling the same colour: '#b3261e' becomes both `color` and `fillColor`. The
   * rest of the paint format stays as it is.
   */
  protected chooseColor(color: string): void {
    this.board.handleFormatChanged({ ...this.context().paintFormat, color, fillColor: color });
  }

  protected undo(): void {
    this.board.handleUndoAction();
  }

  protected redo(): void {
    this.board.handleRedoAction();
  }

  protected clear(option: ClearOption): void {
    this.board.handleClearAction(option);
  }
}
