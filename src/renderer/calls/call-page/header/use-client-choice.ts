import { useRef, useState } from 'react'
import { callDisplayTitle } from '../../../../bridge/calls/call-display-title'
import type { CallDetail } from '../../../../bridge/calls/call-record'
import { useSayAfterLeaving, withSubject } from '../../../shared/navigation/late-notes'
import { settle, unanswered } from '../../../shared/writes/settle'

export const CALL_CLIENT_COPY = {
  heading: 'Client of this call',
  confirm: 'Confirm the suggestion',
  clear: 'No client, this call is internal',
  loading: 'Loading clients…',
  loadFailed: "Couldn't load the clients.",
  none: 'This workspace has no active clients.',
  saveFailed: "Couldn't save the client. Try again.",
  notSaved: "The client wasn't saved.",
  mayNotHaveSaved: 'No answer came, so the client may or may not have been saved.',
  mayNotHaveSavedUnchecked: "No answer came, and the call couldn't be read again. The client may have been saved.",
}

/** Without an id the call is internal. The source "proposed" marks a suggestion that nobody has confirmed. */
export type ShownClient = { readonly id: string | null; readonly name: string | null; readonly source: string | null }
export type ClientChoice = ReturnType<typeof useClientChoice>

/** The call's client. A saved one is shown until a read that started after its answer is on screen. */
export function useClientChoice(dto: CallDetail, refresh: () => Promise<boolean>) {
  const [saved, setSaved] = useState<(ShownClient & { readonly answerNumber: number }) | null>(null)
  const [saving, setSaving] = useState(false)
  const [error, setError] = useState<string | null>(null)
  const sayAfterLeaving = useSayAfterLeaving()
  /** The last save, if it got no answer, until the call as it is read shows that it was made. */
  const [unansweredSave, setUnanswered] = useState<{ readonly wantedId: string | null } | null>(null)
  const saves = useRef({ isRunning: false, attempts: 0, answers: 0 }).current

  async function reread(): Promise<boolean> {
    const { answers } = saves
    const isFresh = await refresh()
    if (isFresh) setSaved((client) => (client && client.answerNumber > answers ? client : null))
    return isFresh
  }

  async function checkUnanswered(attempt: number, wantedId: string | null) {
    setError(CALL_CLIENT_COPY.mayNotHaveSaved)
    setUnanswered({ wantedId })
    const isReadAgain = await reread()
    if (saves.attempts !== attempt) return
    setUnanswered({ wantedId }) // This read may not be on screen yet.
    setError(isReadAgain ? CALL_CLIENT_COPY.saveFailed : CALL_CLIENT_COPY.mayNotHaveSavedUnchecked)
  }

  function clearError() {
    setError(null)
    setUnanswered(null)
  }

  /** Resolves to whether the client was saved. */
  async function save(agencyClientId: string | null, name: string | null): Promise<boolean> {
    if (saves.isRunning) return false
    saves.isRunning = true
    const attempt = ++saves.attempts
    setSaving(true)
    clearError()
    const answer = await settle('calls.set_client_failed', vemra.calls.setClient(dto.callId, agencyClientId))
    saves.isRunning = false
    setSaving(false)

    if (answer.status === 'ok') {
      const id = answer.agencyClientId
      setSaved({ id, name: id && name, source: answer.agencyClientSource, answerNumber: ++saves.answers })
      void reread()
    } else if (unanswered(answer)) {
      sayAfterLeaving(withSubject(CALL_CLIENT_COPY.mayNotHaveSaved, callDisplayTitle(dto)))
      void checkUnanswered(attempt, agencyClientId)
    } else {
      console.error('calls.set_client_refused', { status: answer.status })
      setError(CALL_CLIENT_COPY.saveFailed)
      sayAfterLeaving(withSubject(CALL_CLIENT_COPY.notSaved, callDisplayTitle(dto)))
    }
    return answer.status === 'ok'
  }

  const isSavedNow = (id: string | null) => dto.agencyClientId === id && dto.agencyClientSource !== 'proposed'
  if (unansweredSave && isSavedNow(unansweredSave.wantedId)) clearError() // For good: a colleague may choose another client later.

  const shown: ShownClient = saved ?? { id: dto.agencyClientId, name: dto.clientName, source: dto.agencyClientSource }
  return { shown, saving, error, save, clearError }
}
