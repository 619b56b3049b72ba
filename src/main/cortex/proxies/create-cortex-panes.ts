/*
 * Sends the panes' requests to desktop routes and puts brand kit files into the storage. One table
 * of rules serves twice: the argument check uses it to accept a route, method and id, and
 * `paneRequest` then builds the path from it without checking again. So a request has to pass
 * `fitsPaneRoute` before it gets here. An upload goes around that table and the relay: its address
 * is put together from the call's own parts, and the outcome is just 'uploaded' or 'failed'.
 */
import type { BrandKitUpload } from '../../../bridge/cortex/brand-kit-upload'
import { FACT_ID, type PaneRequest } from '../../../bridge/cortex/cortex-web-requests'
import type { Requests } from '../../backend/api/create-calls-requests'
import type { Fetch } from '../../backend/api/create-net-fetch'
import { putInStorage } from '../../backend/files/put-in-storage'
import type { IsStorageAddress } from '../../backend/links/is-recording-link'
import type { Log } from '../../backend/logger'
import { BASE } from '../cortex-addresses'
import { askTwin } from './ask-twin'

const UPLOAD_TIMEOUT_MS = 5 * 60_000
const UPLOAD_EVENTS = { refused: 'cortex.brand_kit_upload_refused', failed: 'cortex.brand_kit_upload_failed' }
/**
 * Lower-case digits only. It has no anchors, so that it can stand in the middle of the storage
 * path's pattern; UUID adds them.
 */
const UUID_FORM = '[0-9a-f]{8}(?:-[0-9a-f]{4}){3}-[0-9a-f]{12}'
const UUID = new RegExp(`^${UUID_FORM}$`)
/** The workspace's id, a UUID and a file name that is more than dots. */
export const BRAND_KIT_PATH = new RegExp(`^([\\w-]{1,200})/${UUID_FORM}/(?!\\.+$)[^/\\\\\\p{Cc}]{1,255}$`, 'u')

const BRAND_KIT = `${BASE}/brand-kit`

type Rule = {
  readonly methods: readonly PaneRequest['method'][]
  /** ":id" stands for the call's id. */
  readonly path: string
  /**
   * When set, the call must bring an id of this form. When left out, the call's id must be null.
   */
  readonly id?: RegExp
  readonly timeoutMs?: number
}

/**
 * The Record type makes the compiler ask for a rule for each pane route. The undo lies outside
 * BASE, so its path is written in full.
 */
const RULES: Readonly<Record<PaneRequest['route'], Rule>> = {
  memory: { methods: ['GET', 'POST'], path: `${BASE}/memory` },
  'memory-fact': { methods: ['PATCH', 'DELETE'], path: `${BASE}/memory/:id`, id: FACT_ID },
  'brand-kit': { methods: ['GET'], path: BRAND_KIT },
  'brand-kit-preferences': { methods: ['GET'], path: `${BRAND_KIT}/preferences` },
  'brand-kit-preference-remove': { methods: ['POST'], path: `${BRAND_KIT}/preferences/remove` },
  'brand-kit-preference-confirm': { methods: ['POST'], path: `${BRAND_KIT}/preferences/confirm` },
  'brand-kit-preference-confirm-color': { methods: ['POST'], path: `${BRAND_KIT}/preferences/confirm-color` },
  'brand-kit-preference-dismiss': { methods: ['POST'], path: `${BRAND_KIT}/preferences/dismiss` },
  'brand-kit-facts': { methods: ['PUT'], path: `${BRAND_KIT}/facts` },
  'brand-kit-generate': { methods: ['POST'], path: `${BRAND_KIT}/generate` },
  'brand-kit-sources': { methods: ['POST'], path: `${BRAND_KIT}/sources` },
  'brand-kit-source-upload-url': { methods: ['POST'], path: `${BRAND_KIT}/sources/upload-url` },
  'brand-kit-source-link': { methods: ['POST'], path: `${BRAND_KIT}/sources/link`, timeoutMs: 120_000 },
  'brand-kit-source': { methods: ['DELETE'], path: `${BRAND_KIT}/sources/:id`, id: UUID },
  'brand-kit-logo-variant': { methods: ['POST'], path: `${BRAND_KIT}/logo-variant` },
  'brand-kit-deck-color-choice': { methods: ['POST'], path: `${BRAND_KIT}/deck-color-choice` },
  'undo-document-filing': { methods: ['POST'], path: '/api/desktop/agent-actions/:id/undo-document-filing', id: UUID },
}

/** For the bridge's argument check. */
export const isPaneRoute = (route: unknown) => typeof route === 'string' && Object.hasOwn(RULES, route)

/**
 * The route must already be known, or `rule` is undefined and this throws. A GET of 'memory-fact'
 * fails on the method, and 'memory' with the id 'f1' fails because its rule has none. A missing id
 * is tested as ''.
 */
export function fitsPaneRoute({ route, method, id }: PaneRequest): boolean {
  const rule = RULES[route]
  return rule.methods.includes(method) && (rule.id ? rule.id.test(id ?? '') : id === null)
}

type Deps = {
  readonly requests: Requests
  readonly storageOrigin: string | null
  readonly isStorageAddress: IsStorageAddress
  readonly log: Log
  readonly fetch: Fetch
}

/** The requests of the memory pane and the brand kit pane, and the undo of an agent's filing. */
export function createCortexPanes({ requests, storageOrigin, isStorageAddress, log, fetch }: Deps) {
  return {
    paneRequest({ route, method, id, body, workspaceId }: PaneRequest) {
      const begunIn = requests.bound(workspaceId)
      const { path, timeoutMs } = RULES[route]
      // A path without ":id" stays as it is, which is why a null id can become '' here.
      return askTwin(begunIn, log, { label: route, method, path: path.replace(':id', id ?? ''), body, timeoutMs })
    },

    async brandKitUpload({
      workspaceId,
      bucket,
      storagePath,
      token,
      mimeType,
      bytes,
    }: BrandKitUpload): Promise<'uploaded' | 'failed'> {
      // The first group of the pattern is the workspace's folder. For the workspace 'w1', a path
      // 'w2/…/a.png' gives 'w2' and is refused, and so is a path that does not fit the pattern,
      // which gives undefined. The comparison is made only when the call names a workspace.
      if (workspaceId !== '' && BRAND_KIT_PATH.exec(storagePath)?.[1] !== workspaceId) {
        log.warn('cortex.brand_kit_upload_refused', { reason: 'other_workspace' })
        return 'failed'
      }
      // Each segment is encoded by itself, so the slashes between them survive: 'Our logo.png'
      // becomes 'Our%20logo.png'. The token is encoded below for a like reason, since a bare '&'
      // in it would begin another parameter.
      const path = storagePath.split('/').map(encodeURIComponent).join('/')
      const url = `${storageOrigin}/storage/v1/object/upload/sign/${bucket}/${path}?token=${encodeURIComponent(token)}`
      // The upload ends at five minutes or when the signal of `requests` fires, whichever comes
      // first.
      const upload = {
        url,
        mimeType,
        bytes,
        timeoutMs: UPLOAD_TIMEOUT_MS,
        signal: requests.signal(),
        events: UPLOAD_EVENTS,
      }
      if (!(await putInStorage({ isStorageAddress, log, fetch }, upload))) return 'failed'
      log.info('cortex.brand_kit_uploaded', { bytes: bytes.byteLength })
      return 'uploaded'
    },
  }
}
