import { readdirSync, readFileSync } from 'node:fs';
import type { IncomingMessage, ServerResponse } from 'node:http';
import { join, resolve } from 'node:path';
import news from './news.json';

export interface UpdatesOptions {
  /** Holds `<version>.zip` and `<version>.zip.sig`; may be missing or empty. */
  patchFolder?: string;
}

/** Answers what the launcher asks for: news, links and signed patches. False: the request is for someone else. */
export function createUpdates({
  patchFolder = resolve(import.meta.dirname, '../.cache/patches'),
}: UpdatesOptions = {}): (request: IncomingMessage, response: ServerResponse) => boolean {
  function listed(): string[] {
    try {
      const files = new Set(readdirSync(patchFolder));
      return [...files].filter((file) => file.endsWith('.zip') && files.has(`${file}.sig`));
    } catch {
      return [];
    }
  }

  return (request, response) => {
    const path = (request.url ?? '').split('?')[0];
    if (path === '/news.json') {
      send(response, 'application/json', JSON.stringify(news));
    } else if (path === '/patches/index.json') {
      const versions = listed().map((file) => file.slice(0, -'.zip'.length));
      send(response, 'application/json', JSON.stringify({ versions }));
    } else if (path.startsWith('/patches/')) {
      const name = path.slice('/patches/'.length);
      const known = listed().includes(name.replace(/\.sig$/, ''));
      if (known) send(response, 'application/octet-stream', readFileSync(join(patchFolder, name)));
      else response.writeHead(404).end();
    } else {
      return false;
    }
    return true;
  };
}

function send(response: ServerResponse, type: string, body: string | Buffer): void {
  response.writeHead(200, { 'content-type': type, 'content-length': Buffer.byteLength(body) }).end(body);
}
