import { readFileSync } from 'node:fs';
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';

const files: Record<string, [file: string, type: string]> = {
  '/': ['shop.html', 'text/html; charset=utf-8'],
  '/supplier': ['supplier.html', 'text/html; charset=utf-8'],
  '/host.js': ['host.js', 'text/javascript; charset=utf-8'],
};
/** The app opens this page before another resident uses the shop: the browser then deletes what the shop has stored. */
const forget = '/empty';
const empty = '<!doctype html><script src="/host.js"></script>';

/**
 * Serves the web shop for merchants. It has a port of its own, so that browsers treat it as another site than the app.
 * Under 127.0.0.1 instead of localhost, it is a third site, which stands for the rest of the web.
 */
export async function serveMerchantWeb() {
  const server = createServer((request, response) => {
    const { pathname } = new URL(request.url ?? '', 'http://localhost');
    const [file, type] = files[pathname] ?? [];
    if (pathname === forget) response.setHeader('Clear-Site-Data', '"cache", "cookies", "storage"');
    response.setHeader('Content-Type', type ?? 'text/html; charset=utf-8');
    response.end(file ? readFileSync(new URL(file, import.meta.url)) : empty);
  });
  await new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve));
  const close = () => {
    server.closeAllConnections();
    return new Promise((resolve) => server.close(resolve));
  };
  return { url: `http://localhost:${(server.address() as AddressInfo).port}/`, close };
}
