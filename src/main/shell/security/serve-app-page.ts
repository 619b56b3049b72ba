/*
 * Answers requests for the app's pages from one folder on disk, and lists the custom schemes that
 * Electron must know beforehand. The path of a request is decoded, joined to the folder and
 * checked to lie inside it. Only then is the file read and sent, with its content type and the
 * content policy. A refused path and a failed read both give an empty 404.
 */
import { readFile } from 'node:fs/promises'
import { extname, join, normalize, sep } from 'node:path'
import type { CustomScheme } from 'electron'
import { CLIP_SCHEME } from '../../../bridge/clips/clip'
import { WIDGET_SCHEME } from '../../../bridge/widgets/widget-frame-address'
import { errorMessage } from '../../backend/error-message'
import type { Log } from '../../backend/logger'

const CONTENT_TYPES: Partial<Record<string, string>> = {
  '.html': 'text/html; charset=utf-8',
  '.js': 'text/javascript; charset=utf-8',
  '.css': 'text/css; charset=utf-8',
  '.json': 'application/json',
  '.svg': 'image/svg+xml',
  '.png': 'image/png',
  '.woff2': 'font/woff2',
}

/**
 * `standard` lets relative addresses in a page resolve against the page's own.
 */
const PRIVILEGES = { standard: true, secure: true, supportFetchAPI: true }

/** Electron accepts the app's schemes only once, before it is ready. */
export const APP_SCHEMES: CustomScheme[] = [
  { scheme: 'vemra', privileges: { ...PRIVILEGES, codeCache: true } },
  { scheme: CLIP_SCHEME, privileges: { ...PRIVILEGES, stream: true } },
  { scheme: WIDGET_SCHEME, privileges: PRIVILEGES },
]

type Options = { readonly folder: string; readonly policy: string; readonly log: Log }

/** The handler of the `vemra` scheme: it serves the files inside `folder`, and nothing outside it. */
export function serveAppPage({ folder, policy, log }: Options) {
  return async ({ url }: { readonly url: string }): Promise<Response> => {
    const { host, pathname } = new URL(url)
    try {
      // Decoding comes first, so that `normalize` sees the real dots and slashes: in /a/renderer,
      // `/..%2Fsecret.txt` becomes /a/secret.txt and fails the check below.
      const file = normalize(join(folder, decodeURIComponent(pathname)))
      // Without the separator, /a/renderer-private would pass as a part of /a/renderer. `folder`
      // must be normalized and have no separator at its end.
      if (host !== 'app' || !file.startsWith(folder + sep)) return new Response(null, { status: 404 })
      return new Response(await readFile(file), {
        headers: {
          'content-type': CONTENT_TYPES[extname(file)] ?? 'application/octet-stream',
          'content-security-policy': policy,
          'x-content-type-options': 'nosniff',
        },
      })
    } catch (error) {
      // Broken percent encoding ends here too, since decodeURIComponent throws.
      log.error('page.file_unreadable', { path: pathname, error: errorMessage(error) })
      return new Response(null, { status: 404 })
    }
  }
}
