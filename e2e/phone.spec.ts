/*
 * End-to-end tests that drive the app as a patient would while a pretended phone plays the native
 * side. A test acts through the page, sends native events with `phone.report`, presses the back
 * key with `phone.pressBack`, and then reads what the app asked of the phone from its recorded
 * calls. `phone.answers` and `practice` are the two sides a test can change: what a plugin returns
 * and what the server holds, so they must be set before the step that reads them. Many tests hold
 * back a request with a promise, let a link or key press arrive in that gap, and then release it.
 * Where nothing should happen, they wait a fixed time first, because such a check would pass at
 * once.
 */
import { writeToEverybody } from '../sandbox/messaging/mailboxes.ts';
import { startVisit } from '../sandbox/telehealth/visits.ts';
import { swipeFromEdge } from './in-visit.ts';
import { linkFor, test } from './phone.ts';
import { beginQuestions, expect, fillIn, goTo, look, openForm, signIn } from './walk.ts';

// These three tests run once for each system, since the windows of the two phones send the page
// different events in a different order. Anything in here has to hold for both.
for (const system of ['android', 'ios'] as const) {
  test.describe(`on ${system}`, () => {
    test.use({ system });
    // Triples the time limit, as these tests go through several sign-ins and starts and each
    // window of the phone adds its own waits.
    test.slow();

    test('signs in by face or finger, and mailed links open their pages', async ({ page, phone, baseURL }) => {
      // Lives in the test and not in the page, so it outlasts the page loads below. What `setData`
      // stores after the password sign-in is what `getSecureData` hands back after each later
      // start.
      const kept = new Map<unknown, unknown>();
      Object.assign(phone.answers, {
        'NativeBiometric.setData': ({ key, value }: Record<string, unknown>) => void kept.set(key, value),
        'NativeBiometric.getSecureData': ({ key }: Record<string, unknown>) => ({ value: kept.get(key) }),
      });
      await page.goto('/login/login');
      await page.getByRole('button', { name: 'Use my password' }).click();
      await fillIn(page, 'maya');
      const allow = page.getByRole('button', { name: 'Allow', exact: true });
      await expect(allow).toBeVisible();
      const link = (path: string) => `${baseURL ?? ''}/zuna/${path}`;
      // the link opens only after the question is answered
      await phone.report('App.appUrlOpen', { url: link('message') });
      await allow.click();
      await expect(page).toHaveURL('/app/pages/messages');

      expect(phone.count('CapacitorSQLite.run')).toBeGreaterThan(0); // tokens are in the phone's database
      const questions = () => phone.count('CapacitorSQLite.query');
      // Taken before the page loads, so that the check further down covers the whole start and the
      // billing link after it. With 3 queries so far, exactly 4 are allowed then.
      const before = questions();
      await page.goto('/login/login');
      await expect(page).toHaveURL(/dashboard$/);
      // One unlock for this start. The count goes on to 2 and 3 below with the next two starts,
      // while the billing link in between adds none because the session is already open.
      expect(phone.count('NativeBiometric.getSecureData')).toBe(1);
      await phone.report('App.appUrlOpen', { url: link('billing') });
      await expect(page).toHaveURL('/app/pages/billing');
      expect(questions()).toBe(before + 1); // all at the start: each goes across the bridge to the native side

      // Here the link is what started the app: the app has to fetch it with `getLaunchUrl`, as no
      // `appUrlOpen` event comes. It must be set before the page loads.
      phone.answers['App.getLaunchUrl'] = { url: link('appointment') };
      await page.goto('/');
      await expect(page).toHaveURL('/app/pages/appointments');
      expect(phone.count('NativeBiometric.getSecureData')).toBe(2);

      // The phone has closed the app since, and a link brings it back.
      await phone.start();
      await phone.report('App.appUrlOpen', { url: link('message') });
      await expect(page).toHaveURL('/app/pages/messages');
      expect(phone.count('NativeBiometric.getSecureData')).toBe(3);
    });

    test('documents and statements open, and are gone for the next person, whose own ones open', async ({
      page,
      phone,
      practice,
    }) => {
      const diary = 'Sleep diary.pdf';
      // Placed first in the list, with a number of its own. The route for Ruth further down
      // matches the same 700, so both patients open a document with the same number and name but
      // with different content.
      practice.documents.unshift({ rid: 700, name: diary });
      const notOurs = 'file:///DATA/plugin/settings';
      // Two files that are there before anybody signs in. The one outside the ZUNA folder must
      // survive each sign-out, and the old one inside it must be gone after the first, although
      // this session didn't store it.
      phone.files.set(notOurs, '').set('file:///DATA/ZUNA/Stored by an earlier version.pdf', '');
      const isPdf = /^JVBERi/; // "%PDF-" in Base64
      // Opens one file from a page and checks what the phone was given. The count is read before
      // the tap, so a second opening of the same file can't be taken for the first: after one call
      // it waits for 2. `content` is compared with the stored Base64, as a pattern or as a part of
      // the text.
      const open = async (address: string, button: string, file: string, content: string | RegExp) => {
        const before = phone.count('FileOpener.open');
        await goTo(page, address);
        await page.getByRole('button', { name: button }).click();
        await expect.poll(() => phone.count('FileOpener.open')).toBe(before + 1);
        // Calls of earlier openings stay in the list, so the last one is the one just waited for.
        const options = phone.calls.findLast(({ name }) => name === 'FileOpener.open')?.options;
        const { filePath, contentType } = options as { filePath: string; contentType: string };
        expect(filePath).toMatch(new RegExp(`/ZUNA/${file}$`));
        expect(contentType).toBe('application/pdf');
        expect(phone.files.get(filePath)).toMatch(content);
      };
      const signOut = async () => {
        await page.getByRole('button', { name: 'Menu' }).click();
        await page.getByRole('button', { name: 'Log out' }).click();
        await expect(page.getByRole('heading', { name: 'Sign in' })).toBeVisible();
        // Polled because the files may still be going while the sign-in page already shows.
        // Comparing the whole list catches both a file left behind and a foreign file deleted.
        await expect.poll(() => [...phone.files.keys()]).toEqual([notOurs]);
      };

      await signIn(page, 'maya');
      await expect(page).toHaveURL(/dashboard$/);
      await open('/app/pages/resources', diary, diary, isPdf);
      // Opened again on purpose: the file is already stored now, and the second opening has to end
      // at the same path and not at a renamed copy.
      await open('/app/pages/resources', diary, diary, isPdf);
      await open('/app/pages/billing', 'Download all', 'Statements_7.pdf', isPdf);
      await signOut();

      // Same number and name as Maya's document, other content. If her copy were still used, the
      // comparison below would find her PDF. The curly apostrophe takes three bytes in UTF-8, so
      // the Base64 is made from the bytes of the text, 8 for its 6 characters.
      await page.route(/documents\/700$/, (route) => route.fulfill({ contentType: 'application/pdf', body: 'Ruth’s' }));
      await page.getByRole('button', { name: 'Use my password' }).click();
      await fillIn(page, 'ruth');
      await page.getByRole('button', { name: 'Don’t allow' }).click();
      await expect(page).toHaveURL(/dashboard$/);
      await open('/app/pages/resources', diary, diary, Buffer.from('Ruth’s').toString('base64'));
      await signOut();
    });

    test('a link asks before it closes a form of the practice; a patient who stays finds the form as it was', async ({
      page,
      phone,
      baseURL,
    }) => {
      const follow = (path: string) => phone.report('App.appUrlOpen', { url: `${baseURL ?? ''}/zuna/${path}` });
      // The window with the form appears in the page as a frame with this title, which lets the
      // test look inside it and tell a hidden form from a closed one.
      const form = page.getByTitle('web page');
      const consent = form.contentFrame().getByRole('checkbox');
      const question = page.getByRole('alertdialog', { name: 'Close this page?' });
      const answer = (name: string) => question.getByRole('button', { name }).click();
      const start = page.getByRole('button', { name: 'Start: Consent to telehealth' });
      await signIn(page, 'maya');
      // Kept so that it can be put back after the failure below. The second tap on the same button
      // then has to open the form, which shows that a failed opening leaves nothing behind that
      // blocks the next.
      const openWebView = phone.answers['CapgoInAppBrowser.openWebView'];
      phone.answers['CapgoInAppBrowser.openWebView'] = () => {
        throw new Error('Failed to present webview'); // another window is still closing
      };
      await start.click();
      await expect(page.getByText('This didn’t open')).toBeVisible();
      await page.getByRole('button', { name: 'Dismiss' }).click();
      phone.answers['CapgoInAppBrowser.openWebView'] = openWebView;
      await start.click();
      await consent.check();
      // Links to a page, to the lobby, to a visit and to a sign-in, as each would take the patient
      // away from the form. Each is followed twice: the second must not put another question over
      // the first.
      for (const path of ['billing', 'juniper/lobby?id=7', 'juniper/telehealth', 'login/authorize?key=new']) {
        await follow(path);
        await expect(question).toBeVisible();
        await follow(path);
        await expect(question).toHaveCount(1);
        await expect(form).toBeHidden();
        if (path === 'billing') await look(page, `link-over-form-${system}`);
        await answer('Cancel');
        await expect(form).toBeVisible();
        // The tick is the proof that the form was merely hidden during the question. Had it been
        // closed and loaded again, the box would be empty.
        await expect(consent).toBeChecked();
        await expect(page).toHaveURL('/app/pages/dashboard');
      }

      await follow('billing');
      await expect(question).toBeVisible();
      // Brings a second dialog over the open question. Once it is dismissed, one dialog must be
      // left and the form must stay hidden: it may come back only when no question needs the
      // screen any more.
      startVisit('patient-1001');
      await page.getByRole('button', { name: 'Not now' }).click();
      await expect(page.getByRole('alertdialog')).toHaveCount(1);
      await expect(form).toBeHidden();
      await answer('Close');
      await expect(page).toHaveURL('/app/pages/billing');
      await expect(form).toHaveCount(0);

      await goTo(page, '/app/pages/dashboard');
      await start.click();
      await consent.check();
      await follow('message');
      await expect(question).toBeVisible();
      // The form's last message arrives only now.
      await phone.report('CapgoInAppBrowser.messageFromWebview', { id: 'web page', action: 'close' });
      // Nobody has answered the question. With the form closed by its own message there is nothing
      // left to ask about, so the link goes on and the question disappears by itself.
      await expect(page).toHaveURL('/app/pages/messages');
      await expect(question).toHaveCount(0);
    });

    test('a card is photographed by the camera that lies under the page', async ({ page, phone, practice }) => {
      await beginQuestions(page);
      await page.getByRole('button', { name: 'Main insurance, front of card' }).click();
      await page.getByRole('button', { name: 'Take photo' }).click();
      const shutter = page.locator('.shutter');
      await expect(shutter).toBeEnabled();

      const area = await page.locator('.preview').boundingBox();
      const { x, y, width, height } = area ?? { x: 0, y: 0, width: 0, height: 0 };
      // The camera has to reach past the lower edge of the area, so that rounding leaves no gap.
      // With y 100.4 and height 300.2 it starts at 100 and is 303 high: it ends at 403, while the
      // area ends at 400.6.
      const place = { x, y: Math.floor(y), width, height: Math.ceil(height) + 2 };
      const started = phone.calls.find(({ name }) => name === 'CameraPreview.start');
      expect(started?.options).toMatchObject({ ...place, position: 'rear', toBack: true });
      // The middle of the area: 80 % of its width and half of its height. For an area of 390 by
      // 400 that is 312 by 200, starting 39 from the left and 100 from the top.
      const frame = { x: x + width * 0.1, y: y + height * 0.25, width: width * 0.8, height: height * 0.5 };
      // Without `omitBackground` the browser would paint white wherever the page paints nothing,
      // and a clear page would look covered. The picture is a PNG because that format keeps
      // transparency.
      const picture = (await page.screenshot({ omitBackground: true, clip: frame })).toString('base64');
      // The browser decodes the picture, so the test needs no image library. Each pixel gives four
      // values, and a fully transparent one is 0, 0, 0, 0; a single painted pixel makes the result
      // false. Without a drawing context the result is undefined, which fails the check as well.
      const isClear = await page.evaluate(async (picture) => {
        const image = await createImageBitmap(await (await fetch(`data:image/png;base64,${picture}`)).blob());
        const context = new OffscreenCanvas(image.width, image.height).getContext('2d');
        context?.drawImage(image, 0, 0);
        return context?.getImageData(0, 0, image.width, image.height).data.every((value) => value === 0);
      }, picture);
      expect(isClear).toBe(true); // nothing of the page covers the camera

      const photo = await page.screenshot({ type: 'jpeg' });
      // Must be set before the shutter is pressed. A screenshot serves as the photo, so the app
      // gets a real JPEG in Base64 that it can decode and send.
      phone.answers['CameraPreview.captureSample'] = { value: photo.toString('base64') };
      await shutter.click();
      await page.getByRole('button', { name: 'Next' }).click();
      await expect.poll(() => practice.cardPhotos.map(({ patientUid }) => patientUid)).toContain('patient-1012');
      await page.goBack();
      // Leaving the page has to switch the camera off. How often the app calls stop doesn't matter
      // here, just that it does.
      await expect.poll(() => phone.count('CameraPreview.stop')).toBeGreaterThan(0);
    });
  });
}

test.describe('with motion', () => {
  // The test below looks at a page halfway through its slide, so the browser must not report a
  // wish for less motion.
  test.use({ contextOptions: { reducedMotion: 'no-preference' } });

  test('a swipe from the edge leaves the camera on, and on the way back the form doesn’t shine through', async ({
    page,
    phone,
  }) => {
    await beginQuestions(page);
    await page.getByRole('button', { name: 'Main insurance, front of card' }).click();
    await page.getByRole('button', { name: 'Take photo' }).click();
    await expect(page.locator('.shutter')).toBeEnabled();
    const opening = page.locator('.preview');
    const clear = 'rgba(0, 0, 0, 0)';
    await expect(opening).toHaveCSS('background-color', clear); // the camera lies behind the page
    await swipeFromEdge(page);
    // The check after this holds already before the swipe, so without the pause it would pass
    // before a late change of colour could show.
    await page.waitForTimeout(1000); // longer than a page slides
    await expect(opening).toHaveCSS('background-color', clear);
    // Not awaited here: the loop runs in the page, frame by frame, until the area has moved to the
    // right of the screen's left edge, and nothing moves it before the back key is pressed.
    // Awaiting it at this point would never end. The colour is read in the first frame of the
    // movement, when the page beneath could be seen.
    const colorOnTheWay = opening.evaluate(async (area) => {
      while (area.getBoundingClientRect().left <= 0) await new Promise(requestAnimationFrame);
      return getComputedStyle(area).backgroundColor;
    });
    await phone.pressBack();
    expect(await colorOnTheWay).not.toBe(clear);
  });
});

test('a phone stays upright, and its back key leads back, then out of the app', async ({ page, phone, practice }) => {
  await page.goto('/');
  await page.getByRole('button', { name: 'Sign in' }).click();
  await expect(page.locator('body')).toHaveClass(/v-orientation-portrait/);
  const usePassword = page.getByRole('button', { name: 'Use my password' });
  await expect(usePassword).toBeVisible();
  await expect(page.locator('kpt-login-landing')).toBeHidden(); // the page has stopped moving
  // Two steps: the first press leads from the sign-in page back to the landing page and must not
  // leave the app, and the second finds nothing to go back to and leaves it.
  await phone.pressBack();
  await expect(usePassword).toBeHidden();
  expect(phone.count('App.exitApp')).toBe(0);
  await phone.pressBack();
  expect(phone.count('App.exitApp')).toBe(1);

  // Makes the practice ask for consent to new terms after the sign-in. That question can't be
  // passed with the back key: it stays, and the count of exits stays at 1.
  practice.termsUid = 'terms-2';
  await page.getByRole('button', { name: 'Sign in' }).click();
  await usePassword.click();
  await fillIn(page, 'maya');
  await page.getByRole('button', { name: 'Don’t allow' }).click();
  const question = page.getByRole('heading', { name: 'Our terms of use' });
  await expect(question).toBeVisible();
  await phone.pressBack();
  await expect(question).toBeVisible();
  expect(phone.count('App.exitApp')).toBe(1);

  await page.goto('/'); // starts on the second page after a recent sign-in
  await expect(usePassword).toBeVisible();
  await phone.pressBack();
  // The phone's count goes on over page loads, so the exit from the first part is still in it and
  // one more makes 2. One press is enough here, as this start has no landing page behind the
  // sign-in page.
  await expect.poll(() => phone.count('App.exitApp')).toBe(2);
});

test('the back key asks before it leaves what was typed', async ({ page, phone }) => {
  await signIn(page, 'maya');
  await expect(page.getByRole('heading', { name: 'Welcome, Maya' })).toBeVisible();
  await goTo(page, '/app/pages/my-account');
  await page.getByRole('button', { name: 'Personal details' }).click();
  await page.getByLabel('Preferred name').fill('May');
  // Both presses go out without waiting for each other, as with an impatient double press. They
  // must lead to one question: with two, the click on the button below would fail because two
  // buttons match.
  await Promise.all([phone.pressBack(), phone.pressBack()]);
  const keep = page.getByRole('button', { name: 'Keep editing' });
  // The app has the lower half of the screen, and the phone's own buttons lie over its foot.
  await page.setViewportSize({ width: 390, height: 400 });
  await page.addStyleTag({ content: ':root { --ion-safe-area-bottom: 48px }' });
  // The window is 400 high and the phone's buttons take 48 at its foot, so the button has to end
  // at 352 or above. Polled, as the layout follows the new size a little later.
  await expect.poll(() => keep.evaluate((button) => button.getBoundingClientRect().bottom)).toBeLessThanOrEqual(352);
  await keep.click();
  await expect(keep).toHaveCount(0);
  await expect(page.getByLabel('Preferred name')).toHaveValue('May');
  expect(phone.count('App.exitApp')).toBe(0);
});

test('on the first question of a step the back key leaves the app open, with what was typed', async ({
  page,
  phone,
}) => {
  await beginQuestions(page);
  await expect(page.getByText('Question 1 of 1')).toBeVisible();
  await page.getByRole('button', { name: 'Insurance company' }).click();
  await page.getByText('Harbor Mutual').click();
  await page.getByLabel('Member ID').fill('HM 204');
  await phone.pressBack();
  // The app goes to the background instead of ending. An exit would lose the answers, which the
  // last check still finds in place.
  await expect.poll(() => phone.count('App.minimizeApp')).toBe(1);
  expect(phone.count('App.exitApp')).toBe(0);
  await expect(page.getByLabel('Member ID')).toHaveValue('HM 204');
});

test('the back key ends neither a session nor a visit', async ({ page, phone }) => {
  await signIn(page, 'maya');
  await expect(page.getByRole('heading', { name: 'Welcome, Maya' })).toBeVisible();
  await phone.pressBack();
  await expect.poll(() => phone.count('App.minimizeApp')).toBe(1);
  await goTo(page, '/app/telehealth?sessionId=7');
  await expect(page).toHaveURL(/telehealth/);
  // Waits until the visit has replaced the page with the menu. An earlier press could still reach
  // the page before, and the count would say nothing about the visit.
  await expect(page.locator('kpt-main-menu')).toBeHidden();
  await phone.pressBack();
  await expect.poll(() => phone.count('App.minimizeApp')).toBe(2);
  expect(phone.count('App.exitApp')).toBe(0);
});

test('the back key leaves a form of the practice open, and closes the terms of use', async ({
  page,
  phone,
  practice,
}) => {
  practice.termsUid = 'terms-2';
  await signIn(page, 'maya');
  await expect(page.getByRole('button', { name: 'Accept' })).toBeEnabled(); // the terms have an address now
  await page.getByRole('link', { name: 'Terms of use' }).click();
  await expect.poll(() => phone.webPage).toBeDefined();
  // `phone.webPage` is set as long as the phone shows a web page over the app. The same key press
  // closes the terms here, but has to leave the practice's form open at the end of the test.
  await phone.pressBack();
  expect(phone.webPage).toBeUndefined();
  await page.getByRole('button', { name: 'Accept' }).click();

  const start = page.getByRole('button', { name: 'Start: Consent to telehealth' });
  await start.click();
  await expect.poll(() => phone.webPage).toBeDefined();
  await phone.pressBack();
  expect(phone.webPage?.url).toContain('/clinical-form/');
});

test('the back key changes nothing while a payment waits for its answer', async ({ page, phone, practice }) => {
  // Holds each payment request until `answer` is called, so that the keys can be tried while the
  // payment is on its way. If the app sent two, both would go on together and show as two
  // receipts.
  const { promise: isAnswered, resolve: answer } = Promise.withResolvers<unknown>();
  await page.route(/\/payments$/, async (route) => {
    await isAnswered;
    await route.continue();
  });
  await signIn(page, 'maya');
  await expect(page).toHaveURL(/dashboard$/);
  await goTo(page, '/app/pages/payment');
  // Both buttons are tapped twice in quick succession, as the second tap must neither open another
  // window nor pay again. The single window and the single receipt for 145 below depend on it.
  await page.getByRole('button', { name: 'Pay $145.00' }).dblclick();
  await page.getByRole('button', { name: 'Yes, pay now' }).dblclick();
  const waiting = page.getByRole('heading', { name: 'We’re processing your payment' });
  await expect(waiting).toBeVisible();
  await expect(page.locator('ion-modal')).toHaveCount(1);
  // The back key and Escape are two ways to close a window, and neither may work now: the patient
  // would lose sight of a payment whose outcome is still open.
  await phone.pressBack();
  await page.keyboard.press('Escape');
  await expect(waiting).toBeVisible();
  await expect(page).toHaveURL(/payment$/);
  answer(null);
  await page.getByRole('button', { name: 'All done' }).click();
  await expect(page).toHaveURL(/billing$/);
  expect(practice.billing['patient-1001']?.receipts.filter(({ amount }) => amount === 145)).toHaveLength(1);
});

test('a new version is offered until the patient skips it', async ({ page, phone, practice }) => {
  practice.versions.android = { latest: '1.2.0', minimumSupported: '1.0.0' };
  await page.goto('/login/login');
  await expect(page.getByText('Use my password')).toBeAttached();
  const notice = page.getByRole('heading', { name: 'Version 1.2.0 is here' });
  await expect(notice).toBeVisible();
  await look(page, 'new-version');
  // The store can't be opened. The patient must be told so, and the notice must stay usable, since
  // the next step skips the version on it.
  phone.answers['NativeMarket.openStoreListing'] = () => {
    throw new Error('No Activity found to handle Intent');
  };
  await page.getByRole('button', { name: 'Update now' }).click();
  await expect(page.getByText('This didn’t open')).toBeVisible();
  await page.getByRole('button', { name: 'Skip this version' }).click();
  await expect(notice).toBeHidden();

  // The version that was skipped has now become the oldest one supported. The skip must no longer
  // count: the notice returns after the reload, and without the button to skip it.
  practice.versions.android = { latest: '1.2.0', minimumSupported: '1.2.0' };
  await page.reload();
  await expect(notice).toBeVisible();
  await expect(page.getByRole('button', { name: 'Skip this version' })).toBeHidden();
});

test('a patient who comes back to the mailbox, or by a link, sees what is new; a link elsewhere waits for the message over it', async ({
  page,
  phone,
  baseURL,
}) => {
  const follow = (path: string) => phone.report('App.appUrlOpen', { url: `${baseURL ?? ''}/zuna/${path}` });
  await signIn(page, 'maya');
  await expect(page.getByRole('heading', { name: 'Welcome, Maya' })).toBeVisible();
  await goTo(page, '/app/pages/messages');
  await expect(page.getByRole('button', { name: 'Your question about sleep' })).toBeVisible();
  await expect(page.locator('kpt-messages ion-content')).toHaveAttribute('aria-busy', 'false');
  const news = page.getByRole('button', { name: 'How are you?' });
  writeToEverybody();
  await phone.leaveApp();
  await phone.returnToApp();
  await expect(news).toHaveCount(1);
  // The loading has to be over before the next message is written. Otherwise that same loading
  // could already bring it, and the second message would say nothing about the link.
  await expect(page.locator('kpt-messages ion-content')).toHaveAttribute('aria-busy', 'false');
  writeToEverybody();
  await follow('message');
  await expect(news).toHaveCount(2);

  await page.getByRole('button', { name: 'Write a message' }).click();
  // A new message opens with the list of recipients over it. Closing the list gives access to the
  // text field.
  await page.getByRole('button', { name: 'Close', exact: true }).click();
  const text = page.getByRole('textbox', { name: 'Message' });
  await text.fill('Hello');
  const question = page.getByRole('alertdialog');
  for (const path of ['billing', 'login/authorize?key=new']) {
    await follow(path);
    await question.getByRole('button', { name: 'Cancel' }).click();
    // The question of one link must be gone before the next link arrives, or the next round could
    // click the button of the old one.
    await expect(question).toHaveCount(0);
    await expect(page).toHaveURL('/app/pages/messages');
    await expect(text).toHaveValue('Hello');
  }
  await follow('billing');
  await question.getByRole('button', { name: 'Delete' }).click();
  await expect(page).toHaveURL('/app/pages/billing');
  await expect(text).toHaveCount(0);
});

test('a link waits for a message on its way, and for a card that is being entered', async ({
  page,
  phone,
  baseURL,
}) => {
  const follow = (path: string) => phone.report('App.appUrlOpen', { url: `${baseURL ?? ''}/zuna/${path}` });
  const press = (name: string) => page.getByRole('button', { name, exact: true }).click();
  await signIn(page, 'maya');
  await expect(page.getByRole('heading', { name: 'Welcome, Maya' })).toBeVisible();
  await goTo(page, '/app/pages/messages');
  await page.getByRole('button', { name: 'Your question about sleep' }).click();
  await expect(page.getByRole('button', { name: 'Breathing.pdf' })).toBeVisible(); // the thread has loaded
  await press('Reply');
  await page.getByRole('textbox', { name: 'Message' }).fill('Thank you.');
  const { promise: isFollowed, resolve } = Promise.withResolvers<null>();
  await page.route(/\/messages$/, (route) => isFollowed.then(() => route.continue()));
  // Set up before the tap, as a request that has already gone out would be missed. Awaiting it
  // below makes sure that the message is on its way when the link arrives.
  const save = page.waitForRequest(/\/messages$/);
  await press('Save & close');
  await save;
  await follow('billing');
  // Lets the message go through. The link then leads on without a question, because what was typed
  // has been saved.
  resolve(null);
  await expect(page).toHaveURL('/app/pages/billing');
  await expect(page.locator('ion-modal')).toHaveCount(0);

  await press('Add a card');
  await press('Enter card details');
  const processor = page.frameLocator('iframe');
  await processor.getByLabel('Card number').fill('4000000000001234');
  // While the card is being entered nothing may interrupt, so the link waits. Its question comes
  // only after the card form has been completed, and discarding there leads to the messages.
  await follow('message');
  await processor.getByRole('button', { name: 'Use this card' }).click();
  await press('Discard my changes');
  await expect(page).toHaveURL('/app/pages/messages');
});

test('a link also asks before it closes a form that was still opening', async ({ page, phone, baseURL }) => {
  const { promise: isFollowed, resolve } = Promise.withResolvers<null>();
  await signIn(page, 'maya');
  // Starting a form sends this request first, and holding it back keeps the form from opening. The
  // link arrives in that gap, when there is no form to ask about yet; the question has to come
  // once the form is there.
  await page.route(/\/v1\/oauth$/, (route) => isFollowed.then(() => route.continue()));
  const renewal = page.waitForRequest(/\/v1\/oauth$/);
  await page.getByRole('button', { name: 'Start: Consent to telehealth' }).click();
  await renewal;
  await phone.report('App.appUrlOpen', { url: `${baseURL ?? ''}/zuna/message` });
  await page.waitForTimeout(1000); // the link waits for "please wait" to close
  resolve(null);
  await page.getByRole('alertdialog').getByRole('button', { name: 'Close' }).click();
  await expect(page).toHaveURL('/app/pages/messages');
  await expect(page.getByTitle('web page')).toHaveCount(0);
});

test('a phone that has slept for an hour signs out, and the link that woke it still leads to its page', async ({
  page,
  phone,
  baseURL,
}) => {
  // Has to come before the page loads, so that the app gets its time and its timers from this
  // clock from the start.
  await page.clock.install();
  await signIn(page, 'maya');
  await expect(page.getByRole('heading', { name: 'Welcome, Maya' })).toBeVisible();
  await phone.leaveApp();
  // Moves the time on without running any timer, so the app can't rely on a timer for the
  // sign-out: it has to compare the times when the patient returns.
  await page.clock.setSystemTime(Date.now() + 3_600_000); // the phone slept: no timer has run
  await phone.returnToApp();
  await phone.report('App.appUrlOpen', { url: `${baseURL ?? ''}/zuna/message` });
  await expect(page).toHaveURL('/login/login?returnUrl=%2Fapp%2Fpages%2Fmessages');
  await page.getByRole('button', { name: 'Use my password' }).last().click(); // the page that slides out has one, too
  await fillIn(page, 'maya');
  await expect(page).toHaveURL('/app/pages/messages');
});

test('a link that closes a form after an hour of silence leads on over the sign-in page', async ({
  page,
  phone,
  baseURL,
}) => {
  await page.clock.install();
  await signIn(page, 'maya');
  await openForm(page, 'Consent to telehealth');
  // Unlike setting the time, this also runs the timers that have come due in the 70 minutes. The
  // form is still open after them, so the link first asks about it and then ends on the sign-in
  // page, with the messages as the page to return to.
  await page.clock.fastForward('01:10:00');
  await phone.report('App.appUrlOpen', { url: `${baseURL ?? ''}/zuna/message` });
  await page.getByRole('alertdialog').getByRole('button', { name: 'Close' }).click();
  await expect(page).toHaveURL('/login/login?returnUrl=%2Fapp%2Fpages%2Fmessages');
});

test('a link to the visit doesn’t wait for a notification service that keeps silent', async ({
  page,
  phone,
  baseURL,
}) => {
  // A handler that does nothing leaves the request open: it neither fails nor gets an answer.
  // Waiting for the connection below makes sure that the app is stuck in it when the link arrives.
  await page.route(/tarnelHub/, () => undefined);
  const connection = page.waitForRequest(/tarnelHub/);
  await signIn(page, 'maya');
  await connection;
  await phone.report('App.appUrlOpen', { url: `${baseURL ?? ''}/zuna/juniper/telehealth` });
  await expect(page).toHaveURL(/\/login\?returnUrl=%2Fapp%2Ftelehealth$/);
});

test('a second tap on the link that has signed a patient in leaves the app as it was', async ({
  page,
  phone,
  practice,
  baseURL,
}) => {
  const url = linkFor('ruth', practice, baseURL);
  const tapLink = () => phone.report('App.appUrlOpen', { url });
  await page.goto('/login/login');
  await expect(page.getByRole('heading', { name: 'Sign in' })).toBeVisible();
  await tapLink();
  await page.getByRole('button', { name: 'Don’t allow' }).click();
  await expect(page.getByRole('heading', { name: 'Welcome, Ruth' })).toBeVisible();
  await goTo(page, '/app/pages/my-account');
  await page.getByRole('button', { name: 'Personal details' }).click();
  await page.getByLabel('Preferred name').fill('Ru');
  // The same link again, while Ruth is signed in and has unsaved changes. It must neither ask nor
  // leave the page, so that she can save as if nothing had happened.
  await tapLink();
  await page.getByRole('button', { name: 'Save', exact: true }).click();
  await expect.poll(() => practice.patients['patient-1015']?.personalDetails?.preferredName).toBe('Ru');
  await page.getByRole('button', { name: 'Menu' }).click();
  await page.getByRole('button', { name: 'Log out' }).click();
  await expect(page.getByRole('heading', { name: 'Sign in' })).toBeVisible();
  // Now that nobody is signed in the link is followed again, and the server refuses it, since its
  // key was used up by the first tap.
  await tapLink();
  await expect(page.getByRole('heading', { name: 'This link no longer works' })).toBeVisible();
});

test('a link that signs in isn’t wasted by a second tap after a sign-out for idle time', async ({
  page,
  phone,
  practice,
  baseURL,
}) => {
  await page.clock.install();
  await signIn(page, 'maya');
  await expect(page.getByRole('heading', { name: 'Welcome, Maya' })).toBeVisible();
  await phone.leaveApp();
  await page.clock.setSystemTime(Date.now() + 3_600_000); // the phone slept: no timer has run
  await phone.returnToApp();
  await expect(page.getByRole('heading', { name: 'Sign in' })).toBeVisible();
  const { promise: isTappedTwice, resolve } = Promise.withResolvers<null>();
  const key = /get-token-from-password-key/;
  const use = Promise.withResolvers<null>();
  await page.route(key, async (route) => {
    // The request reaches the server, which uses up the key, but the page doesn't get the answer
    // yet. The second tap falls into this gap: a second request with the same key would be
    // refused, so the app must keep waiting for the first.
    const answer = await route.fetch();
    use.resolve(null);
    await isTappedTwice;
    await route.fulfill({ response: answer });
  });
  const url = linkFor('ruth', practice, baseURL);
  await phone.report('App.appUrlOpen', { url });
  await use.promise;
  await phone.report('App.appUrlOpen', { url });
  await page.waitForTimeout(1000); // the link would have left the page by now
  resolve(null);
  await page.getByRole('button', { name: 'Don’t allow' }).click();
  await expect(page.getByRole('heading', { name: 'Welcome, Ruth' })).toBeVisible();
});

for (const fails of [false, true])
  test(`a link to a page waits for the link that signs in, which ${fails ? 'gets another try' : 'isn’t wasted'}`, async ({
    page,
    phone,
    practice,
    baseURL,
  }) => {
    const { promise: isFollowed, resolve } = Promise.withResolvers<null>();
    const key = /get-token-from-password-key/;
    await page.route(key, (route) => isFollowed.then(() => route.continue()));
    // Playwright asks the route added last first, so this one takes the first request and fails
    // it. After that it is used up, and the new try reaches the route above, which lets it through
    // at once because the promise is already resolved. The order of the two lines matters.
    if (fails) await page.route(key, (route) => isFollowed.then(() => route.abort()), { times: 1 });
    await page.goto('/login/login');
    await expect(page.getByRole('heading', { name: 'Sign in' })).toBeVisible();
    const use = page.waitForRequest(key);
    await phone.report('App.appUrlOpen', { url: linkFor('ruth', practice, baseURL) });
    await use;
    await phone.report('App.appUrlOpen', { url: `${baseURL ?? ''}/zuna/message` });
    // The page link must not act while the sign-in is still open. A short wait gives it the time
    // to do so wrongly, before the held request is released.
    await page.waitForTimeout(1000); // the link would have left the page by now
    resolve(null);
    if (fails) await page.getByRole('button', { name: 'Try again' }).click();
    await page.getByRole('button', { name: 'Don’t allow' }).click();
    await expect(page).toHaveURL('/app/pages/messages');
  });

test('once a link that signs in has failed, another link leads on, and the same one tries again', async ({
  page,
  phone,
  practice,
  baseURL,
}) => {
  const follow = (url: string) => phone.report('App.appUrlOpen', { url });
  const signInLink = linkFor('ruth', practice, baseURL);
  const key = /get-token-from-password-key/;
  const hasFailed = page.getByText('We couldn’t sign you in yet');
  await page.route(key, (route) => route.abort());
  await page.goto('/login/login');
  await expect(page.getByRole('heading', { name: 'Sign in' })).toBeVisible();
  await follow(signInLink);
  await expect(hasFailed).toBeVisible();
  // A failed sign-in no longer holds up other links: this one leads to the sign-in page and keeps
  // the messages as its goal.
  await follow(`${baseURL ?? ''}/zuna/message`);
  await expect(page).toHaveURL('/login?returnUrl=%2Fapp%2Fpages%2Fmessages');

  // The same link as the one that failed. It has to be tried anew and not be ignored as a repeated
  // tap: first it fails again, and after the route is removed it signs in.
  await follow(signInLink);
  await expect(hasFailed).toBeVisible();
  await page.unroute(key);
  await follow(signInLink);
  await page.getByRole('button', { name: 'Don’t allow' }).click();
  await expect(page).toHaveURL(/\/app\/pages\//);
});

test('a link to sign in leaves the session alone while somebody keeps editing', async ({ page, phone, baseURL }) => {
  const url = `${baseURL ?? ''}/zuna/login/authorize?key=new`;
  await signIn(page, 'ruth');
  await expect(page.getByRole('heading', { name: 'Welcome, Ruth' })).toBeVisible();
  await goTo(page, '/app/pages/my-account');
  await page.getByRole('button', { name: 'Personal details' }).click();
  await page.getByLabel('Preferred name').fill('Ru');
  await phone.report('App.appUrlOpen', { url });
  const keep = page.getByRole('button', { name: 'Keep editing' });
  await keep.click();
  await expect(keep).toHaveCount(0);
  await expect(page.getByLabel('Preferred name')).toHaveValue('Ru');
  await page.getByRole('button', { name: 'Save', exact: true }).click();
  // The closed section with the focus on its button shows that the saving is over. From here
  // nothing typed can be lost, so the same link now leads to the sign-in without a question.
  await expect(page.getByRole('button', { name: 'Personal details', expanded: false })).toBeFocused();
  await phone.report('App.appUrlOpen', { url });
  await expect(page).toHaveURL(/\/login\//);
});

test('a link asks before it costs what was typed below a photo', async ({ page, phone, baseURL }) => {
  await signIn(page, 'maya');
  await expect(page.getByRole('heading', { name: 'Welcome, Maya' })).toBeVisible();
  await goTo(page, '/app/pages/my-account');
  await page.getByRole('button', { name: 'Personal details' }).click();
  const name = page.getByLabel('Preferred name');
  await name.fill('May');
  await page.getByRole('button', { name: 'Insurance', exact: true }).click();
  await page.getByRole('button', { name: 'Main insurance, front of card' }).click();
  await page.getByRole('button', { name: 'Take photo' }).click();
  await expect(page).toHaveURL('/app/insurance-photo');
  // The typed name is on the account page, which lies below the photo page now. The app has to ask
  // for that page too, and not just for the one in view.
  await phone.report('App.appUrlOpen', { url: `${baseURL ?? ''}/zuna/billing` });
  const keep = page.getByRole('button', { name: 'Keep editing' });
  await keep.click();
  await expect(keep).toHaveCount(0);
  await phone.pressBack();
  await expect(page).toHaveURL('/app/pages/my-account');
  await page.getByRole('button', { name: 'Personal details' }).click();
  await expect(name).toHaveValue('May');
});

test('a link costs no answer of the first questions', async ({ page, phone, baseURL }) => {
  const follow = () => phone.report('App.appUrlOpen', { url: `${baseURL ?? ''}/zuna/login/authorize?key=new` });
  // The question is gone when this returns, so the next link starts from a clean state. It is used
  // on the questions and again on the photo page above them; the insurance company must survive
  // both.
  const followAndStay = async () => {
    await follow();
    const keep = page.getByRole('button', { name: 'Keep editing' });
    await keep.click();
    await expect(keep).toHaveCount(0);
  };
  const company = page.getByRole('button', { name: 'Insurance company' });
  await beginQuestions(page);
  await company.click();
  await page.getByText('Harbor Mutual').click();
  await expect(company).toContainText('Harbor Mutual');
  await followAndStay();
  await page.getByRole('button', { name: 'Main insurance, front of card' }).click();
  await page.getByRole('button', { name: 'Take photo' }).click();
  await expect(page).toHaveURL('/onboarding/insurance-photo');
  await followAndStay();
  await phone.pressBack();
  await expect(company).toContainText('Harbor Mutual');
  await follow();
  await page.getByRole('button', { name: 'Discard my changes' }).click();
  await expect(page).toHaveURL(/\/login\//);
});

test('a link asks before it costs an answer to which “Back” would lead', async ({ page, phone, baseURL }) => {
  const url = `${baseURL ?? ''}/zuna/login/authorize?key=new`;
  const back = page.getByRole('button', { name: 'Back', exact: true });
  await signIn(page, 'tom');
  await page.getByRole('button', { name: 'Start' }).click();
  await page.getByRole('button', { name: 'Next', exact: true }).click();
  await page.getByRole('button', { name: 'Sex' }).click();
  await page.locator('kpt-option-list').getByText('Male', { exact: true }).click();
  // Leads back to the first question, where nothing has been entered. The answer on the second is
  // still kept, so the link has to ask although the page in view has nothing to lose.
  await back.click();
  await expect(back).toBeHidden();
  await phone.report('App.appUrlOpen', { url });
  await page.getByRole('button', { name: 'Keep editing' }).click();
  await expect(page).toHaveURL('/onboarding/personal-details/is-this-you');
});

test('the back key closes what lies over a message, then asks before the message goes', async ({ page, phone }) => {
  await signIn(page, 'maya');
  await expect(page.getByRole('heading', { name: 'Welcome, Maya' })).toBeVisible();
  await goTo(page, '/app/pages/messages');
  await page.getByRole('button', { name: 'Write a message' }).click();
  const recipients = page.locator('kpt-option-list');
  await expect(recipients).toBeVisible();
  await phone.pressBack();
  await expect(recipients).toHaveCount(0);
  const text = page.getByRole('textbox', { name: 'Message' });
  await text.fill('Hello');
  await phone.pressBack();
  const question = page.getByRole('alertdialog');
  await question.getByRole('button', { name: 'Cancel' }).click();
  await expect(question).toHaveCount(0);
  // An emptied text doesn't count as nothing: the back key still asks before the message goes.
  await text.fill('');
  await phone.pressBack();
  await question.getByRole('button', { name: 'Delete' }).click();
  await expect(text).toHaveCount(0);
  await expect(page).toHaveURL('/app/pages/messages');
});

test('a message can’t open its attached file inside the app, where it would be a page of the app', async ({
  page,
  practice,
  address,
}) => {
  const file = '/_capacitor_file_/data/ZUNA/Form.html';
  const other = 'https://www.example.com/zuna/message';
  // Four ways to write an address of the app's own host, and one foreign address. On an http page
  // `http:/path` with a single slash stays on the same host, host names ignore case, and another
  // port is still the same host name. A check that merely compares the beginning of the address
  // would miss some of them.
  const links = [`${address}${file}`, `http:${file}`, `http://LOCALHOST:1${file}`, file, other];
  writeToEverybody();
  const [message] = practice.mailboxes['patient-1001']?.threads.at(-1)?.messages ?? [];
  if (!message) throw new Error('Maya has no message');
  // With `_top` a link would replace the whole app and not just the message's own frame.
  message.content = links.map((link, at) => `<p><a href="${link}" target="_top">Link ${String(at)}</a></p>`).join('');
  // Set on the context, as the foreign link opens in a new tab, which a route of this page
  // wouldn't cover.
  await page.context().route(other, (route) => route.fulfill());
  const opened: string[] = [];
  page.on('popup', (tab) => opened.push(tab.url()));

  await signIn(page, 'maya');
  await expect(page).toHaveURL(/dashboard$/);
  await goTo(page, '/app/pages/messages');
  await page.getByRole('button', { name: message.subject }).click();
  // All five are tapped, and the list below must hold the foreign address alone: the other four
  // open neither a tab nor a page in the app.
  for (const at of links.keys()) await page.getByRole('link', { name: `Link ${String(at)}` }).click();
  await expect.poll(() => opened).toEqual([other]);
  await expect(page).toHaveURL('/app/pages/messages');
});

test('a link that signs in waits for a tap while a foreign server is used, and is over once it has been followed', async ({
  page,
  phone,
  practice,
  baseURL,
}) => {
  await page.goto('/settings');
  const portal = page.getByLabel('Patient/URL');
  // The same machine under another host name, which is enough for the app to treat the server as
  // foreign.
  await portal.fill((await portal.inputValue()).replace('localhost', '127.0.0.1'));
  await page.getByRole('button', { name: 'Done' }).click();
  await expect(page.getByRole('button', { name: 'Sign in' })).toBeVisible();
  const keys = practice.linkKeys;
  const link = linkFor('ruth', practice, baseURL);
  await phone.start(link);
  const useOwnServer = page.getByRole('button', { name: 'Use my practice’s server' });
  await expect(useOwnServer).toBeVisible();
  await expect(page.getByRole('button', { name: 'Sign in', exact: true })).toBeVisible();
  // The key is still unused: starting the app by the link has shown the choice of server, but
  // hasn't sent the key anywhere.
  expect(keys.size).toBe(1);
  // another link leads on, as the first one isn't being used
  await phone.report('App.appUrlOpen', { url: `${baseURL ?? ''}/zuna/billing` });
  await expect(page).toHaveURL(/returnUrl|\/login$/);
  await phone.report('App.appUrlOpen', { url: link });
  await expect(page).toHaveURL(/authorize/); // the page before has the same button
  // The page sliding out may have the same button, so the first match is taken. This tap is what
  // allows the key to be used.
  await useOwnServer.first().click();
  await page.getByRole('button', { name: 'Don’t allow' }).click();
  await expect(page.getByRole('heading', { name: 'Welcome, Ruth' })).toBeVisible();
  // The link has been followed, so a new start must not try it again. It ends on the plain sign-in
  // page, as Ruth didn't allow a sign-in by the phone.
  await phone.startAgain();
  await expect(page.getByRole('heading', { name: 'Sign in' })).toBeVisible();
});
