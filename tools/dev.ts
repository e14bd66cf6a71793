import { createServer } from 'vite';
import { readConfig } from '../app/config';
import { reachServer } from './localServer';
import { giveUp, ROOT } from './steps';

const { wsUrl } = await reachServer(readConfig(ROOT).base).catch(giveUp);
const pages = await createServer();
await pages.listen();
console.log(`\nGame page: ${pages.resolvedUrls?.local[0]}?server=${encodeURIComponent(wsUrl)}`);
