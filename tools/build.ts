import { buildSettings } from './buildSettings';
import { pack, runsElsewhere } from './pack';
import { giveUp, step } from './steps';

try {
  const settings = await buildSettings();
  await step('Game page', 'vite', 'build', '--logLevel', 'warn');
  const program = await pack(settings);
  console.log(
    runsElsewhere()
      ? `\nReady to hand out: ${program}`
      : `\nOnly for this computer: ${program}\nIts Node.js needs libraries installed here. To hand out, build with the one from https://nodejs.org.`,
  );
} catch (error) {
  giveUp(error as Error);
}
