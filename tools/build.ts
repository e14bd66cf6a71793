import { pack, runsElsewhere } from './pack';
import { patchKey } from './sign';
import { giveUp, step } from './steps';

try {
  const publicKey = patchKey();
  await step('Game page', 'vite', 'build', '--logLevel', 'warn');
  const program = await pack({ publicKey });
  const use = runsElsewhere()
    ? 'Ready to hand out'
    : 'Only for this computer, because its Node.js needs libraries installed here; to hand out, build with the one from https://nodejs.org';
  console.log(`\n${use}: ${program}`);
} catch (error) {
  giveUp(error as Error);
}
