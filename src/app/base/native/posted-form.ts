/** A page that is opened by posting a form, for values that must not appear in its address. */
export interface PostedForm {
  readonly url: string;
  readonly fields: Readonly<Record<string, string>>;
}

export function createForm(page: Document, { url, fields }: PostedForm): HTMLFormElement {
  const form = page.createElement('form');
  form.method = 'post';
  form.action = url;
  for (const [name, value] of Object.entries(fields)) {
    const field = form.appendChild(page.createElement('input'));
    field.type = 'hidden';
    field.name = name;
    field.setAttribute('value', value); // as an attribute, so that it is part of the markup
  }
  return form;
}
