import { readFile } from 'node:fs/promises'
import { extname, join, normalize, sep } from 'node:path'
import { protocol } from 'electron'
import { errorMessage } from '../../backend/error-message'
import type { Log } from '../../backend/logger'

const PAGES_FOLDER = join(import.meta.dirname, '../renderer')
const CONTENT_TYPES: Partial<Record<string, string>> = {
  '.html': 'text/html; charset=utf-8',
  '.js': 'text/javascript; charset=utf-8',
  '.css': 'text/css; charset=utf-8',
  '.json': 'application/json',
  '.svg': 'image/svg+xml',
  '.png': 'image/png',
  '.woff2': 'font/woff2',
}

/** Electron takes the app's own schemes once, before it is ready. */
export function registerAppSchemes() {
  const privileges = { standard: true, secure: true, supportFetchAPI: true }
  protocol.registerSchemesAsPrivileged([
    { scheme: 'vemra', privileges: { ...privileges, codeCache: true } },
    { scheme: 'vemra-clip', privileges: { ...privileges, stream: true } },
    { scheme: 'vemra-widget', privileges },
  ])
}

export function serveAppPage({ policy, log }: { policy: string; log: Log }) {
  protocol.handle('vemra', async ({ url }) => {
    const { host, pathname } = new URL(url)
    try {
      const file = normalize(join(PAGES_FOLDER, decodeURIComponent(pathname)))
      if (host !== 'app' || !file.startsWith(PAGES_FOLDER + sep)) return new Response(null, { status: 404 })
      return new Response(await readFile(file), {
        headers: {
          'content-type': CONTENT_TYPES[extname(file)] ?? 'application/octet-stream',
          'content-security-policy': policy,
          'x-content-type-options': 'nosniff',
        },
      })
    } catch (error) {
      log.error('page.file_unreadable', { path: pathname, error: errorMessage(error) })
      return new Response(null, { status: 404 })
    }
  })
}
