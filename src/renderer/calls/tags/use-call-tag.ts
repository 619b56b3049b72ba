import { useRef, useState } from 'react'
import type { CallTagSummary } from '../../../bridge/calls/call-fields'
import { useLatest } from '../../shared/use-latest'
import { settle, unanswered } from '../../shared/writes/settle'
import type { CallTagState } from './call-tag-state'

const FAILURE_COPY = {
  mayHaveSaved: 'No answer came. The tag may have been saved.',
  gone: 'The tag or the call is no longer here.',
  failed: "Couldn't save the tag. Try again.",
}

export type CallTagOptions = {
  readonly callId: string
  /** What the platform last said. */
  readonly server: CallTagState
  /** The record that `server` came from. Each read brings a new one. */
  readonly read: object
  readonly tags: readonly CallTagSummary[]
  readonly onSaved: (saved: CallTagState, before: CallTagState) => void
  /** Null clears the message. `concerns` are the states that it is about. */
  readonly onMessage: (text: string | null, concerns?: readonly CallTagState[]) => void
}

type StateOfRead = { readonly state: CallTagState; readonly read: object }
type Saves = {
  latestChoice: number
  readonly inFlight: Set<number>
  confirmed: (StateOfRead & { readonly choice: number }) | null
}

/**
 * Shows a chosen tag at once and saves it. Answers may come in any order: an older one never replaces a newer one, and
 * only the latest choice's failure is reported. A new read takes over once no save is in flight.
 */
export function useCallTag(options: CallTagOptions) {
  const latest = useLatest(options)
  const [drawn, setDrawn] = useState<(StateOfRead & { readonly isSaving: boolean }) | null>(null)
  const saves = useRef<Saves>({ latestChoice: 0, inFlight: new Set(), confirmed: null }).current
  const shown = drawn && (drawn.read === options.read || drawn.isSaving) ? drawn.state : options.server

  const draw = (state: CallTagState) =>
    setDrawn({ state, read: latest.current.read, isSaving: saves.inFlight.size > 0 })
  const keepDrawn = () => setDrawn((now) => now && { ...now, isSaving: saves.inFlight.size > 0 })
  function confirmedState() {
    const { read, server } = latest.current
    return saves.confirmed?.read === read ? saves.confirmed.state : server
  }

  function confirm(choice: number, state: CallTagState) {
    const before = confirmedState()
    if (choice < (saves.confirmed?.choice ?? 0)) return keepDrawn()
    saves.confirmed = { choice, state, read: latest.current.read }
    if ([...saves.inFlight].some((other) => other > choice)) return keepDrawn()
    draw(state)
    latest.current.onSaved(state, before)
  }

  function rollBack(message: string) {
    const { server, onMessage, onSaved } = latest.current
    const state = confirmedState()
    draw(state)
    onMessage(message, [state, server])
    if (state.tag?.id !== server.tag?.id) onSaved(state, server)
  }

  async function choose(tag: CallTagSummary | null) {
    // Choosing the tag that the app set makes it the person's own.
    if (tag?.id === shown.tag?.id && shown.source === 'person') return
    const choice = ++saves.latestChoice
    saves.inFlight.add(choice)
    draw({ tag, source: 'person' })
    options.onMessage(null)
    const answer = await settle('calls.set_tag_failed', vemra.calls.setTag(options.callId, tag?.id ?? null))
    saves.inFlight.delete(choice)

    if (answer.status !== 'ok') return choice === saves.latestChoice ? rollBack(failureMessage(answer)) : keepDrawn()
    const { tagId, name, source } = answer
    const known = latest.current.tags.find(({ id }) => id === tagId) ?? tag
    const saved = tagId ? { id: tagId, name: name ?? tag?.name ?? '', defaultKind: known?.defaultKind ?? null } : null
    confirm(choice, { tag: saved, source })
  }

  return { shown, choose: (tag: CallTagSummary | null) => void choose(tag) }
}

function failureMessage(answer: { readonly status: string }): string {
  if (unanswered(answer)) return FAILURE_COPY.mayHaveSaved
  return answer.status === 'not-found' ? FAILURE_COPY.gone : FAILURE_COPY.failed
}
