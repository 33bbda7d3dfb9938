/** Hides an open modal, also from screen readers, without closing it. Returns a function that shows it again. */
export function hideModal(modal: HTMLIonModalElement): () => void {
  setOnScreen(modal, false);
  return () => {
    setOnScreen(modal, true);
  };
}

function setOnScreen(modal: HTMLIonModalElement, isOnScreen: boolean): void {
  modal.classList.toggle('overlay-hidden', !isOnScreen); // Ionic's back key and focus skip modals with this class
  document.body.classList.toggle('backdrop-no-scroll', isOnScreen);
  const pages = document.querySelector('ion-router-outlet');
  if (isOnScreen) pages?.setAttribute('aria-hidden', 'true');
  else pages?.removeAttribute('aria-hidden');
}
