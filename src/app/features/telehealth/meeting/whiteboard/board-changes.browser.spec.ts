import { createEnvironmentInjector, EnvironmentInjector } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { AppLogger } from '../../../../core/logging/app-logger';
import {
  defaultPaintFormat,
  type NodeAttributes,
  type WhiteboardShape,
  WhiteboardShapeType,
} from '../../visits/whiteboard-shape';
import { BoardChanges } from './board-changes';
import { WhiteboardTelehealthService } from './whiteboard-telehealth-service';

const people = ['Maya', 'Sam'] as const;
const actions = ['draws', 'paints', 'erases', 'clears', 'undoes', 'redoes'] as const;
type Step = `${(typeof people)[number]} ${(typeof actions)[number]}`;

/** Opens a board for each person. Each change reaches both at once. */
function openBoards() {
  TestBed.configureTestingModule({ providers: [{ provide: AppLogger, useValue: { warn: vi.fn() } }] });
  const boards = people.map((ownerId): BoardChanges => {
    const sendWhiteboardData = (shapes: readonly WhiteboardShape[]) => {
      for (const other of boards) if (other.ownerId !== ownerId) other.receive(structuredClone(shapes));
    };
    const providers = [BoardChanges, { provide: WhiteboardTelehealthService, useValue: { sendWhiteboardData } }];
    const changes = createEnvironmentInjector(providers, TestBed.inject(EnvironmentInjector)).get(BoardChanges);
    changes.ownerId = ownerId;
    return changes;
  });
  let lines = 0;
  const act = (step: Step) => {
    const [name, action] = step.split(' ');
    const changes = boards.find(({ ownerId }) => ownerId === name);
    if (!changes) return;
    const mine = changes.board.shapes.filter((shape) => changes.canEdit(shape)).slice(-1);
    if (action === 'draws') {
      const line = changes.newShape(lines % 2 ? WhiteboardShapeType.FreeLine : WhiteboardShapeType.StraightLine);
      line.mouseDown({ x: (lines += 1), y: 0 });
      changes.add(line);
    }
    if (action === 'paints') changes.update(mine, { ...defaultPaintFormat, color: `#${String(100 + (lines += 1))}` });
    if (action === 'erases') changes.remove(mine);
    if (action === 'clears') changes.remove(changes.board.shapes);
    if (action === 'undoes') changes.undo();
    if (action === 'redoes') changes.redo();
  };
  const seen = () =>
    boards.map(({ board }) =>
      board.shapes.map(({ id, node }) => `${id} ${String((node?.getAttrs() as NodeAttributes)['stroke'])}`).sort(),
    );
  return { act, seen };
}

it.each<Step[]>([
  ['Maya draws', 'Sam clears', 'Maya undoes', 'Maya redoes', 'Sam undoes', 'Maya erases'],
  ['Sam draws', 'Maya clears', 'Maya undoes', 'Sam clears', 'Sam undoes', 'Maya redoes'],
])('leaves nothing on either board: %s, %s, %s, %s, %s, %s', (...steps) => {
  const { act, seen } = openBoards();
  for (const step of steps) act(step);
  expect(seen()).toEqual([[], []]);
});

it('shows the same on both boards, in whatever order people draw, erase and undo', () => {
  let seed = 7;
  const oneOf = <T>(choices: readonly T[]): T => {
    seed = (seed * 48_271) % 2_147_483_647;
    return choices[seed % choices.length] as T;
  };
  const { act, seen } = openBoards();
  const steps: Step[] = [];
  for (let count = 0; count < 1500; count += 1) {
    const step: Step = `${oneOf(people)} ${oneOf(actions)}`;
    steps.push(step);
    act(step);
    const [maya, sam] = seen();
    expect(maya, steps.slice(-12).join(', ')).toEqual(sam);
  }
});
