/**
 * Stands in for the card processor's checkout script. Shows the card form in a frame; the form's address stands in the
 * query of this script's own address.
 *
 * @typedef {'onReady' | 'onError' | 'onCancelled' | 'onDeclined' | 'onApproval'} Callback
 */
const form = new URL(/** @type {HTMLScriptElement} */ (document.currentScript).src).searchParams.get('form') ?? '';

const coverAll = 'position: fixed; inset: 0; z-index: 99999; width: 100%; height: 100%; border: 0';

Object.assign(globalThis, {
  PayWithConverge: {
    /**
     * @param {Record<string, string>} fields
     * @param {Record<Callback, (answer?: unknown) => void>} callbacks
     */
    open(fields, callbacks) {
      const frame = document.createElement('iframe');
      frame.title = 'Card processor';
      frame.style.cssText = coverAll;
      frame.src = `${form}?${new URLSearchParams(fields).toString()}`;

      /** @param {MessageEvent<{ callback: Callback, answer?: unknown }>} message */
      const receive = ({ source, data }) => {
        if (source !== frame.contentWindow) return;
        if (data.callback !== 'onReady') {
          removeEventListener('message', receive);
          frame.remove();
        }
        callbacks[data.callback](data.answer);
      };
      addEventListener('message', receive);
      document.body.append(frame);
    },
  },
});
