import { globSync, readFileSync } from 'node:fs';
import ts from 'typescript';

/** Something that others may call: an export, or a member that isn't private. */
interface Offer {
  readonly name: string;
  /** The class of a member. */
  readonly owner: string | undefined;
  readonly node: ts.Node;
  /** Whether its comment or that of its class says "@uncalled". */
  readonly isTagged: boolean;
}

interface Use {
  readonly name: string;
  readonly file: string;
  /** The word before the dot, or "" if it isn't known. Undefined for a name that can't be a member's. */
  readonly receiver: string | undefined;
}

/** The app, except for the clients, whose names come from services. */
const checked = /^src\/app\/(?!api\/)/;
/** Specs and their helpers are no callers, nor is the code that is kept without one. */
const noCallers = ['**/*.{spec,testing}.ts', 'src/app/uncalled/*'];

const texts = new Map(
  globSync('src/**/*.{ts,html}', { exclude: noCallers }).map((f) => [f.replaceAll('\\', '/'), readFileSync(f, 'utf8')]),
);
const offers: Offer[] = [];
const uses: Use[] = [];

/** The names that others may call. A member with a decorator, such as `@HostListener`, is called by Angular. */
function namesIn(node: ts.Node): (ts.Node | undefined)[] {
  if (ts.isClassElement(node)) {
    const isOwn = ts.getCombinedModifierFlags(node) & (ts.ModifierFlags.Private | ts.ModifierFlags.Override);
    const isDecorated = ts.canHaveDecorators(node) && ts.getDecorators(node);
    return isOwn || isDecorated ? [] : [node.name];
  }
  const modifiers = ts.canHaveModifiers(node) ? ts.getModifiers(node) : [];
  if (!modifiers?.some(({ kind }) => kind === ts.SyntaxKind.ExportKeyword)) return [];
  if (ts.isVariableStatement(node)) return node.declarationList.declarations.map(({ name }) => name);
  return [(node as ts.DeclarationStatement).name];
}

/** Notes what is offered and used. What has no caller calls nothing: in it only offers count. */
function read(node: ts.Node, file: string, around: readonly string[] = [], isInTagged = false): void {
  if (ts.isImportDeclaration(node)) return;
  const { parent } = node;
  const isTagged = isInTagged || ts.getJSDocTags(node).some(({ tagName }) => tagName.text === 'uncalled');
  const owner = ts.isClassElement(node) ? (parent as ts.ClassLikeDeclaration).name?.text : undefined;
  const names = namesIn(node).flatMap((name) => (name ? [name.getText()] : []));
  if (checked.test(file)) offers.push(...names.map((name) => ({ name, owner, node, isTagged })));
  if (isTagged && !ts.isClassDeclaration(node)) return;

  const use = (name: string, receiver?: string) => {
    if (!isTagged && !around.includes(name)) uses.push({ name, file, receiver });
  };
  if (ts.isIdentifier(node)) {
    const isName = 'name' in parent && parent.name === node;
    if (ts.isBindingElement(parent)) use(node.text, '');
    else if (!isName || ts.isShorthandPropertyAssignment(parent)) use(node.text);
    else if (ts.isPropertyAccessExpression(parent)) use(node.text, /[\w$]*$/.exec(parent.expression.getText())?.[0]);
  } else if (ts.isStringLiteral(node) || ts.isTemplateLiteralToken(node)) {
    const isTemplate = ts.isPropertyAssignment(parent) && parent.name.getText() === 'template';
    readWords(node.text, use, isTemplate ? 'this' : '');
  }
  ts.forEachChild(node, (child) => {
    read(child, file, [...around, ...names], isTagged);
  });
}

function readWords(text: string, use: (name: string, receiver: string) => void, otherwise: string): void {
  const words = text.matchAll(/(?<=(?:([\w$]+)\??\.)?)([\w$]+)/g);
  for (const [, receiver = otherwise, name = ''] of words) use(name, receiver);
}

for (const [file, text] of texts) {
  if (file.endsWith('.ts')) read(ts.createSourceFile(file, text, ts.ScriptTarget.Latest, true), file);
  else readWords(text, (name, receiver) => uses.push({ name, file: file.replace(/html$/, 'ts'), receiver }), 'this');
}

const libraries = new Map<string, Set<string>>();

/** Whether a library that the file imports may call a member of this name, such as `ngOnInit`. */
function isForLibrary(name: string, file: string): boolean {
  return [...(texts.get(file) ?? '').matchAll(/ from '((?:@[\w-]+\/)?[\w-]+)/g)].some(([, library = '']) => {
    if (!libraries.has(library)) {
      const types = globSync(`node_modules/${library}/**/*.d.ts`).map((part) => readFileSync(part, 'utf8'));
      libraries.set(library, new Set(types.join(' ').match(/[\w$]+/g)));
    }
    return libraries.get(library)?.has(name);
  });
}

/** Other classes may have a member of the same name: a line that names receiver and class tells them apart. */
function isSurely(owner: string, home: string, { file, receiver }: Use): boolean {
  if (!receiver) return false;
  if (receiver === 'this') return file === home;
  return (texts.get(file) ?? '').split('\n').some((line) => line.includes(receiver) && line.includes(owner));
}

const usesOf = Map.groupBy(uses, ({ name }) => name);

function faultOf({ name, owner, node, isTagged }: Offer): string | undefined {
  const home = node.getSourceFile().fileName;
  const callers = (usesOf.get(name) ?? []).filter(({ receiver }) => !owner || receiver !== undefined);
  if (isTagged) {
    const isCalled = callers.some((use) => !owner || isSurely(owner, home, use));
    return isCalled ? 'has a caller: take "@uncalled" out of its comment, or out of that of its class' : undefined;
  }
  if (callers.length > 0 || (owner && isForLibrary(name, home))) return undefined;
  return 'has no caller: delete it or, if others gave its name, write "@uncalled" into its comment (ARCHITECTURE.md)';
}

for (const offer of offers) {
  const fault = faultOf(offer);
  if (!fault) continue;
  const source = offer.node.getSourceFile();
  const { line } = source.getLineAndCharacterOfPosition(offer.node.getStart());
  console.log(`${source.fileName}:${String(line + 1)} \`${offer.name}\` ${fault}.`);
  process.exitCode = 1;
}
