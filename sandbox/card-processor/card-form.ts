import { escape } from '../own-page/html.ts';

/** A page where a card is typed in. `script` defines `tell(button, card)`, which runs when a button is pressed. */
export const cardForm = (name: string, buttons: Readonly<Record<string, string>>, script: string) => `<!doctype html>
<html lang="en">
  <meta charset="utf-8" />
  <meta name="viewport" content="width=device-width" />
  <title>Card details</title>
  <style>
    body { max-width: 24rem; margin: 2rem auto; padding: 0 1rem; font: 17px/1.5 system-ui; background: #fff }
    input, button { box-sizing: border-box; width: 100%; min-height: 44px; margin-bottom: 1rem; font: inherit }
  </style>
  <h1>Card details</h1>
  <p>${escape(name)}</p>
  <label>Card number <input id="number" inputmode="numeric" value="4000000000005678" /></label>
  <label>Expires (MMYY) <input id="expiry" inputmode="numeric" value="1130" /></label>
  ${Object.entries(buttons)
    .map(([value, text]) => `<button value="${value}">${text}</button>`)
    .join('\n  ')}
  <script>
    const valueOf = (id) => document.getElementById(id).value;
    ${script}
    for (const button of document.querySelectorAll('button'))
      button.onclick = () => tell(button.value, { number: valueOf('number'), expiry: valueOf('expiry') });
  </script>
</html>`;
