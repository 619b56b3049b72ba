import { useRef, useState } from 'react'
import type { CallTagSummary } from '../../../bridge/calls/call-fields'
import { useSayAfterLeaving, withSubject } from '../../shared/navigation/late-notes'
import { type BegunWork, beginWork } from '../../shared/unsent/begin-work'
import { holdUntilSent } from '../../shared/unsent/unsent-work'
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
  readonly title: string
  /** What the platform last said. */
  readonly server: CallTagState
  /** The record that `server` came from. Each read brings a new one. */
  readonly read: object
  readonly tags: readonly CallTagSummary[]
  /** If it has the call read again, it returns a promise of whether that read came on screen. */
  readonly onSaved: () => unknown
  /** Null clears the message. `concerns` are the states that it is about. */
  readonly onMessage: (text: string | null, concerns?: readonly CallTagState[]) => void
}

/** Null: it counts over any read. */
type StateOfRead = { readonly state: CallTagState; readonly read: object | null }
type Choice = { readonly tag: CallTagSummary | null; readonly begun: BegunWork }
type Saves = { isSaving: boolean; waiting: Choice | null; confirmed: StateOfRead | null }

/**
 * Shows a chosen tag at once and saves it. Saves go out one after another, so that the platform keeps the last choice;
 * of those made while one is out, only the newest is sent. A new read takes over once no save is in flight,
 * and the page has read the call again after the last one.
 */
export function useCallTag(options: CallTagOptions) {
  const latest = useLatest(options)
  const sayAfterLeaving = useSayAfterLeaving()
  const [drawn, setDrawn] = useState<StateOfRead | null>(null)
  const saves = useRef<Saves>({ isSaving: false, waiting: null, confirmed: null }).current
  const shown = stateOver(options, drawn)

  const draw = (state: CallTagState) => setDrawn({ state, read: saves.isSaving ? null : latest.current.read })
  const confirmedState = () => stateOver(latest.current, saves.confirmed)

  function rollBack(message: string) {
    const { server, onMessage, onSaved, title } = latest.current
    const state = confirmedState()
    draw(state)
    onMessage(message, [state, server])
    sayAfterLeaving(withSubject(message, title))
    onSaved()
  }

  async function save({ tag, begun }: Choice): Promise<void> {
    saves.isSaving = true
    const sending = vemra.calls.setTag(options.callId, tag?.id ?? null, begun.workspaceId)
    const answer = await settle('calls.set_tag_failed', sending)
    const saved = answer.status === 'ok' ? savedState(answer, tag) : null
    if (saved) saves.confirmed = { state: saved, read: latest.current.read }

    const next = saves.waiting
    saves.waiting = null
    if (next && !next.begun.isOver()) return save(next)
    saves.isSaving = false
    if (!saved) return rollBack(failureMessage(answer))
    void showUntilReadAgain(saved, latest.current.onSaved())
  }

  /** A read that began before the save still brings the tag from before. */
  async function showUntilReadAgain(saved: CallTagState, reading: unknown) {
    const held = { state: saved, read: null }
    setDrawn(held)
    const next = (await reading) === true ? null : { state: saved, read: latest.current.read }
    setDrawn((now) => (now === held ? next : now))
  }

  function savedState({ tagId, name, source }: SavedTag, chosen: CallTagSummary | null): CallTagState {
    const known = latest.current.tags.find(({ id }) => id === tagId) ?? chosen
    const tag = tagId ? { id: tagId, name: name ?? chosen?.name ?? '', defaultKind: known?.defaultKind ?? null } : null
    return { tag, source }
  }

  function choose(tag: CallTagSummary | null) {
    // Choosing the tag that the app set makes it the person's own.
    if (tag?.id === shown.tag?.id && shown.source === 'person') return
    const isSaving = saves.isSaving
    const choice = { tag, begun: beginWork() }
    saves.isSaving = true
    draw({ tag, source: 'person' })
    options.onMessage(null)
    if (isSaving) saves.waiting = choice
    else void holdUntilSent(save(choice))
  }

  return { shown, choose }
}

const stateOver = ({ read, server }: CallTagOptions, noted: StateOfRead | null) =>
  noted && (noted.read === null || noted.read === read) ? noted.state : server

type SavedTag = Extract<Awaited<ReturnType<typeof vemra.calls.setTag>>, { status: 'ok' }>

function failureMessage(answer: { readonly status: string }): string {
  if (unanswered(answer)) return FAILURE_COPY.mayHaveSaved
  return answer.status === 'not-found' ? FAILURE_COPY.gone : FAILURE_COPY.failed
}
