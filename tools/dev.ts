import { createServer } from 'vite';
import { readConfig } from '../app/config';
import { reachServer } from './localServer';
import { ROOT } from './steps';

const { base, wsUrl } = readConfig(ROOT);
await reachServer(base);
const pages = await createServer();
await pages.listen();
console.log(`\nGame page: ${pages.resolvedUrls?.local[0]}?server=${encodeURIComponent(wsUrl)}`);
