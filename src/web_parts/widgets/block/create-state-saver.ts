// Saves what a widget's script hands to `saveState`. A state waits for a quiet moment, one save is in flight at a time,
// and the newest state wins. What is still waiting when the block or the page goes is sent as an exit save.
// Others may save the same widget: only what this frame has changed goes onto the stored state.
import { applyOwnChanges } from '../../../bridge/apply-own-changes'
import { WIDGET_STATE_MAX_BYTES } from '../../../bridge/cortex/cortex-widget'
import { holdUntilSent, onSendNow } from '../../../renderer/shared/unsent/unsent-work'
import { reportFailure } from '../../runtime/failures/describe-failure'
import { isAbortError, RequestFailure } from '../../runtime/failures/request-failure'
import { JSON_HEADERS } from '../widget-requests'

const QUIET_MS = 800
const PAYLOAD_TOO_LARGE = 413

export type SaveError = 'too_large' | 'failed'

type Deps = {
  /** Sends to the widget's state route. */
  readonly send: (init: RequestInit) => Promise<Response>
  readonly onOutcome: (outcome: 'saved' | SaveError) => void
  /** What the frame began with, or a promise of it. If that is undefined, its first save replaces the stored state. */
  readonly opened?: unknown
  /** What is stored now. Without it, or if that can't be read, a save replaces the stored state. */
  readonly readStored?: () => Promise<unknown>
}

/** Every save of this page that hasn't ended, whether or not its block is still there. */
const unsettledSaves = new Set<Promise<void>>()

/** A frame gets its state from the server, so it waits for this: it would otherwise start from the state before. */
export const stateSavesSettled = () => Promise.allSettled([...unsettledSaves])

export function createStateSaver({ send, onOutcome, opened, readStored }: Deps) {
  /** What the frame last saved, or began with. */
  let lastState = opened
  let pending: { readonly state: unknown } | null = null
  let saving: Promise<void> | null = null
  let hasGone = false
  let controller = new AbortController()
  let quietTimer: ReturnType<typeof setTimeout> | undefined

  /** The pending state as JSON. Null if there is none, or it can't be saved. */
  function takePending(): string | null {
    clearTimeout(quietTimer)
    if (!pending) return null
    const json = jsonTextOf(pending.state)
    pending = null
    if (json !== null && new TextEncoder().encode(json).length <= WIDGET_STATE_MAX_BYTES) return json
    onOutcome(json === null ? 'failed' : 'too_large')
    return null
  }

  const readStates = () => Promise.all([lastState, readStored?.()])

  async function patch(init: RequestInit) {
    const response = await send({ method: 'PATCH', headers: JSON_HEADERS, ...init })
    if (!response.ok) throw await RequestFailure.fromResponse(response)
  }

  /** Ends once nothing is pending any more. */
  function saveNow() {
    if (!saving && pending) saving = track(savePending())
    return saving
  }

  async function savePending() {
    while (pending) await save()
    saving = null
  }

  async function save() {
    const states = readStored && (await readStates())
    const json = takePending() // Only now: should the page go before, its exit save takes it.
    if (json === null) return
    const body = bodyOf(json, states)
    if (hasGone) return saveOnExit(body)
    controller = new AbortController()
    try {
      await patch({ body, signal: controller.signal })
      lastState = JSON.parse(json)
      if (!hasGone) onOutcome('saved') // It renews the record, which would pass for one that no frame has had.
    } catch (error) {
      if (!isAbortError(error)) reportFailure(error, { context: 'cortex.widgets.save_state' })
      onOutcome(error instanceof RequestFailure && error.status === PAYLOAD_TOO_LARGE ? 'too_large' : 'failed')
    }
  }

  const stopSendingNow = onSendNow(saveNow) // Before a quit and a change of workspace.

  function saveOnExit(body: string): Promise<void> {
    const context = 'cortex.widgets.save_state_on_exit'
    return patch({ body, keepalive: true }).catch((error) => reportFailure(error, { context }))
  }

  return {
    take(state: unknown) {
      pending = { state }
      clearTimeout(quietTimer)
      quietTimer = setTimeout(saveNow, QUIET_MS)
    },

    /** The page is going, so there is no time to wait for an older save. */
    onPageHide() {
      const json = takePending()
      if (json === null) return
      controller.abort()
      void track(saveOnExit(bodyOf(json)))
    },

    /** The block is going. An older save can't be withdrawn and might land last, so the exit save waits for it. */
    stop() {
      hasGone = true
      void Promise.resolve(saveNow()).then(stopSendingNow)
    },
  }
}

function track(save: Promise<void>): Promise<void> {
  unsettledSaves.add(save)
  return holdUntilSent(save).finally(() => unsettledSaves.delete(save))
}

/** Only the frame's own changes go onto the stored state. Without it, or with a list of unnamed records, all goes. */
function bodyOf(json: string, [opened, stored]: readonly unknown[] = []): string {
  const own = `{"state":${json}}`
  if (opened === undefined || !stored) return own
  let hasIds = true
  const idOf = (item: unknown) => {
    if (typeof item !== 'object' || item === null) return typeof item === 'string' ? item : null
    const id = 'id' in item ? item.id : null
    if (typeof id === 'string' || typeof id === 'number') return `${id}`
    hasIds = false // Two people's versions of this record would both stay.
    return null
  }
  const state = applyOwnChanges<unknown>(opened ?? emptied(json), JSON.parse(json), stored, idOf)
  return hasIds ? JSON.stringify({ state }) : own
}

/** A widget that nobody has used yet has no state. It begins with empty lists and records, whatever it calls them. */
const emptied = (json: string): unknown =>
  JSON.parse(json, (_, value) => (Array.isArray(value) ? [] : typeof value === 'object' ? value : undefined))

/** A message can carry what JSON can't, such as a cycle. */
function jsonTextOf(state: unknown): string | null {
  try {
    return JSON.stringify(state ?? null)
  } catch {
    return null
  }
}
