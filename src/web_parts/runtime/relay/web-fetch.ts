import type { BriefRequest } from '../../../bridge/tasks/brief'
import {
  answerCortexEditor,
  answerCortexPicture,
  cortexEditorRequestOf,
  cortexPictureSendOf,
} from '../../../renderer/shared/cortex/cortex-editor-answers'
import { changeBrief, saveBriefText, savedTextOf } from '../../../renderer/shared/kept-text/kept-saves'
import { beginUndoableChange } from '../../../renderer/shared/undo-offers'
import { jsonResponse } from '../../../renderer/shared/web/web-response'
import { scrubString } from '../failures/scrub-value'
import { briefFamily, briefMentionFamily } from './brief-families'
import { mirrorSyncFamily, sharingFamily, widgetFamily } from './document-families'
import { NOT_IN_APP, ON_THE_WEB } from './fixed-answers'
import { paneFamily } from './pane-family'
import { type RequestFamily, requestFamily } from './request-family'
import { searchFamily } from './search-family'
import { taskPageFamily } from './task-page-family'
import { viewerFamily } from './viewer-family'

/** The first family that takes a request serves it. `src/web_parts/README.md` says how one joins, and where. */
const FAMILIES: readonly RequestFamily[] = [
  requestFamily(cortexEditorRequestOf, answerCortexEditor),
  requestFamily(cortexPictureSendOf, answerCortexPicture),
  mirrorSyncFamily((request) => vemra.cortex.mirrorSync(request)),
  sharingFamily((request) => vemra.cortex.shareRequest(request)),
  viewerFamily((request) => vemra.cortex.viewerRead(request)),
  searchFamily,
  widgetFamily((request) => vemra.cortex.widgetRequest(request)),
  paneFamily((request) => vemra.cortex.paneRequest(request)),
  taskPageFamily,
  briefFamily(sendBriefRequest),
  briefMentionFamily((ask) => vemra.tasks.briefMention(ask)),
]

/**
 * `fetch` for the web parts, whose page has no network: it serves the "/api/" requests that the app knows through the
 * bridge, and refuses the rest. Of `init` it reads `method`, `body`, `signal` and `hasBegun`. A task page's write that
 * has waited also gives the workspace of its `beginWork`.
 */
export async function webFetch(
  input: string | URL | Request,
  init: RequestInit & { readonly hasBegun?: boolean } = {},
  workspaceId?: string,
): Promise<Response> {
  const request = {
    method: (init.method ?? (input instanceof Request ? input.method : 'GET')).toUpperCase(),
    address: addressOf(input),
    body: init.body,
    signal: init.signal ?? undefined,
    workspaceId,
    hasBegun: init.hasBegun,
  }
  for (const family of FAMILIES) {
    const response = family(request)
    if (response) return response
  }
  return request.method === 'GET' ? readWebPath(request.address) : jsonResponse(403, ON_THE_WEB)
}

/** Writes go through the brief's queue, which keeps the text until it is saved. */
function sendBriefRequest(request: BriefRequest) {
  if (request.body === null) return vemra.tasks.briefRequest(request)
  beginUndoableChange()
  const text = savedTextOf(request)
  return text === null ? changeBrief(request) : saveBriefText(request, text)
}

function addressOf(input: string | URL | Request): string {
  if (typeof input === 'string') return input
  const { pathname, search } = input instanceof Request ? new URL(input.url) : input
  return pathname + search
}

function readWebPath(address: string): Response {
  const [path = ''] = address.split('?', 1)
  console.warn('[dashboards] a board part asked to read', scrubString(path))
  return jsonResponse(404, NOT_IN_APP)
}
