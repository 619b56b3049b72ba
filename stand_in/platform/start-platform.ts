import { mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { createServer as createPlainServer, type RequestListener } from 'node:http'
import { createServer } from 'node:https'
import type { AddressInfo } from 'node:net'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { answerRequests } from './answer-requests'
import { createLoopbackCertificate } from './certificate'
import { DOMAINS, type StartOptions } from './domains'
import { membersOnly } from './members-only'
import { createPlatformState, type PlatformState } from './state'

export type Platform = Awaited<ReturnType<typeof startPlatform>>

type Options = StartOptions & {
  readonly now?: () => number
  /** Plain HTTP, for tests that call it from their own process, which can't be given a certificate to trust. */
  readonly plain?: boolean
}

/**
 * Starts the backend (sign-in, storage) and the product API with the web app. They are two origins, as in production,
 * or the app's origin checks would go untested.
 */
export async function startPlatform({ now = Date.now, plain = false, ...options }: Options = {}) {
  const certificate = createLoopbackCertificate(now())
  const backend = await openServer(plain ? null : certificate)
  const api = await openServer(plain ? null : certificate)
  const folder = mkdtempSync(join(tmpdir(), 'vemra-platform-'))
  const authorityFile = join(folder, 'authority.pem')
  writeFileSync(authorityFile, certificate.cert)

  const state = createPlatformState({ now, options, folder, backendUrl: backend.url, apiUrl: api.url })
  backend.answerWith(answerRequests({ routes: backendRoutes(state), faults: state.faults }))
  api.answerWith(answerRequests({ routes: apiRoutes(state), faults: state.faults }))

  return {
    ...state,
    /** For the app's process. Node reads extra certificate authorities only when it starts. */
    env: {
      VEMRA_BACKEND_URL: backend.url,
      VEMRA_BACKEND_KEY: 'local-public-key',
      VEMRA_API_URL: api.url,
      VEMRA_SLACK_PHOTO_URL: backend.url,
      NODE_EXTRA_CA_CERTS: authorityFile,
      VEMRA_HOST_TRUSTED_KEY: certificate.publicKeyHash,
    },
    async stop() {
      await Promise.all([backend.close(), api.close()])
      rmSync(folder, { recursive: true, force: true })
    },
  }
}

function backendRoutes(state: PlatformState) {
  return DOMAINS.flatMap((domain) => domain.backendRoutes?.(state) ?? [])
}

function apiRoutes(state: PlatformState) {
  return [
    ...DOMAINS.flatMap((domain) => domain.productRoutes?.(state) ?? []).map(membersOnly(state)),
    ...DOMAINS.flatMap((domain) => domain.publicRoutes?.(state) ?? []),
  ]
}

/** On a free port, so that several platforms can run side by side. */
async function openServer(certificate: { cert: string; key: string } | null) {
  const server = certificate ? createServer(certificate) : createPlainServer()
  await new Promise<void>((resolve, reject) => server.once('error', reject).listen(0, '127.0.0.1', resolve))
  const { port } = server.address() as AddressInfo // It listens on a port, not on a pipe.
  return {
    url: `${certificate ? 'https' : 'http'}://127.0.0.1:${port}`,
    answerWith: (listener: RequestListener) => void server.on('request', listener),
    close() {
      const closed = new Promise((resolve) => server.close(resolve))
      server.closeAllConnections()
      return closed
    },
  }
}
