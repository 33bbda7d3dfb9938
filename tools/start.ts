import { spawn } from 'node:child_process';

// Through this very Node: the machine's own may be too old, and on Windows a command is no program.
const children = [['sandbox/main.ts'], ['node_modules/@angular/cli/bin/ng.js', 'serve', '--port', '4200']].map((args) =>
  spawn(process.execPath, args, { stdio: 'inherit' }),
);
const stop = () => {
  for (const child of children) child.kill();
};
for (const child of children) child.on('exit', stop);
process.on('SIGINT', stop);
process.on('SIGTERM', stop);
