import { pack } from './pack';
import { patchKey } from './sign';
import { giveUp, step } from './steps';

try {
  const publicKey = patchKey();
  await step('Game page', 'vite', 'build', '--logLevel', 'warn');
  console.log(`\nReady to hand out: ${await pack({ publicKey })}`);
} catch (error) {
  giveUp(error as Error);
}
