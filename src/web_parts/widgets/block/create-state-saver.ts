// Saves what a widget's script hands to `saveState`. A state waits for a quiet moment, one save is in flight at a time,
// and the newest state wins. What is still waiting when the block or the page goes is sent as an exit save.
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
}

/** Every save of this page that hasn't ended, whether or not its block is still there. */
const unsettledSaves = new Set<Promise<void>>()

/** A frame gets its state from the server, so it waits for this: it would otherwise start from the state before. */
export const stateSavesSettled = () => Promise.allSettled([...unsettledSaves])
onSendNow(stateSavesSettled) // Before a change of workspace, also for a block that has gone.

export function createStateSaver({ send, onOutcome }: Deps) {
  let pending: { readonly state: unknown } | null = null
  let inFlight: { readonly ended: Promise<void>; readonly controller: AbortController } | null = null
  let quietTimer: ReturnType<typeof setTimeout> | undefined

  /** The request body for the pending state. Null if there is none, or it can't be saved. */
  function takePending(): string | null {
    clearTimeout(quietTimer)
    if (!pending) return null
    const json = jsonTextOf(pending.state)
    pending = null
    if (json !== null && new TextEncoder().encode(json).length <= WIDGET_STATE_MAX_BYTES) return `{"state":${json}}`
    onOutcome(json === null ? 'failed' : 'too_large')
    return null
  }

  async function patch(init: RequestInit) {
    const response = await send({ method: 'PATCH', headers: JSON_HEADERS, ...init })
    if (!response.ok) throw await RequestFailure.fromResponse(response)
  }

  function saveNext() {
    const body = inFlight ? null : takePending()
    if (body === null) return
    const controller = new AbortController()
    inFlight = { controller, ended: track(save(body, controller.signal)) }
  }

  async function save(body: string, signal: AbortSignal) {
    try {
      await patch({ body, signal })
      onOutcome('saved')
    } catch (error) {
      if (!isAbortError(error)) reportFailure(error, { context: 'cortex.widgets.save_state' })
      onOutcome(error instanceof RequestFailure && error.status === PAYLOAD_TOO_LARGE ? 'too_large' : 'failed')
    }
    inFlight = null
    saveNext()
  }

  // Before a quit and a change of workspace. What is in flight sends the newest state after it.
  const stopSendingNow = onSendNow(() => {
    saveNext()
    return inFlight?.ended
  })

  function saveOnExit(body: string): Promise<void> {
    const context = 'cortex.widgets.save_state_on_exit'
    return patch({ body, keepalive: true }).catch((error) => reportFailure(error, { context }))
  }

  return {
    take(state: unknown) {
      pending = { state }
      clearTimeout(quietTimer)
      quietTimer = setTimeout(saveNext, QUIET_MS)
    },

    /** The page is going, so there is no time to wait for an older save. */
    onPageHide() {
      const body = takePending()
      if (body === null) return
      inFlight?.controller.abort()
      void track(saveOnExit(body))
    },

    /** The block is going. An older save can't be withdrawn and might land last, so the exit save waits for it. */
    stop() {
      stopSendingNow()
      const body = takePending()
      if (body !== null) void track(inFlight ? inFlight.ended.then(() => saveOnExit(body)) : saveOnExit(body))
    },
  }
}

function track(save: Promise<void>): Promise<void> {
  unsettledSaves.add(save)
  return holdUntilSent(save).finally(() => unsettledSaves.delete(save))
}

/** A message can carry what JSON can't, such as a cycle. */
function jsonTextOf(state: unknown): string | null {
  try {
    return JSON.stringify(state ?? null)
  } catch {
    return null
  }
}
