import type { Overlays } from '../feedback/overlays';

/** Asks whether a web page over the app may close, because the app can't see what was typed there. */
export async function askToClosePage(overlays: Overlays, signal: AbortSignal): Promise<boolean> {
  const question = {
    header: 'app.CLOSE_WEB_PAGE',
    message: 'app.CLOSE_WEB_PAGE_HINT',
    buttons: [
      { text: 'app.CANCEL', role: 'cancel' },
      { text: 'app.CLOSE', role: 'confirm' },
    ],
  };
  return (await overlays.askAlert(question, signal)) === 'confirm';
}
