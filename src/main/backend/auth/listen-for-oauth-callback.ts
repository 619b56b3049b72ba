/*
 * Runs a short-lived web server for the last step of a browser sign-in. Once it listens, the
 * caller gets the port, a promise for the code and a way to cancel; if it can't listen, the call
 * itself rejects. A callback request, the time limit and `cancel` all end in `settle`, which stops
 * the timer and the server and settles the promise. Failures are errors with a `reason` to tell
 * them apart.
 */
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'

export const OAUTH_CALLBACK_PATH = '/auth/callback'
const LOOPBACK = '127.0.0.1'

export type OAuthCallbackError = Error & {
  readonly reason: 'rejected' | 'timeout' | 'port-in-use' | 'cancelled'
}

const SIGNED_IN_PAGE = page('Back to Vemra', 'You can close this page and carry on in the app.')
const FAILED_PAGE = page("Sign-in didn't finish", 'Close this page and try again in Vemra.')

/** Listens on the loopback address for the browser to bring the one-time code. Port 0 picks a free port. */
export async function listenForOAuthCallback({ port, timeoutMs }: { port: number; timeoutMs: number }) {
  const server = createServer((request, response) => {
    const address = `http://${LOOPBACK}${request.url}` // Concatenated: resolving the path "//" against a base would throw.
    const url = URL.canParse(address) ? new URL(address) : null
    // An address that can't be parsed leaves `url` null and ends here too. The wait goes on, since
    // a browser may also ask for things like `/favicon.ico`.
    if (request.method !== 'GET' || url?.pathname !== OAUTH_CALLBACK_PATH) {
      response.writeHead(404, { connection: 'close' }).end()
      return
    }
    // An empty `code=` counts as missing: status 400 and a rejected wait.
    const oneTimeCode = url.searchParams.get('code')
    // The page's address holds the code, so the page is not cached and its address not passed on
    // as a referrer. Closing the connection lets the server shut down without waiting for an idle
    // one.
    response
      .writeHead(oneTimeCode ? 200 : 400, {
        'content-type': 'text/html; charset=utf-8',
        'cache-control': 'no-store',
        'referrer-policy': 'no-referrer',
        connection: 'close',
      })
      .end(oneTimeCode ? SIGNED_IN_PAGE : FAILED_PAGE)
    if (oneTimeCode) settle({ oneTimeCode })
    else settle(callbackError('rejected', 'The browser came back without a sign-in code.'))
  })
  await new Promise<void>((resolve, reject) => {
    server.once('error', (error: NodeJS.ErrnoException) => {
      // Windows answers EACCES when the port is reserved for another program.
      const isTaken = error.code === 'EADDRINUSE' || error.code === 'EACCES'
      const reason = isTaken ? 'port-in-use' : 'rejected'
      reject(callbackError(reason, `Could not start the sign-in page: ${error.message}`))
    })
    server.listen(port, LOOPBACK, resolve)
  })

  // No request is handled before this is replaced and the timer exists, because nothing is awaited
  // from here on.
  let settle: (outcome: { oneTimeCode: string } | OAuthCallbackError) => void = () => {}
  const code = new Promise<string>((resolve, reject) => {
    // May run again, as when `cancel` follows a code: the promise keeps its first outcome.
    settle = (outcome) => {
      clearTimeout(timer)
      server.close()
      if ('oneTimeCode' in outcome) resolve(outcome.oneTimeCode)
      else reject(outcome)
    }
  })
  code.catch(() => {}) // The caller may have stopped waiting.
  const timer = setTimeout(() => settle(callbackError('timeout', 'Browser sign-in timed out.')), timeoutMs)

  return {
    port: (server.address() as AddressInfo).port, // It listens on a port, not on a pipe.
    code,
    cancel: () => settle(callbackError('cancelled', 'Browser sign-in was cancelled.')),
  }
}

export function isOAuthCallbackError(error: unknown): error is OAuthCallbackError {
  return error instanceof Error && 'reason' in error
}

function callbackError(reason: OAuthCallbackError['reason'], message: string): OAuthCallbackError {
  return Object.assign(new Error(message), { reason })
}

/**
 * Inserts both texts without escaping them, so they must be fixed texts, as in the two constants
 * above.
 */
function page(heading: string, line: string): string {
  return `<!doctype html>
<html lang="en">
<meta charset="utf-8">
<meta name="viewport" content="width=device-width">
<meta name="color-scheme" content="light dark">
<title>Vemra</title>
<style>
  body { min-height: 100vh; margin: 0; display: grid; place-content: center; text-align: center; font: 16px/1.5 system-ui }
  h1 { margin: 0 0 8px; font-size: 20px }
  p { margin: 0; opacity: 0.7 }
</style>
<main>
  <h1>${heading}</h1>
  <p>${line}</p>
</main>
</html>`
}
