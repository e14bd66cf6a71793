/*
 * Starts the server with the command line's options and prints its address, or prints why it could
 * not start.
 */
import { parseArgs } from 'node:util';
import { createDevServer } from './server';

/**
 * parseArgs yields only strings here, hence the Number calls below.
 */
const { values } = parseArgs({
  options: {
    port: { type: 'string', default: '8080' },
    delay: { type: 'string', default: '0' },
    pause: { type: 'string', default: '0' },
    admin: { type: 'string', multiple: true },
  },
});

try {
  const { url } = await createDevServer({
    port: Number(values.port),
    delay: Number(values.delay),
    pause: Number(values.pause),
    admins: values.admin,
  });
  console.log(`Game server: ${url}`);
} catch (error) {
  console.error(`The game server cannot start: ${(error as Error).message}`);
  // Sets the exit status without cutting off pending output.
  process.exitCode = 1;
}
