/*
 * Finds or starts the game server, then serves the page and prints its address with that server as
 * parameter.
 */
import { createServer } from 'vite';
import { freePort, reachServer } from './localServer';
import { giveUp } from './steps';

const { wsUrl } = await reachServer().catch(giveUp);
const pages = await createServer({ server: { port: await freePort(5173) } });
await pages.listen();
console.log(`\nGame page: ${pages.resolvedUrls?.local[0]}?server=${encodeURIComponent(wsUrl)}`);
