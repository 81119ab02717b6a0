import { readFile } from 'node:fs/promises'
import { extname, resolve, sep } from 'node:path'

const CONTENT_TYPES: Record<string, string> = {
  '.css': 'text/css; charset=utf-8',
  '.gif': 'image/gif',
  '.html': 'text/html; charset=utf-8',
  '.ico': 'image/x-icon',
  '.jpg': 'image/jpeg',
  '.js': 'text/javascript; charset=utf-8',
  '.json': 'application/json',
  '.mjs': 'text/javascript; charset=utf-8',
  '.mp4': 'video/mp4',
  '.png': 'image/png',
  '.svg': 'image/svg+xml',
  '.wasm': 'application/wasm',
  '.webp': 'image/webp',
  '.woff': 'font/woff',
  '.woff2': 'font/woff2',
}

function contentTypeOf(file: string): string {
  return CONTENT_TYPES[extname(file).toLowerCase()] ?? 'application/octet-stream'
}

export interface PageResponse {
  status: number
  type: string
  body: Buffer<ArrayBuffer> | string
}

export function emptyResponse(status: number): PageResponse {
  return { status, type: 'text/plain', body: '' }
}

/** Answers a request to the page's address with a file from the page's folder. */
export async function readPageFile(pageDir: string, url: URL): Promise<PageResponse> {
  const file = resolvePageFile(pageDir, url)
  if (!file) return emptyResponse(403)
  try {
    return { status: 200, type: contentTypeOf(file), body: await readFile(file) }
  } catch {
    return emptyResponse(404)
  }
}

/** Returns the file behind an address of the page, or null when the path leaves the page's folder. */
function resolvePageFile(pageDir: string, url: URL): string | null {
  const folder = resolve(pageDir)
  try {
    const file = resolve(folder, `.${decodeURIComponent(url.pathname)}`)
    return file.startsWith(folder + sep) && !file.includes('\0') ? file : null
  } catch {
    return null
  }
}
