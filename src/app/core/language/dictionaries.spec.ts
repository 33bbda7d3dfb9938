import {
  ASTWithSource,
  Interpolation,
  parseTemplate,
  type TmplAstBoundAttribute,
  type TmplAstBoundText,
  type TmplAstElement,
  TmplAstRecursiveVisitor,
  type TmplAstText,
  tmplAstVisitAll,
} from '@angular/compiler';
import ts from 'typescript';
import english from '../../../../public/assets/i18n/en.json';
import vietnamese from '../../../../public/assets/i18n/vi.json';
import * as enumerations from '../../api/portal/demographics-enums';
import { makeRoomForNumber } from './numbered-texts';

declare global {
  interface ImportMeta {
    glob(patterns: string[], options: { eager: true; query: '?raw'; import: 'default' }): Record<string, string>;
  }
}

/** The app's files, except those without texts for patients. */
const code = import.meta.glob(
  [
    '../../**/*.{ts,html}',
    '!**/*.{spec,testing}.ts',
    '!../../api/**',
    '!../../base/api/**',
    '!../../features/settings/**',
    '!../../features/sign-in/welcome/test-menu-component.ts',
    '!../../features/telehealth/devices/**',
    '!../../features/telehealth/meeting/connection/video-stats-overlay.ts',
    '!../../features/telehealth/meeting/page/meeting-debugger-component.ts',
    '!../../features/telehealth/meeting/whiteboard/whiteboard-context.ts',
    '!../../features/telehealth/visits/telehealth-constants.ts',
  ],
  { eager: true, query: '?raw', import: 'default' },
);
/** Texts in the code that are compared, logged or caught, but never shown. */
const unseen = [
  /^(Bearer|Error|Failed) /,
  /^enum\.UpdatedLocationEnum\./,
  /^(Camera (captures|starts)|(Load|Pick|Upload) photo|Photo compress)$/,
  'A user gesture is required',
  'Biometrics failed: {{number}}',
  'Exclude',
  'Importing a module script failed',
  'Emergency Contacts',
  'Living Room', // the name of a picture's file; its label is in the dictionary
  'Method not implemented.', // thrown by methods that no button calls
  'New Card',
  'No access token',
  'Not Selected', // stands for "no pronoun"; shown as stored, because patients may type the same text
  'Phone Number',
  'Prefered Method',
  'Something that a person did has failed',
  'Test Menu (untranslated)',
  'The payment got no answer',
  'Verifying biometrics is not needed for Dev Biometrics Service.',
];

const isKey = (text: string) => /^[a-z][\w-]*(\.[\w-]+)*\.[A-Z][A-Z\d_]+$/.test(text);
const isSentence = (text: string) => /^[A-Z][a-z’']*( .*[a-z]|.*[.:]$)/s.test(text);
const isWord = (text: string) => /^[A-Z][a-z]+$/.test(text);

class TemplateTexts extends TmplAstRecursiveVisitor {
  readonly found: string[] = [];

  override visitText({ value }: TmplAstText): void {
    this.addUntranslated(value);
  }
  override visitElement(element: TmplAstElement): void {
    const isOurs = element.name.startsWith('kpt-'); // our own components translate their texts
    for (const { value } of element.attributes) {
      if (isOurs) this.add(value);
      else this.addUntranslated(value);
    }
    super.visitElement(element);
  }
  override visitBoundText({ value }: TmplAstBoundText): void {
    this.readExpression(value);
  }
  override visitBoundAttribute({ value }: TmplAstBoundAttribute): void {
    this.readExpression(value);
  }

  private readExpression(value: unknown): void {
    if (!(value instanceof ASTWithSource)) return;
    if (value.ast instanceof Interpolation) for (const text of value.ast.strings) this.addUntranslated(text);
    for (const [, text = ''] of (value.source ?? '').matchAll(/'([^']*)'/g)) this.add(text);
  }

  private add(text: string): void {
    if (isKey(text) || isSentence(text) || isWord(text)) this.found.push(text);
  }

  /** Notes a text that is shown without being translated. */
  private addUntranslated(text: string): void {
    if (isSentence(text.trim()) || isWord(text.trim())) this.found.push(`${text.trim()} (untranslated)`);
  }
}

function textsOfTemplate(template: string): string[] {
  const texts = new TemplateTexts();
  tmplAstVisitAll(texts, parseTemplate(template, '').nodes);
  return texts.found;
}

function textsOfCode(name: string, source: string): string[] {
  const found: string[] = [];
  const read = (node: ts.Node): void => {
    if (ts.isImportDeclaration(node) || isForDevelopers(node)) return;
    if (ts.isStringLiteralLike(node)) {
      if (isInline(node)) found.push(...textsOfTemplate(node.text));
      else if (isKey(node.text) || isSentence(node.text) || (isWord(node.text) && isShown(node))) found.push(node.text);
    } else if (ts.isTemplateExpression(node)) {
      const text = node.head.text + node.templateSpans.map(({ literal }) => `{{number}}${literal.text}`).join('');
      if (isSentence(text)) found.push(text);
    }
    ts.forEachChild(node, read);
  };
  read(ts.createSourceFile(name, source, ts.ScriptTarget.Latest, true));
  return found;
}

const nameOf = ({ parent }: ts.Node) => (ts.isPropertyAssignment(parent) ? parent.name.getText() : '');
const isInline = (node: ts.Node) => nameOf(node) === 'template';

function isShown(node: ts.Node): boolean {
  const isArgument = ts.isCallExpression(node.parent) && /^super$|Validator\b/.test(node.parent.expression.getText());
  return isArgument || ['header', 'message', 'subHeader', 'text'].includes(nameOf(node));
}

/** Whether a text is only logged, or the message of an error for developers. */
function isForDevelopers(node: ts.Node): boolean {
  if (ts.isCallExpression(node)) return /\b(console|logger|errorMessage\$)\??\.\w+$/.test(node.expression.getText());
  return ts.isNewExpression(node) && /^new (Error\((['`]).*[^.]\2\)$|ConsoleLogger|DOMException)/s.test(node.getText());
}

function entriesOf(texts: object, area = ''): [key: string, text: string][] {
  return Object.entries(texts).flatMap(([key, text]: [string, object | string]) =>
    typeof text === 'object' ? entriesOf(text, `${area}${key}.`) : [[`${area}${key}`, text]],
  );
}

/** All keys of a dictionary, each with the placeholders in its text. */
function outline(texts: object): string[] {
  return entriesOf(texts).map(([key, text]) => [key, ...(text.match(/\{\{.*?\}\}/g) ?? []).sort()].join(' '));
}

it('says everything in both languages', () => {
  expect(outline(vietnamese).sort()).toEqual(outline(english).sort());
});

it('holds every text that the app shows', () => {
  const known = new Map(entriesOf(english));
  const lists = Object.entries(enumerations).flatMap(([name, values]) =>
    Object.values(values).map((value) => `enum.${name}.${value}`),
  );
  const texts = Object.entries(code).flatMap(([name, source]) =>
    name.endsWith('.html') ? textsOfTemplate(source) : textsOfCode(name, source),
  );
  const isUnseen = (text: string) =>
    unseen.some((entry) => (entry instanceof RegExp ? entry.test(text) : entry === text));
  const isKnown = (text: string) => known.has(text) || known.has(makeRoomForNumber(text));
  const missing = [...texts, ...lists].filter((text) => !isKnown(text) && !isUnseen(text));
  expect([...new Set(missing)]).toEqual([]);
});
