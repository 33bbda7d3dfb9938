/*
 * Compares the versions in `package.json` with those for which the facts below were last checked,
 * one test for each library. An update makes its test fail on purpose, and the message holds the
 * fact to check and the command that shows the changes.
 */
import { dependencies } from '../package.json';

/** Libraries on whose inner parts the app rests, where no other test sees them change. */
const compared = [
  {
    library: '@ionic/angular',
    /** The version that was compared last. */
    version: '9.0.5',
    /** Where to look for changes. */
    files: 'dist/standalone/providers/ionic-angular.js',
    /** What must still be true. */
    fact: '`provideIonic` does what `provideIonicAngular` does. Under `npm start`, a calendar opens.',
  },
  {
    library: 'pdfjs-dist',
    version: '6.5.438',
    files: 'web/pdf_viewer.css',
    fact: '`pdf-page-component.css` places words as `.textLayer` does.',
  },
  {
    library: 'amazon-chime-sdk-js',
    version: '3.33.0',
    files: 'build/videodownlinkbandwidthpolicy build/audiovideocontroller build/task',
    fact: 'It calls `targetSizeToBitrateKbps`, and sends the microphone in `activeAudioInput`.',
  },
  {
    library: '@capawesome/capacitor-file-picker',
    version: '8.1.0',
    files: 'android/src ios',
    fact: 'If the patient chooses nothing, the error is "pickFiles canceled."',
  },
  {
    library: '@capacitor-community/file-opener',
    version: '8.0.1',
    files: 'android/src ios',
    fact: 'If the phone has no app for a file, the error’s code is "8".',
  },
  {
    library: '@capacitor-community/camera-preview',
    version: '8.0.1',
    files: 'android/src ios',
    fact: 'If the camera is on already, the error is "camera already started". iOS divides only `x` and `y` by the scale.',
  },
] as const;

it.each(compared)('$library is the version that was compared last', ({ library, version, files, fact }) => {
  // This is the text from `package.json`, so the version there must be exact: `^9.0.5` would not
  // equal `9.0.5`.
  const installed = dependencies[library];
  // The two `--diff` options name the old and the new version, and the paths after them limit the
  // output to the parts that matter.
  const seeChanges = `npm diff --diff=${library}@${version} --diff=${library}@${installed} ${files}`;
  expect(installed, `Is this still true? ${fact}\n${seeChanges}\nThen note the new version here.`).toBe(version);
});
