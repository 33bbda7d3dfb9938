/** Takes an open modal off the screen, for Ionic and screen readers too. It stays as it is, until the answer shows it again. */
export function hideModal(modal: HTMLIonModalElement): () => void {
  setOnScreen(modal, false);
  return () => {
    setOnScreen(modal, true);
  };
}

function setOnScreen(modal: HTMLIonModalElement, isOnScreen: boolean): void {
  modal.classList.toggle('overlay-hidden', !isOnScreen); // the back key and the focus pass it by
  document.body.classList.toggle('backdrop-no-scroll', isOnScreen);
  const pages = document.querySelector('ion-router-outlet');
  if (isOnScreen) pages?.setAttribute('aria-hidden', 'true');
  else pages?.removeAttribute('aria-hidden');
}
