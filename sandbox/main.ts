import { openPractice } from './practice.ts';
import { state } from './state.ts';

await openPractice(4300);
console.log('\nThe app: http://localhost:4200, as soon as it is built below');
console.log(
  'The sandbox practice: http://localhost:4300, with its mails and switches. Who can sign in, with which password:',
);
for (const { email, password, about } of state.users)
  console.log(`  ${email.padEnd(20)} ${password.padEnd(8)} ${about}`);
