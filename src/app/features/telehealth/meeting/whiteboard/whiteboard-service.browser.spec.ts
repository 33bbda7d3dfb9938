import { TestBed } from '@angular/core/testing';
import { BehaviorSubject } from 'rxjs';
import { pretendPhone } from '../../../../base/native/pretended-phone.testing';
import { ResourcesService } from '../../../../shared/documents/resources-service';
import {
  type NodeAttributes,
  type WhiteboardShape,
  WhiteboardShapeAction,
  WhiteboardShapeType,
} from '../../visits/whiteboard-shape';
import { BoardChanges } from './board-changes';
import { ClearOption, WhiteboardActionType } from './whiteboard-context';
import { WhiteboardService } from './whiteboard-service';
import { WhiteboardTelehealthService } from './whiteboard-telehealth-service';

const { Add, Remove, Update } = WhiteboardShapeAction;
const { Draw, Eraser, Select, Text } = WhiteboardActionType;

const drawn = () => new Promise((done) => requestAnimationFrame(() => requestAnimationFrame(done)));

/** Opens a board of 300 × 200 for a person called "me", and collects what the others are sent. */
function openBoard() {
  document.body.innerHTML =
    '<div id="stage-parent" style="width: 300px; height: 200px"><div id="wb-container"></div></div>';
  const received$ = new BehaviorSubject<readonly unknown[]>([]);
  const sent: WhiteboardShape[] = [];
  const storeAndOpen = vi.fn();
  TestBed.configureTestingModule({
    providers: [
      { provide: ResourcesService, useValue: { storeAndOpen } },
      {
        provide: WhiteboardTelehealthService,
        useValue: {
          attendeeId: 'me',
          whiteboardData$: received$,
          sendWhiteboardData: (shapes: readonly WhiteboardShape[]) => sent.push(...shapes),
        },
      },
    ],
  });
  const board = TestBed.inject(WhiteboardService);
  board.initialize('wb-container', 300, 200, false, false);
  const use = async (
    action: WhiteboardActionType,
    shapeType: WhiteboardShapeType = WhiteboardShapeType.StraightLine,
  ) => {
    board.executeAction({ ...board.context(), action, shapeType, canDraw: true });
    await drawn();
  };
  const canvas = document.querySelector('#wb-container canvas') ?? document.body;
  const onPage = ([x = 0, y = 0]: readonly number[]) => {
    const { left, top } = canvas.getBoundingClientRect();
    return { clientX: x + left, clientY: y + top, bubbles: true };
  };
  const point = (type: string, at: readonly number[]) => {
    canvas.dispatchEvent(new PointerEvent(type, { ...onPage(at), pointerId: 1 }));
  };
  const drag = (from: readonly number[], ...to: readonly (readonly number[])[]) => {
    point('pointerdown', from);
    for (const place of to) point('pointermove', place);
    point('pointerup', to.at(-1) ?? from);
  };
  /** Taps as a browser does: a click follows, unless the page prevents it. */
  const tap = async (at: readonly number[]) => {
    drag(at);
    const changedTouches = [new Touch({ ...onPage(at), identifier: 1, target: canvas })];
    const touch = (type: string) =>
      canvas.dispatchEvent(new TouchEvent(type, { changedTouches, bubbles: true, cancelable: true }));
    touch('touchstart');
    const isClick = touch('touchend');
    await new Promise((later) => setTimeout(later));
    if (isClick) canvas.dispatchEvent(new MouseEvent('click', onPage(at)));
  };
  /** Drags a corner of the frame around the selection. */
  const stretch = async (from: readonly number[], to: readonly number[]) => {
    await drawn();
    canvas.dispatchEvent(new MouseEvent('mousedown', onPage(from)));
    for (const type of ['mousemove', 'mouseup']) window.dispatchEvent(new MouseEvent(type, onPage(to)));
  };
  /** What the others have been sent since the last call. */
  const told = () => sent.splice(0).map(({ action, id }) => [action, id]);
  return {
    board,
    use,
    drag,
    tap,
    stretch,
    sent,
    told,
    storeAndOpen,
    receive: (...shapes: unknown[]) => {
      received$.next(shapes);
    },
  };
}

const lineOf = (ownerId: string, y: number, id = ownerId): WhiteboardShape => ({
  id,
  ownerId,
  action: Add,
  type: WhiteboardShapeType.StraightLine,
  attributes: { id, points: [10, y, 290, y], stroke: '#000000', strokeWidth: 4 },
});

afterEach(() => {
  TestBed.inject(WhiteboardService).onDestroy(true);
  document.body.replaceChildren(); // the next specs use the same page
});

it('draws, takes back and draws again, and the others hear of it', async () => {
  const { board, use, drag, sent, told } = openBoard();
  await use(Draw);
  drag([10, 20], [50, 60], [100, 90]);
  expect(sent[0]?.attributes).toMatchObject({ points: [10, 20, 100, 90], x: 0, rotation: 0 });
  const [[, id] = []] = told();
  board.handleUndoAction();
  board.handleUndoAction();
  board.handleRedoAction();
  expect(told()).toEqual([
    [Remove, id],
    [Add, id],
  ]);
  board.handleUndoAction();
  await use(Draw, WhiteboardShapeType.FreeLine);
  drag([10, 20], [20, 30]);
  told();
  board.handleRedoAction(); // nothing to redo: the new line has replaced it
  expect(told()).toEqual([]);
});

it('lets people change their own shapes only, but clear everybody’s', async () => {
  const { board, use, drag, told, receive } = openBoard();
  receive(lineOf('me', 50), lineOf('provider', 100));
  await use(Eraser);
  drag([150, 100], [151, 100]);
  expect(told()).toEqual([]);
  drag([150, 30], [150, 70]);
  expect(told()).toEqual([[Remove, 'me']]);
  board.handleClearAction(ClearOption.ContentAddedByMe);
  expect(told()).toEqual([]);
  board.handleClearAction(ClearOption.ContentAddedByOthers);
  expect(told()).toEqual([[Remove, 'provider']]);
});

it('brings back what was erased between two others, and moves what is selected', async () => {
  const { board, use, drag, sent, told, receive } = openBoard();
  receive(lineOf('me', 50, 'low'), lineOf('me', 100, 'middle'), lineOf('me', 150, 'high'));
  await use(Eraser);
  drag([150, 100]);
  board.handleUndoAction();
  board.broadcastAllShapes();
  expect(told().slice(2)).toEqual([
    [Add, 'low'],
    [Add, 'middle'],
    [Add, 'high'],
  ]);
  await use(Select);
  drag([150, 100]);
  board.handleFormatChanged({ ...board.context().paintFormat, color: '#ff0000' });
  board.handleUndoAction();
  const colors = sent.map(({ attributes }) => (attributes as NodeAttributes)['stroke']);
  expect(colors).toEqual(['#ff0000', '#000000']);
  expect(told()).toEqual([
    [Update, 'middle'],
    [Update, 'middle'],
  ]);
});

it('takes back a change of size, for the others, too', async () => {
  const { board, use, drag, stretch, sent } = openBoard();
  await use(Draw, WhiteboardShapeType.OpenRectangle);
  drag([100, 50], [200, 100]);
  await use(Select);
  drag([150, 50]);
  await stretch([214, 114], [264, 139]);
  board.handleUndoAction();
  const [, larger, before] = sent.map(({ attributes }) => attributes as NodeAttributes);
  expect(larger?.['scaleX']).toBeGreaterThan(1.3);
  expect(before).toMatchObject({ x: 100, y: 50, width: 100, height: 50, scaleX: 1, scaleY: 1 });
});

it('selects with a tap what lies in the frame of something else', async () => {
  const { board, use, drag, told, receive } = openBoard();
  receive(lineOf('me', 50, 'first'), lineOf('me', 62, 'second'));
  await use(Select);
  drag([150, 50]);
  await drawn();
  drag([150, 62]);
  board.handleFormatChanged(board.context().paintFormat);
  expect(told()).toEqual([[Update, 'second']]);
});

it('forgets how to take back what somebody else has changed', async () => {
  const { board, use, drag, sent, told, receive } = openBoard();
  await use(Draw);
  drag([10, 20], [100, 20]);
  const [line] = sent;
  drag([10, 60], [100, 60]);
  const [, [, second] = []] = told();
  receive({ ...line, action: Update });
  board.handleUndoAction();
  board.handleUndoAction();
  expect(told()).toEqual([[Remove, second]]);
});

it('sends a text once it is written, and none that was begun when the board closed', async () => {
  const { board, use, tap, sent, told } = openBoard();
  const write = async (text: string) => {
    await tap([50, 50]);
    const box = document.querySelector('textarea');
    if (box) box.value = text;
  };
  await use(Text);
  await write('Sleep <b>well</b>');
  await tap([50, 150]); // closes the box, and opens no other
  expect(document.querySelector('textarea')).toBeNull();
  expect(sent.map(({ attributes }) => (attributes as NodeAttributes)['text'])).toEqual(['Sleep <b>well</b>']);
  told();
  await write('Too late');
  board.onDestroy(true);
  document.body.innerHTML = '';
  document.body.click();
  expect(told()).toEqual([]);
});

it('drops what is being written when the provider withdraws drawing', async () => {
  const { board, use, drag, tap, told, receive } = openBoard();
  const withdraw = async (text: string) => {
    const box = document.querySelector('textarea');
    if (box) box.value = text;
    expect(box).not.toBeNull();
    board.executeAction({ ...board.context(), canDraw: false });
    expect(document.querySelector('textarea')).toBeNull();
    await new Promise((later) => setTimeout(later));
    document.body.click();
  };
  await use(Text);
  await tap([50, 50]);
  await withdraw('Too late');

  const attributes = { x: 20, y: 80, text: 'Sleep well', fontSize: 40, fill: '#000000', visible: true };
  receive({ ...lineOf('me', 0, 'known'), type: WhiteboardShapeType.Text, attributes });
  await use(Select);
  for (let taps = 0; taps < 2; taps += 1) drag([60, 100]);
  const { node } = TestBed.inject(BoardChanges).board.find('known') ?? {};
  expect(node?.visible()).toBe(false);
  await withdraw('Sleep badly');
  expect(node?.getAttrs()).toMatchObject({ text: 'Sleep well', visible: true });
  expect(told()).toEqual([]);
});

it('keeps a picture of the board on a phone, which downloads nothing', async () => {
  const { board, receive, storeAndOpen } = openBoard();
  receive(lineOf('provider', 100));
  pretendPhone({ system: 'ios' });
  await board.save('P').finally(() => pretendPhone({ system: 'web' }));
  const [content, name, type] = storeAndOpen.mock.lastCall as string[];
  expect(name).toMatch(/^P_\d{8}_1\.png$/);
  const picture = new Image();
  picture.src = `data:${String(type)};base64,${String(content)}`;
  await picture.decode();
  const context = new OffscreenCanvas(300, 200).getContext('2d');
  context?.drawImage(picture, 0, 0, 300, 200);
  const colorAt = (x: number, y: number) => [...(context?.getImageData(x, y, 1, 1).data ?? [])];
  expect([colorAt(150, 50), colorAt(150, 100)]).toEqual([
    [255, 255, 255, 255],
    [0, 0, 0, 255],
  ]);
});

it('draws a large board at once as small as its place on the page: in its own size it would stop a phone', () => {
  const { board } = openBoard();
  board.onDestroy();
  board.initialize('wb-container', 3000, 2000, false, false);
  expect(document.querySelector('canvas')?.style.width).toBe('300px');
});

it('passes over what makes no sense', () => {
  const { board, told, receive } = openBoard();
  receive(null, 7, { id: 'a', action: Add }, { id: 'a', action: Update }, { id: 'b', action: Remove }, lineOf('c', 50));
  const arrow = { ...lineOf('an arrow has three records', 50), type: WhiteboardShapeType.BidirectionalArrow };
  receive(arrow, lineOf('d', 100));
  board.broadcastAllShapes();
  expect(told()).toEqual([
    [Add, 'c'],
    [Add, 'd'],
  ]);
});

it.each([
  ['fine dashes', WhiteboardShapeType.StraightLine, { dash: [0.002, 0.002] }],
  ['a way to draw that nobody knows', WhiteboardShapeType.StraightLine, { sceneFunc: 'x' }],
  ['a place that is no number', WhiteboardShapeType.OpenRectangle, { x: { toString: 1 } }],
  ['a decoration that is no text', WhiteboardShapeType.Text, { textDecoration: 5 }],
  ['outlined letters', WhiteboardShapeType.Text, { stroke: '#ff0000' }],
])('draws what somebody sends with %s as if it came without', async (_, type, odd) => {
  const { receive } = openBoard();
  const usual = { points: [10, 50, 290, 50], stroke: '#000', width: 90, height: 30, text: 'Sleep', fontSize: 30 };
  const pictureWith = async (others: object) => {
    receive({ ...lineOf('guest', 50), type, attributes: { ...usual, ...others } }, lineOf('provider', 100));
    await drawn();
    const picture = document.querySelector('canvas')?.toDataURL();
    receive({ id: 'guest', action: Remove }, { id: 'provider', action: Remove });
    await drawn();
    return picture;
  };
  const picture = await pictureWith({});
  expect(picture).not.toBe(document.querySelector('canvas')?.toDataURL());
  expect(await pictureWith(odd)).toBe(picture);
});
