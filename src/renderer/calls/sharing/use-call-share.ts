import { useEffect, useEffectEvent, useRef, useState } from 'react'
import type { SharePerson } from '../../../bridge/calls/call-sharing'
import { useSayAfterLeaving, withSubject } from '../../shared/navigation/late-notes'
import { useLatest } from '../../shared/use-latest'
import { settle, unanswered } from '../../shared/writes/settle'
import { CALL_SHARE_COPY, SHARE_NOT_DONE_COPY, SHARE_UNKNOWN_COPY } from './share-copy'
import { heldByAnswer, offeredByAnswer, sharePersonName } from './share-lists'
import { type Roster, useShareReads } from './use-share-reads'

export type CallShare = ReturnType<typeof useCallShare>

type Change =
  | { readonly kind: 'add' | 'remove'; readonly person: SharePerson }
  | { readonly kind: 'team'; readonly sharedWithTeam: boolean }
/** Every message has a new key, so that the same text is announced again. */
type Message = { readonly text: string; readonly key: number }
type Options = {
  /** The call's, for a failure that comes after its panel has gone. */
  readonly title: string
  readonly onSaved?: () => void
  readonly onGone?: () => void
}

const REFUSAL_MESSAGES: Partial<Record<string, string>> = {
  'not-found': CALL_SHARE_COPY.gone,
  'not-taken': CALL_SHARE_COPY.notTaken,
  refused: CALL_SHARE_COPY.refused,
}

/** The sharing of one call: its two lists, one change at a time, and what became of the last one. */
export function useCallShare(callId: string, { title, onSaved, onGone }: Options) {
  const changes = useRef(0)
  const isSaving = useRef(false)
  const [saving, setSaving] = useState<Change | null>(null)
  const [line, setLine] = useState<(Message & { readonly tone: 'error' | 'done' }) | null>(null)
  const [heard, setHeard] = useState<Message | null>(null)
  const [gone, setGone] = useState<string | null>(null)
  const { setRoster, setAddable, ...reads } = useShareReads(callId, changes, markGone)
  const latest = useLatest(reads)
  const sayAfterLeaving = useSayAfterLeaving()
  /** A change without an answer, until a read shows that it was made. */
  const [unsettled, setUnsettled] = useState<Change | null>(null)

  const isSettled = unsettled !== null && isMade(unsettled, reads.roster)
  const tellSettled = useEffectEvent(() => unsettled && tellSaved(unsettled))
  useEffect(() => {
    if (isSettled) tellSettled()
  }, [isSettled])

  function markGone() {
    setGone(CALL_SHARE_COPY.gone)
    onGone?.()
  }

  function clearLines() {
    setLine(null)
    setHeard(null)
  }

  function tellSaved(change: Change) {
    const message = { text: savedMessage(change), key: changes.current }
    setUnsettled(null)
    clearLines()
    // The switch shows its own result, so that one is only announced.
    if (change.kind === 'team') setHeard(message)
    else setLine({ ...message, tone: 'done' })
    onSaved?.()
  }

  /** A list that isn't ready stays as it is. */
  function followHolders(userIds: readonly string[]) {
    const { roster, addable } = latest.current
    const known = [roster, addable].flatMap((list) => (list.status === 'ready' ? list.people : []))
    if (roster.status === 'ready') setRoster({ ...roster, people: heldByAnswer(roster.people, userIds, known) })
    if (addable.status === 'ready') setAddable({ ...addable, people: offeredByAnswer(addable.people, userIds, known) })
  }

  async function save(change: Change): Promise<boolean> {
    if (isSaving.current) return false
    isSaving.current = true
    changes.current += 1
    setSaving(change)
    setUnsettled(null)
    clearLines()
    const answer = await settle('calls.share_change_failed', send(callId, change))
    const key = ++changes.current // A read that started while the change was out may not have seen it either.
    isSaving.current = false
    setSaving(null)

    if (answer.status !== 'ok') {
      const text = unanswered(answer) ? CALL_SHARE_COPY.mayHaveSaved : REFUSAL_MESSAGES[answer.status]
      setLine({ tone: 'error', text: text ?? CALL_SHARE_COPY.saveFailed, key })
      sayAfterLeaving(withSubject(notDoneMessage(change, unanswered(answer)), title))
      if (answer.status === 'not-found') markGone()
      if (unanswered(answer)) {
        setUnsettled(change)
        latest.current.start()
      }
      return false
    }
    if ('userIds' in answer) followHolders(answer.userIds)
    else
      setRoster((roster) => (roster.status === 'ready' ? { ...roster, sharedWithTeam: answer.sharedWithTeam } : roster))
    tellSaved(change)
    return true
  }

  return {
    ...reads,
    busy: saving !== null,
    waitReason: saving && CALL_SHARE_COPY.waitReason,
    adding: saving?.kind === 'add',
    /** Where the switch was put, while that is being saved. */
    wantedTeam: saving?.kind === 'team' ? saving.sharedWithTeam : null,
    line,
    heard,
    gone,
    add: (person: SharePerson) => save({ kind: 'add', person }),
    remove: (person: SharePerson) => save({ kind: 'remove', person }),
    setSharedWithTeam: (sharedWithTeam: boolean) => void save({ kind: 'team', sharedWithTeam }),
    clearLines,
  }
}

async function send(callId: string, change: Change) {
  if (change.kind === 'team') return vemra.calls.setSharedWithTeam(callId, change.sharedWithTeam)
  const { userId } = change.person
  return change.kind === 'add' ? vemra.calls.addMembers(callId, [userId]) : vemra.calls.removeMember(callId, userId)
}

function isMade(change: Change, roster: Roster): boolean {
  if (roster.status !== 'ready') return false
  if (change.kind === 'team') return roster.sharedWithTeam === change.sharedWithTeam
  return roster.people.some(({ userId }) => userId === change.person.userId) === (change.kind === 'add')
}

function savedMessage(change: Change): string {
  if (change.kind === 'team') return change.sharedWithTeam ? CALL_SHARE_COPY.teamAdded : CALL_SHARE_COPY.teamRemoved
  const name = sharePersonName(change.person)
  return change.kind === 'add' ? CALL_SHARE_COPY.added(name) : CALL_SHARE_COPY.removed(name)
}

/** Names the change, because nothing on screen does any more. */
function notDoneMessage(change: Change, isUnknown: boolean): string {
  const copy = isUnknown ? SHARE_UNKNOWN_COPY : SHARE_NOT_DONE_COPY
  return change.kind === 'team' ? copy.team : copy[change.kind](sharePersonName(change.person))
}
