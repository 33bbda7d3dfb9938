import purifier from 'dompurify';

/** HTML from outside, without scripts, forms and styles that reach beyond it. */
export function cleanHtml(html: string | null | undefined): string {
  return purifier.sanitize(html ?? '', {
    USE_PROFILES: { html: true },
    FORBID_TAGS: ['style', 'form', 'input', 'button', 'select', 'textarea'],
  });
}
