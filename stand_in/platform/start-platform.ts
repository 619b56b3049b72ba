import { mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { createServer as createPlainServer, type RequestListener } from 'node:http'
import { createServer } from 'node:https'
import type { AddressInfo } from 'node:net'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { createAccessTokens } from './access-tokens'
import { answerRequests } from './answer-requests'
import type { NotetakerOptions } from './calls/notetaker-routes'
import { createRecordingLinks } from './calls/recording/recording-routes'
import { makeLoopbackCertificate } from './certificate'
import { createCompany } from './company/create-company'
import { createFaults } from './faults'
import { platformRoutes } from './routes'

const HOUR_MS = 3_600_000
/** So many the company has in its year. */
const USUAL_CALLS = 365

export type Platform = Awaited<ReturnType<typeof startPlatform>>

/**
 * All that the app expects of the outside, on this machine: the backend with sign-in and storage, and the product API
 * with the web app. They are two origins, as in the world, or the app's checks of origins would prove nothing.
 */
export async function startPlatform({
  now = Date.now,
  calls = USUAL_CALLS,
  recordingLinkMs = HOUR_MS,
  transcriptLines = 0,
  plain = false,
}: Options = {}) {
  const certificate = makeLoopbackCertificate(now())
  const backend = await openServer(plain ? null : certificate)
  const api = await openServer(plain ? null : certificate)
  const folder = mkdtempSync(join(tmpdir(), 'vemra-platform-'))
  const authorityFile = join(folder, 'authority.pem')
  writeFileSync(authorityFile, certificate.cert)

  const faults = createFaults()
  const company = createCompany(now())
  const tokens = createAccessTokens({ now })
  const recordings = createRecordingLinks({ backendUrl: backend.url, now, lifeMs: recordingLinkMs })
  const notetaker: NotetakerOptions = { pausing: 'stays' }
  const routes = platformRoutes({
    notetaker,
    recordings,
    company,
    tokens,
    now,
    backendUrl: backend.url,
    apiUrl: api.url,
    callCopies: Math.ceil(calls / USUAL_CALLS),
    transcriptLines,
  })
  backend.answerWith(answerRequests({ routes: routes.backend, faults }))
  api.answerWith(answerRequests({ routes: routes.api, faults }))

  return {
    backendUrl: backend.url,
    apiUrl: api.url,
    company,
    faults,
    tokens,
    recordings,
    notetaker,
    /** What the app's process must find in its environment when it is born: Node reads authorities only then. */
    env: {
      VEMRA_BACKEND_URL: backend.url,
      VEMRA_BACKEND_KEY: 'local-public-key',
      VEMRA_API_URL: api.url,
      NODE_EXTRA_CA_CERTS: authorityFile,
      VEMRA_HOST_TRUSTED_KEY: certificate.publicKeyHash,
    },
    async stop() {
      await Promise.all([backend.close(), api.close()])
      rmSync(folder, { recursive: true, force: true })
    },
  }
}

type Options = {
  readonly now?: () => number
  /** About how many calls there are. */
  readonly calls?: number
  readonly recordingLinkMs?: number
  /** Every transcript has at least so many lines, for those who want to see thousands. */
  readonly transcriptLines?: number
  /** Without encryption, for tests that use the app's own `fetch`: it can't be told whom to trust any more. */
  readonly plain?: boolean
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
