import { pack } from './pack';
import { step } from './steps';

await step('Game page', 'vite', 'build', '--logLevel', 'warn');
console.log(`\nReady to hand out: ${await pack()}`);
