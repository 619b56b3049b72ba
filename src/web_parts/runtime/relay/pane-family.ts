/*
 * Recognizes the web requests of the memory pane, the brand kit and the undoing of a filing, and
 * turns each into a small record for the bridge. `paneRequestOf` checks method, address and body,
 * the given `send` carries the record, and its answer comes back as a response. What doesn't match
 * gives null, so that the next family can be asked. When the server lacks a route, the module's
 * one signal tells its subscribers and the request gets a 404.
 */
import { FACT_ID, PANE_METHODS, type PaneRequest, type PaneRoute } from '../../../bridge/cortex/cortex-web-requests'
import { isLowerCaseUuid } from '../../../bridge/is-uuid'
import { PANE_NEEDS_NEWER_MESSAGE } from './fixed-answers'
import {
  answerThrough,
  createNeedsNewerSignal,
  decodeSegment,
  jsonBodyOf,
  type RequestFamily,
  requestFamily,
  type Send,
} from './request-family'

const FIXED_ROUTES = new Map<string, PaneRoute>([
  ['/api/slack-agent/learnings', 'memory'],
  ['/api/cortex/brand-kit', 'brand-kit'],
  ['/api/cortex/brand-kit/preferences', 'brand-kit-preferences'],
  ['/api/cortex/brand-kit/preferences/remove', 'brand-kit-preference-remove'],
  ['/api/cortex/brand-kit/preferences/confirm', 'brand-kit-preference-confirm'],
  ['/api/cortex/brand-kit/preferences/confirm-color', 'brand-kit-preference-confirm-color'],
  ['/api/cortex/brand-kit/preferences/dismiss', 'brand-kit-preference-dismiss'],
  ['/api/cortex/brand-kit/facts', 'brand-kit-facts'],
  ['/api/cortex/brand-kit/generate', 'brand-kit-generate'],
  ['/api/cortex/brand-kit/sources', 'brand-kit-sources'],
  ['/api/cortex/brand-kit/sources/upload-url', 'brand-kit-source-upload-url'],
  ['/api/cortex/brand-kit/sources/link', 'brand-kit-source-link'],
  ['/api/cortex/brand-kit/logo-variant', 'brand-kit-logo-variant'],
  ['/api/cortex/brand-kit/deck-color-choice', 'brand-kit-deck-color-choice'],
])
/**
 * Lets percent signs through because the id may arrive encoded. The limit of 256 counts the
 * characters before decoding.
 */
const MEMORY_FACT_PATH = /^\/api\/slack-agent\/learnings\/([\w%-]{1,256})$/
const BRAND_KIT_SOURCE_PATH = /^\/api\/cortex\/brand-kit\/sources\/([^/]+)$/
const UNDO_FILING_PATH = /^\/api\/agent-actions\/([^/]+)\/undo-document-filing$/

const needsNewer = createNeedsNewerSignal(PANE_NEEDS_NEWER_MESSAGE)

export const onPaneNeedsNewer = needsNewer.subscribe

/** The agents' memory, the brand kit, and undoing an agent's filing. */
export function paneFamily(send: Send<PaneRequest>): RequestFamily {
  return (asked) => {
    const { workspaceId } = asked
    // The recognizer sees only method, address and body, so the workspace is added here, per
    // request. Without one, the record has no such field at all.
    const sendThere = (request: PaneRequest) => send(workspaceId === undefined ? request : { ...request, workspaceId })
    return requestFamily(paneRequestOf, answerThrough(sendThere, needsNewer.respond))(asked)
  }
}

function paneRequestOf(method: string, address: string, body: unknown): PaneRequest | null {
  const paneMethod = PANE_METHODS.find((known) => known === method)
  const route = paneRouteOf(address)
  const json = jsonBodyOf(method, body)
  // `json` is an object even when its body is null, so a GET passes. It is null only when a
  // write's body isn't text.
  return paneMethod && route && json ? { ...route, method: paneMethod, ...json } : null
}

function paneRouteOf(address: string): Pick<PaneRequest, 'route' | 'id'> | null {
  // Compares the whole address, so one with a query, such as "/api/cortex/brand-kit?x=1", finds
  // nothing here.
  const route = FIXED_ROUTES.get(address)
  if (route) return { route, id: null }

  const factId = decodeSegment(MEMORY_FACT_PATH.exec(address)?.[1] ?? '')
  if (FACT_ID.test(factId)) return { route: 'memory-fact', id: factId }

  const sourceId = BRAND_KIT_SOURCE_PATH.exec(address)?.[1]
  if (isLowerCaseUuid(sourceId)) return { route: 'brand-kit-source', id: sourceId }

  const actionId = UNDO_FILING_PATH.exec(address)?.[1]
  return isLowerCaseUuid(actionId) ? { route: 'undo-document-filing', id: actionId } : null
}
