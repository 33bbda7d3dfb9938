import purifier from 'dompurify';

/** HTML from outside, without what could run, ask for a password or change the page around it. */
export function cleanHtml(html: string | null | undefined): string {
  return purifier.sanitize(html ?? '', {
    USE_PROFILES: { html: true },
    FORBID_TAGS: ['style', 'form', 'input', 'button', 'select', 'textarea'],
  });
}
