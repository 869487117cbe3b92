import { readFile } from 'node:fs/promises'
import { extname, resolve } from 'node:path'
import type { Runtime } from '@/runtime/runtime'
import { isResourceKind, pathInside } from './resources'

const CONTENT_TYPES: Record<string, string> = {
  '.html': 'text/html; charset=utf-8',
  '.js': 'text/javascript; charset=utf-8',
  '.mjs': 'text/javascript; charset=utf-8',
  '.css': 'text/css; charset=utf-8',
  '.json': 'application/json; charset=utf-8',
  '.svg': 'image/svg+xml',
  '.png': 'image/png',
  '.jpg': 'image/jpeg',
  '.jpeg': 'image/jpeg',
  '.gif': 'image/gif',
  '.webp': 'image/webp',
  '.ico': 'image/x-icon',
  '.woff': 'font/woff',
  '.woff2': 'font/woff2',
  '.ttf': 'font/ttf',
  '.otf': 'font/otf',
  '.wasm': 'application/wasm',
  '.pbf': 'application/x-protobuf',
}

/** What may come from the browser's cache. An update of the program must show at once. */
function caching(path: string): Record<string, string> {
  // Their names change with what they hold.
  if (path.startsWith('assets/')) return { 'Cache-Control': 'max-age=31536000, immutable' }
  // A palette shows hundreds of the program's pictures, again and again. Each start has its own cookie.
  if (isResourceKind(path.split('/')[0])) return { 'Cache-Control': 'max-age=3600', Vary: 'Cookie' }
  return {}
}

/**
 * Serves the pages' own scheme: the built page, and the program's pictures under their kind, such as
 * "/icons/12.svg". The address's host plays no part. What is no file there, `others` answer for.
 */
export function registerAppProtocol(
  { app, protocol }: Runtime,
  pageFolder: string,
  others: ((path: string) => Promise<Response | null>)[],
): void {
  protocol.handle('app', async (request) => {
    const { pathname } = new URL(request.url)
    for (const serve of others) {
      const answer = await serve(pathname)
      if (answer) return answer
    }
    const path = decodeURIComponent(pathname).replace(/^\/+/, '') || 'index.html'
    const isResource = isResourceKind(path.split('/')[0])
    const file = pathInside(resolve(isResource ? app.resourcesPath : pageFolder), path)
    if (!file) return new Response('Forbidden', { status: 403 })
    try {
      const type = CONTENT_TYPES[extname(file).toLowerCase()] ?? 'application/octet-stream'
      return new Response(await readFile(file), { headers: { 'Content-Type': type, ...caching(path) } })
    } catch {
      return new Response('Not found', { status: 404 })
    }
  })
}
