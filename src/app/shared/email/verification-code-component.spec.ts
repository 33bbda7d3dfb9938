/*
 * Tests the page with six boxes for the code, using a mocked e-mail service and modal. open
 * renders the page, focuses the first box and returns helpers that imitate a keyboard, a phone's
 * keyboard and the clipboard. These helpers act on whichever box has the focus, so the tests also
 * prove that the component moves it correctly. After each step, look compares the boxes with the
 * form and gives the digits and the focused box.
 */
import { TestBed } from '@angular/core/testing';
import { IonModalToken } from '@ionic/angular/ion-modal-token';
import { provideTranslateService } from '@ngx-translate/core';
import { NEVER, of, Subject, throwError } from 'rxjs';
import { BadRequestError, NotFoundError } from '../../base/errors/errors';
import { IdleService } from '../../core/idle/idle-service';
import { PortalEmailService } from './portal-email-service';
import { VerificationCodeComponent } from './verification-code-component';

const service = {
  emailVerified$: new Subject<boolean | null>(),
  sendEmailVerification: vi.fn(),
  verifyCode: vi.fn(),
};
const modal = { dismiss: vi.fn() };
Element.prototype.scrollIntoView = () => undefined; // jsdom has none
const told = vi.spyOn(window, 'reportError');

async function open(inputs: Record<string, unknown> = {}) {
  TestBed.configureTestingModule({
    providers: [
      provideTranslateService(),
      { provide: IdleService, useValue: {} },
      { provide: PortalEmailService, useValue: service },
      { provide: IonModalToken, useValue: modal },
    ],
  });
  const fixture = TestBed.createComponent(VerificationCodeComponent);
  for (const [name, value] of Object.entries({ portalEmail: 'eva@example.com', ...inputs })) {
    fixture.componentRef.setInput(name, value);
  }
  await fixture.whenStable();
  // Collected once after rendering, so the helpers rely on the same six elements staying in the
  // page.
  const boxes = [...(fixture.nativeElement as HTMLElement).querySelectorAll('input')];

  /** Presses a key as a browser does. True if the component leaves the key to the field. */
  const press = (key: string, modifiers: KeyboardEventInit = {}) => {
    // Must be cancelable: dispatchEvent returns false only if the component prevented the default
    // effect.
    const event = new KeyboardEvent('keydown', { key, bubbles: true, cancelable: true, ...modifiers });
    const isFree = document.activeElement?.dispatchEvent(event);
    // The active element is looked up again, because the keydown may have moved the focus; a
    // browser also sends the keyup to the newly focused box.
    document.activeElement?.dispatchEvent(new KeyboardEvent('keyup', { key, bubbles: true }));
    return isFree;
  };
  /** Types as a phone's keyboard does: the field changes, but no key is named. */
  const insert = (data: string | null, value = data ?? '') => {
    const box = document.activeElement as HTMLInputElement;
    // Replaces the selected text or inserts at the caret, as real typing would, before the
    // component hears of it.
    box.setRangeText(value, box.selectionStart ?? 0, box.selectionEnd ?? 0, 'end');
    box.dispatchEvent(new InputEvent('input', { data, bubbles: true }));
  };
  const paste = (text: string) => {
    // A plain event with the clipboard's text attached; the component gets the same text whatever
    // format it asks for.
    const event = new Event('paste', { bubbles: true, cancelable: true });
    Object.assign(event, { clipboardData: { getData: () => text } });
    document.activeElement?.dispatchEvent(event);
  };
  /** The digits in the boxes, which must match the form, and the number of the focused box. */
  const look = () => {
    const shown = boxes.map(({ value }) => value || '_').join('');
    expect(shown).toBe(
      Object.values(fixture.componentInstance.form.value)
        .map((value) => value || '_')
        .join(''),
    );
    // Boxes count from 1 here and in go, so 0 would mean that none has the focus.
    return [shown, boxes.indexOf(document.activeElement as HTMLInputElement) + 1];
  };
  const go = (box: number) => boxes[box - 1]?.focus();
  go(1);
  const readNotice = async () => {
    await fixture.whenStable();
    return (fixture.nativeElement as HTMLElement).querySelector('[role=alert]')?.textContent ?? '';
  };
  return { component: fixture.componentInstance, press, insert, paste, look, go, readNotice };
}

beforeEach(() => {
  told.mockReturnValue();
});
afterEach(() => {
  // Needed even if a test fails halfway, since fake timers would stall the next one.
  vi.useRealTimers();
  vi.resetAllMocks();
});

it('takes digits by key and leaves other keys their effect', async () => {
  const { press, look, go } = await open();
  // All five keys are kept from the field: the component fills in the digits itself and swallows
  // the letter and the dot.
  for (const key of ['1', 'a', '2', '.', '3']) expect(press(key)).toBe(false);
  expect(look()).toEqual(['123___', 4]);
  // These keys must keep their effect. "Unidentified" names no digit, so the component has to wait
  // for the change of the field instead.
  for (const key of ['F5', 'Tab', 'ArrowLeft', 'Unidentified']) expect(press(key)).toBe(true);
  expect([press('v', { ctrlKey: true }), press('1', { metaKey: true })]).toEqual([true, true]);
  expect(look()).toEqual(['123___', 4]);
  // A digit typed into a full box replaces the old one and moves on.
  go(2);
  press('9');
  expect(look()).toEqual(['193___', 3]);
});

it('goes back with Backspace and on with Enter', async () => {
  const { press, paste, look, go } = await open();
  paste('123');
  go(3);
  // The first Backspace empties box 3 and stays there. The next one finds it empty, so it goes
  // back and empties box 2.
  press('Backspace');
  expect(look()).toEqual(['12____', 3]);
  press('Backspace');
  expect(look()).toEqual(['1_____', 2]);
  press('Enter');
  expect(look()).toEqual(['1_____', 3]);
  go(1);
  // The second Backspace finds an empty first box and has nowhere to go back to.
  press('Backspace');
  press('Backspace');
  expect(look()).toEqual(['______', 1]);
});

// Each row gives the text, the box it is pasted into, the code shown afterwards and the focused
// box. From box 3 only four boxes are left, so "1234567" fills them with 1234 and the rest is
// dropped. Text without digits changes nothing.
it.each([
  ['12-34 56', 1, '123456', 6],
  ['123', 1, '123___', 4],
  ['1234567', 3, '__1234', 6],
  ['none', 2, '______', 2],
])('pastes "%s" into box %i', async (text, box, code, focused) => {
  const { paste, look, go } = await open();
  go(box);
  paste(text);
  expect(look()).toEqual([code, focused]);
});

it('understands a keyboard that only changes the field', async () => {
  const { insert, look, go } = await open();
  for (const digit of '123') insert(digit);
  expect(look()).toEqual(['123___', 4]);
  go(2);
  // The component must take the dot out of the field again and bring back the 2.
  insert('.');
  expect(look()).toEqual(['123___', 2]);
  insert('9', '9'); // the caret stands behind the old digit now
  expect(look()).toEqual(['193___', 3]);
  // No data and an empty text stand for deleting: the box is emptied and keeps the focus.
  insert(null, '');
  expect(look()).toEqual(['19____', 3]);
  go(1);
  // Several digits arriving in one box are spread over the boxes like a paste.
  insert(null, '654321'); // the code that a phone found in its mail
  expect(look()).toEqual(['654321', 6]);
});

it('verifies once, tells it at once, and stays a moment', async () => {
  const { press, paste } = await open({ delayDismissMs: 500 });
  vi.useFakeTimers();
  const answers: unknown[] = [];
  service.emailVerified$.subscribe((verified) => answers.push(verified));
  service.verifyCode.mockReturnValue(of(true));
  paste('12345');
  // With five digits the code is incomplete, so Enter must not send it, however often it is
  // pressed.
  press('Enter');
  press('Enter');
  expect(service.verifyCode).not.toHaveBeenCalled();
  press('6');
  press('Enter');
  // The answer has already come when this key is pressed, yet the code isn't sent again while the
  // page stays open.
  press('Enter');
  expect(service.verifyCode.mock.calls).toEqual([['eva@example.com', '123456']]);
  // The answer is passed on before the delay ends; only the closing waits, and happens at 500 ms,
  // not at 499.
  expect(answers).toEqual([true]);
  vi.advanceTimersByTime(499);
  expect(modal.dismiss).not.toHaveBeenCalled();
  vi.advanceTimersByTime(1);
  expect(modal.dismiss).toHaveBeenCalledOnce();
});

it.each([
  [new BadRequestError({ error: 'Expired' }), 'Expired', 0],
  [new NotFoundError(), 'onboarding.email-addresses.INVALID_CODE_MESSAGE', 0],
  [new Error('Offline'), '', 1],
])('says what is wrong with a code and lets it be corrected: %s', async (error, notice, reports) => {
  const { component, press, paste, look, readNotice } = await open();
  // Fails at once, as a server's refusal or a lost connection would.
  service.verifyCode.mockReturnValue(throwError(() => error));
  paste('123456');
  void component.validate();
  expect(await readNotice()).toContain(notice);
  expect(told).toHaveBeenCalledTimes(reports);
  // A refused code moves the focus to box 1 to be typed anew. After another failure the code may
  // be right, so the focus stays in box 6, where the paste left it.
  const box = error instanceof BadRequestError || error instanceof NotFoundError ? 1 : 6;
  expect([look(), component.isSubmitting()]).toEqual([['123456', box], false]);
  expect(modal.dismiss).not.toHaveBeenCalled();
  // Any change of the code takes the notice away, as it spoke of the old digits.
  press('7');
  expect(await readNotice()).toBe('');
});

it('doesn’t call a code given up that may still be accepted', async () => {
  const { component, paste } = await open();
  const answers: unknown[] = [];
  service.emailVerified$.subscribe((verified) => answers.push(verified));
  // No code is being checked yet, so closing counts as giving up and emits false.
  component.close();
  expect(answers).toEqual([false]);
  // NEVER keeps the check open. Closing now must not emit a second false, since the server may
  // still accept the code, but the page is dismissed all the same.
  service.verifyCode.mockReturnValue(NEVER);
  paste('123456');
  void component.validate();
  component.close();
  expect(answers).toEqual([false]);
  expect(modal.dismiss).toHaveBeenCalledTimes(2);
});

it('sends a new code at most every ten seconds, or at once when that failed', async () => {
  const { component, press, paste, look } = await open();
  vi.useFakeTimers();
  service.sendEmailVerification.mockReturnValue(of(undefined));
  paste('123456');
  void component.resend();
  // Sending again has put the focus in box 1 and left the old digits, so three keys turn 123456
  // into 987456.
  for (const digit of '987') press(digit);
  expect(look()).toEqual(['987456', 4]);
  // One millisecond before the ten seconds are over, a further call is still ignored.
  vi.advanceTimersByTime(9_999);
  void component.resend();
  expect(service.sendEmailVerification.mock.calls).toEqual([['eva@example.com']]);
  vi.advanceTimersByTime(1);
  service.sendEmailVerification.mockReturnValue(throwError(() => new Error('Offline')));
  void component.resend();
  void component.resend();
  // One call succeeded at first and two failed after the pause. The second of these went out
  // without any time passing, because a failed sending starts no new pause.
  expect(service.sendEmailVerification).toHaveBeenCalledTimes(3);
  expect(told).toHaveBeenCalledTimes(2);
});
