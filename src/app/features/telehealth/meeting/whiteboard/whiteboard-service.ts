import { inject, Injectable, signal } from '@angular/core';
import { Capacitor } from '@capacitor/core';
import type { KonvaEventObject } from 'konva/lib/Node';
import type { Vector2d } from 'konva/lib/types';
import { Util } from 'konva/lib/Util';
import { fromEvent, Subscription } from 'rxjs';
import { formatDate } from '../../../../base/helpers/date-formats';
import { ResourcesService } from '../../../../shared/documents/resources-service';
import { type PaintFormat, WhiteboardShapeAction, WhiteboardShapeType } from '../../visits/whiteboard-shape';
import { Board } from './board';
import { BoardChanges } from './board-changes';
import { drawBoard } from './board-picture';
import { Scene, type Size } from './scene';
import { Selection } from './selection';
import { dropTextBox } from './shapes/text-box';
import { TextShape } from './shapes/text-shape';
import type { WhiteboardShapeBase } from './shapes/whiteboard-shape-base';
import { ClearOption, initialContext, WhiteboardActionType, type WhiteboardContext } from './whiteboard-context';
import { WhiteboardTelehealthService } from './whiteboard-telehealth-service';

/** In pixels of the screen: a finger that has moved less has tapped. */
const tapReach = 8;

/** What the participants draw together, on a white board or over a shared screen. */
@Injectable({ providedIn: 'root' })
export class WhiteboardService {
  private readonly data = inject(WhiteboardTelehealthService);
  private readonly changes = inject(BoardChanges);
  private readonly resources = inject(ResourcesService);
  private readonly boards = { screen: new Board(), whiteboard: new Board() };
  private readonly toolbar = signal(initialContext);

  private scene: Scene | undefined;
  private selection: Selection | undefined;
  private whileOpen = Subscription.EMPTY;
  private sceneSize: Size | undefined;
  private prevAction: WhiteboardActionType | null = null;
  /** A shape that is being drawn, or the rectangle that selects. */
  private drawn: WhiteboardShapeBase | undefined;
  /** The shape that was pressed inside the selection's frame: a tap selects it, anything else moves the frame. */
  private framed: WhiteboardShapeBase | undefined;
  private isPainting = false;
  private pressedAt: Vector2d = { x: 0, y: 0 };
  private erasedAt: Vector2d = { x: 0, y: 0 };
  private countSaveAction = 0;

  /** Whether the next board, or the open one, lies over a shared screen. */
  isActiveShareScreen = false;
  readonly context = this.toolbar.asReadonly();
  readonly whiteboardHistory$ = this.changes.history.entries$.asObservable();
  readonly whiteboardHistoryStep$ = this.changes.history.step$.asObservable();

  // ---------- opening and closing ----------

  /** The host may change what others drew; `myShare` says that this patient shares the scene. */
  initialize(containerId: string, width: number, height: number, isHost: boolean, myShare: boolean): void {
    const { changes } = this;
    changes.isHost = isHost;
    changes.ownerId = this.data.attendeeId;
    changes.board = this.isActiveShareScreen ? this.boards.screen : this.boards.whiteboard;
    if (!myShare || !this.sceneSize) this.sceneSize = { width, height };
    this.scene = new Scene(containerId, changes.board, this.sceneSize, myShare);
    this.selection = new Selection(this.scene.tools, () => {
      changes.update(this.selected);
    });
    this.followPointer(this.scene);
    this.whileOpen = fromEvent<KeyboardEvent>(document, 'keyup').subscribe((event) => {
      this.onKey(event);
    });
    this.whileOpen.add(
      this.data.whiteboardData$.subscribe((messages) => {
        changes.receive(messages);
      }),
    );
    this.executeAction(this.context());
  }

  /** The size of what is shared may become known only after the board has opened. */
  resize(size: Size): void {
    this.sceneSize = size;
    this.scene?.resize(size);
  }

  onDestroy(dropsShapes = false): void {
    this.whileOpen.unsubscribe();
    this.drop();
    this.selection = undefined;
    this.scene?.close();
    this.scene = undefined;
    if (dropsShapes) for (const board of Object.values(this.boards)) board.clear();
    this.changes.history.clear();
    this.isActiveShareScreen = false;
  }

  // ---------- toolbar ----------

  executeAction(context: WhiteboardContext): void {
    const action = context.canDraw ? (context.action ?? this.prevAction) : null;
    if (!context.canDraw) this.prevAction = context.action ?? this.prevAction;
    this.toolbar.set({ ...context, action });
    this.drop();
    this.selection?.clear();
    // Only these tools have to find out which shape is touched, which takes time.
    const touchesShapes = action === WhiteboardActionType.Select || action === WhiteboardActionType.Eraser;
    this.changes.board.layer.listening(touchesShapes);
  }

  /** What is selected gets the new format, too. */
  handleFormatChanged(paintFormat: PaintFormat): void {
    this.toolbar.update((context) => ({ ...context, paintFormat }));
    this.changes.update(this.selected, this.formatOnScene);
  }

  get hasSelection(): boolean {
    return this.selected.length > 0;
  }

  handleClearAction(option: ClearOption): void {
    const { board, ownerId } = this.changes;
    const isMeant = {
      [ClearOption.AllContent]: () => true,
      [ClearOption.ContentAddedByMe]: (shape: WhiteboardShapeBase) => shape.ownerId === ownerId,
      [ClearOption.ContentAddedByOthers]: (shape: WhiteboardShapeBase) => shape.ownerId !== ownerId,
    }[option];
    this.changes.remove(board.shapes.filter(isMeant));
  }

  handleUndoAction(): void {
    this.changes.undo();
  }

  handleRedoAction(): void {
    this.changes.redo();
  }

  /** @uncalled */
  broadcastAllShapes(): void {
    for (const shape of this.changes.board.shapes) this.changes.tell(shape.toRecord(WhiteboardShapeAction.Add));
  }

  /** As a picture: a browser downloads it, a phone opens it and has it until the session ends. */
  async save(prefix: string): Promise<void> {
    if (!this.scene) return;
    const video = document.querySelector<HTMLVideoElement>('#share-screen-content video');
    const url = drawBoard(this.scene.stage, this.changes.board.layer, this.isActiveShareScreen ? video : null);
    this.countSaveAction += 1;
    const name = `${prefix}_${formatDate(new Date(), 'YYYYMMDD')}_${String(this.countSaveAction)}.png`;
    if (Capacitor.isNativePlatform()) {
      await this.resources.storeAndOpen(url.slice(url.indexOf(',') + 1), name, 'image/png');
      return;
    }
    const link = document.createElement('a');
    link.href = url;
    link.download = name;
    link.click();
  }

  // ---------- pointer ----------

  private followPointer(scene: Scene): void {
    const { stage } = scene;
    stage.on('pointerdown', (event) => {
      this.press(event, scene);
    });
    stage.on('pointermove', () => {
      this.move(scene);
    });
    stage.on('pointerup pointercancel', () => {
      this.release(scene);
    });
    stage.on('click tap', ({ evt }: KonvaEventObject<Event>) => {
      // Prevents the click that follows a tap: it would close the text box that has just opened.
      if (this.write(scene)) evt.preventDefault();
    });
  }

  private press(event: KonvaEventObject<PointerEvent>, scene: Scene): void {
    if (this.isPainting) {
      this.release(scene); // the pointer went up somewhere else
      return;
    }
    this.isPainting = true;
    this.pressedAt = scene.pointer;
    this.erasedAt = scene.pointer;
    const { action, shapeType } = this.context();
    if (action === WhiteboardActionType.Draw) this.draw(shapeType, scene);
    if (action === WhiteboardActionType.Eraser) this.erase(scene);
    if (action === WhiteboardActionType.Select) this.select(event, scene);
  }

  private move(scene: Scene): void {
    if (!this.isPainting) return;
    this.drawn?.mouseMove(scene.position);
    if (this.context().action === WhiteboardActionType.Eraser) this.erase(scene);
  }

  private release(scene: Scene): void {
    const { drawn, framed } = this;
    this.isPainting = false;
    this.drawn = undefined;
    this.framed = undefined;
    if (framed && this.isTap(scene)) this.selection?.set([framed]);
    if (!drawn) return;
    if (drawn.type === WhiteboardShapeType.SelectionRectangle) this.selectWithin(drawn, scene);
    else this.changes.add(drawn);
  }

  /** False if no text box has opened. */
  private write(scene: Scene): boolean {
    if (this.context().action !== WhiteboardActionType.Text) return false;
    const format = this.formatOnScene;
    const text = this.changes.newShape(WhiteboardShapeType.Text, format);
    const fewWords = { width: 6 * format.fontSize, height: 1.2 * format.fontSize };
    return text instanceof TextShape && !!text.mouseDown(scene.positionFor(fewWords), scene.scale);
  }

  private draw(type: WhiteboardShapeType, scene: Scene): void {
    this.drawn = this.changes.newShape(type, this.formatOnScene);
    const node = this.drawn.mouseDown(scene.position);
    if (node) scene.tools.add(node as Parameters<typeof scene.tools.add>[0]);
  }

  /** The toolbar's format, converted from pixels of the screen. */
  private get formatOnScene(): PaintFormat {
    const { paintFormat } = this.context();
    const scale = this.scene?.scale.y ?? 1;
    return { ...paintFormat, strokeWidth: paintFormat.strokeWidth / scale, fontSize: paintFormat.fontSize / scale };
  }

  /** Discards what was begun and isn't finished. */
  private drop(): void {
    this.drawn?.node?.destroy();
    this.drawn = undefined;
    this.isPainting = false;
    dropTextBox();
  }

  /** Erases all shapes since the last place: browsers report few places of a quick finger. */
  private erase(scene: Scene): void {
    const [from, to] = [this.erasedAt, scene.pointer];
    const steps = Math.ceil(Math.hypot(to.x - from.x, to.y - from.y) / tapReach);
    for (let step = 0; step <= steps; step += 1) {
      const share = steps && step / steps;
      const shape = this.editableAt({ x: from.x + (to.x - from.x) * share, y: from.y + (to.y - from.y) * share });
      if (shape) this.changes.remove([shape]);
    }
    this.erasedAt = to;
  }

  private editableAt(pointer: Vector2d): WhiteboardShapeBase | undefined {
    const shape = this.changes.board.shapeAt(pointer);
    return shape && this.changes.canEdit(shape) ? shape : undefined;
  }

  // ---------- selection ----------

  private get selected(): readonly WhiteboardShapeBase[] {
    return this.selection?.shapes ?? [];
  }

  /** Selects the pressed shape. Beside all shapes, begins a rectangle that selects. */
  private select({ evt, target }: KonvaEventObject<PointerEvent>, scene: Scene): void {
    const shape = this.editableAt(scene.pointer);
    const isFrame = target.getLayer() === scene.tools;
    if (!shape) {
      if (!isFrame) this.draw(WhiteboardShapeType.SelectionRectangle, scene);
    } else if (evt.shiftKey || evt.ctrlKey || evt.metaKey) {
      this.selection?.toggle(shape);
    } else if (!this.selected.includes(shape)) {
      if (isFrame) this.framed = shape;
      else this.selection?.set([shape]);
    }
  }

  private isTap(scene: Scene): boolean {
    const { x, y } = scene.pointer;
    return Math.hypot(x - this.pressedAt.x, y - this.pressedAt.y) < tapReach;
  }

  private selectWithin({ node }: WhiteboardShapeBase, scene: Scene): void {
    const band = node?.getClientRect();
    node?.destroy();
    const touched = this.changes.board.shapes.filter(
      (shape) => band && shape.node && Util.haveIntersection(band, shape.node.getClientRect()),
    );
    this.selection?.set(this.isTap(scene) ? [] : touched.filter((shape) => this.changes.canEdit(shape)));
  }

  private onKey({ key, target }: KeyboardEvent): void {
    const isTyping = target instanceof HTMLInputElement || target instanceof HTMLTextAreaElement;
    if (isTyping || !['Delete', 'Backspace'].includes(key)) return;
    this.changes.remove(this.selected);
  }
}
