import { step } from './steps';

await step('Game page', 'vite', 'build', '--logLevel', 'warn');
