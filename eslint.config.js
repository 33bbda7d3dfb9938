import angular from 'angular-eslint';
import { defineConfig, globalIgnores } from 'eslint/config';
import { createNodeResolver, importX } from 'eslint-plugin-import-x';
import { readdirSync } from 'node:fs';
import tseslint from 'typescript-eslint';

/** Each room may use itself and those above it. */
const rooms = [['app/base'], ['app/api'], ['app/core'], ['app/shared'], ['app/features', 'data-controls']];
const zones = rooms.flatMap((room, floor) =>
  room.map((folder) => ({
    target: `./src/${folder}`,
    from: './src',
    except: [folder, ...rooms.slice(0, floor).flat()],
    message: 'A room may use only those above it (ARCHITECTURE.md).',
  })),
);

/** `core` has two floors: these folders know nothing of the session. */
const lowerCore = ['config', 'language', 'logging', 'routes', 'storage', 'token', 'window'];
const floors = {
  target: lowerCore.map((folder) => `./src/app/core/${folder}`),
  from: './src/app/core',
  except: lowerCore,
  message: 'The lower floor of `core` uses nothing of the upper one (ARCHITECTURE.md).',
};

/** Video visits and appointments need each other: each of these folders may use only those before it. */
const visitOrder = [
  'telehealth/flags',
  'appointments/list',
  'telehealth/realtime',
  'telehealth/visits',
  'telehealth/devices',
  'appointments',
].map((folder, place, order) => ({
  target: `./src/app/features/${folder}`,
  from: './src/app/features',
  except: order.slice(0, place + 1),
  message: 'Visits and appointments use each other in one order only (ARCHITECTURE.md).',
}));

/** A visit is built from the bottom up: each folder may use only those before it. Files above them use all. */
const meeting = './src/app/features/telehealth/meeting';
const meetingOrder = [
  'effects',
  'event-log',
  'participants',
  'whiteboard/shapes',
  'devices',
  'attendees',
  'connection',
  'controls',
  'whiteboard',
  'tiles',
  'consent',
  'visitor',
  'messages',
  'end',
  'microphone',
  'chat',
  'way-in',
  'more-menu',
  'page',
].map((folder, place, order) => ({
  target: `${meeting}/${folder}/**/!(*.spec).ts`,
  from: meeting,
  except: order.slice(0, place + 1),
  message: 'A visit’s folders use each other in one order only: `meetingOrder` in eslint.config.js.',
}));

/** A visit may use nothing of the lobby, where guests wait without the meeting library. */
const lobby = {
  target: meeting,
  from: './src/app/features/telehealth/guest',
  message: 'A visit uses nothing of the guest’s lobby (ARCHITECTURE.md).',
};

/** A feature may show nothing of another one but its `parts/`. A file like `open-payment-page` only leads there. */
const features = readdirSync(new URL('src/app/features', import.meta.url)).map((feature) => ({
  target: `./src/app/features/${feature}`,
  from: './src/app/features/**/*-{page,component}.ts',
  except: [`**/features/${feature}/**`, '**/parts/**', '**/open-*'],
  message: 'From other features only services and `parts/` (ARCHITECTURE.md).',
}));

const uncalled = {
  target: './**/!(uncalled)/*',
  from: './src/app/uncalled',
  message: 'The app doesn’t call this file: first move it to the room that needs it (ARCHITECTURE.md).',
};

const wholeIonic = {
  name: '@ionic/angular',
  allowTypeImports: true,
  message: "Import each part from its own path: '@ionic/angular/ion-button'.",
};
const meetingLibrary = {
  name: 'amazon-chime-sdk-js',
  allowTypeImports: true,
  message: 'It weighs 250 kB: only features/telehealth/meeting loads it, when a patient goes into a visit.',
};
const iconNames = {
  name: 'ionicons',
  message: "A name that nobody registered draws nothing: give `[icon]` the picture itself, from 'ionicons/icons'.",
};

/** Mistakes in templates that nobody notices while writing them. */
const templateTraps = [
  { selector: "Element[name='ion-icon'] > [name='name']", message: iconNames.message },
  {
    selector: "Element[name='ion-select-option'] > BoundText",
    message: 'Ionic reads this text as markup, also what people have typed: put it in an element.',
  },
  {
    selector: 'ForLoopBlock > :matches(BoundText, Text[value=/\\S/]).children:first-child',
    message:
      'Begin each row with an element: Angular can’t insert a row before a text that the browser has translated.',
  },
];

export default defineConfig(
  globalIgnores(['public', 'android', 'ios', 'dist', '.angular', 'test-results']),
  {
    files: ['**/*.ts', '**/*.js', '**/*.mjs'],
    extends: [tseslint.configs.strictTypeChecked, tseslint.configs.stylisticTypeChecked],
    plugins: { 'import-x': importX },
    languageOptions: { parserOptions: { projectService: true, tsconfigRootDir: import.meta.dirname } },
    settings: {
      'import-x/resolver-next': [createNodeResolver({ extensions: ['.ts', '.js'] })],
      'import-x/parsers': { '@typescript-eslint/parser': ['.ts'] },
      'import-x/extensions': ['.ts'],
    },
    rules: {
      'import-x/no-cycle': 'error',
      'import-x/order': [
        'error',
        {
          groups: [['builtin', 'external'], 'parent', 'sibling'],
          alphabetize: { order: 'asc', caseInsensitive: true },
        },
      ],
      'import-x/no-restricted-paths': [
        'error',
        {
          zones: [...zones, floors, ...visitOrder, ...meetingOrder, lobby, ...features, uncalled],
          basePath: import.meta.dirname,
        },
      ],
      '@typescript-eslint/no-extraneous-class': ['error', { allowWithDecorator: true, allowStaticOnly: true }],
      '@typescript-eslint/no-unused-vars': ['error', { ignoreRestSiblings: true }],
      // Empty text counts as missing.
      '@typescript-eslint/prefer-nullish-coalescing': ['error', { ignorePrimitives: { string: true } }],
      '@typescript-eslint/unbound-method': ['error', { ignoreStatic: true }],
    },
  },
  {
    files: ['src/**/*.ts'],
    extends: [angular.configs.tsRecommended],
    processor: angular.createProcessor(),
    rules: {
      '@typescript-eslint/no-restricted-imports': ['error', { paths: [wholeIonic, meetingLibrary, iconNames] }],
      '@angular-eslint/component-selector': ['error', { type: 'element', prefix: 'kpt', style: 'kebab-case' }],
    },
  },
  {
    files: ['src/app/features/telehealth/meeting/**/*.ts'],
    rules: { '@typescript-eslint/no-restricted-imports': ['error', { paths: [wholeIonic, iconNames] }] },
  },
  {
    files: ['src/**/*.html'],
    extends: [angular.configs.templateRecommended, angular.configs.templateAccessibility],
    rules: { 'no-restricted-syntax': ['error', ...templateTraps] },
  },
);
