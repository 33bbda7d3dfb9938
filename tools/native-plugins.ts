import { globSync, readFileSync } from 'node:fs';
import { join } from 'node:path';

export type System = 'android' | 'ios';

interface Package {
  readonly dependencies?: Readonly<Record<string, string>>;
  readonly capacitor?: Partial<Record<System, { readonly src: string }>>;
}

const root = join(import.meta.dirname, '..');
const readPackage = (folder: string) => JSON.parse(readFileSync(join(folder, 'package.json'), 'utf8')) as Package;

/** The folder with each installed plugin's native sources for this system, by package. */
export function nativePlugins(system: System): Map<string, string> {
  const folders = new Map<string, string>();
  for (const name of Object.keys(readPackage(root).dependencies ?? {})) {
    const folder = join(root, 'node_modules', name);
    const source = readPackage(folder).capacitor?.[system]?.src;
    if (source) folders.set(name, join(folder, source));
  }
  return folders;
}

/** How native sources say which plugin they are and what it can be asked for. */
const declarations = {
  android: {
    files: 'src/main/**/*.{java,kt}',
    name: /@CapacitorPlugin\([^)]*?name = "(\w+)"/g,
    method: /@PluginMethod\b[^{;]*?\b(?:void|fun) (\w+)\(/g,
  },
  ios: {
    files: '**/*.{swift,m}',
    name: /(?:let jsName = |CAP_PLUGIN\(\w+, )"(\w+)"/g,
    method: /(?:CAPPluginMethod\((?:name: "|#selector\()|CAP_PLUGIN_METHOD\()(\w+)/g,
  },
};
const ofEveryPlugin = ['addListener', 'removeListener', 'removeAllListeners', 'checkPermissions', 'requestPermissions'];

/** Every call that the installed plugins answer on a phone, by "Plugin.method". */
export function nativeCalls(system: System): Set<string> {
  const { files, name, method } = declarations[system];
  const calls = new Set<string>();
  for (const folder of nativePlugins(system).values()) {
    for (const file of globSync(files, { cwd: folder })) {
      const source = readFileSync(join(folder, file), 'utf8');
      const all = (pattern: RegExp) => [...source.matchAll(pattern)].map(([, found = '']) => found);
      for (const plugin of all(name))
        for (const call of [...ofEveryPlugin, ...all(method)]) calls.add(`${plugin}.${call}`);
    }
  }
  return calls;
}
