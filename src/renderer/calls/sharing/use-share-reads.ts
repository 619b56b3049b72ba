/*
 * Reads the two lists behind the sharing panel and keeps each as loading, failed or ready. Both go
 * through the same reader, which drops an answer that a newer read or a change has overtaken. The
 * owner of `changes` must raise it around every write, and may put a list right through the
 * returned setters.
 */
import { type RefObject, useRef, useState } from 'react'
import type { SharePerson } from '../../../bridge/calls/call-sharing'
import type { Refusal } from '../../../bridge/service-answer'
import { useLatest } from '../../shared/use-latest'
import { settle } from '../../shared/writes/settle'

type ShareList<More> =
  | { readonly status: 'loading' | 'failed' }
  | ({ readonly status: 'ready'; readonly people: readonly SharePerson[] } & More)
export type Roster = ShareList<{ readonly sharedWithTeam: boolean }>

type ListAnswer = { readonly status: 'ok'; readonly members: readonly SharePerson[] }
type ListOptions<Answer> = {
  readonly ask: () => Promise<Answer | Refusal | { readonly status: 'refused' }>
  readonly events: { readonly failed: string; readonly refused: string }
  readonly changes: RefObject<number>
  readonly onGone: () => void
}

/** Who has a call, and who can be added. `changes` counts the changes, so that no older read lands on top of one. */
export function useShareReads(callId: string, changes: RefObject<number>, onGone: () => void) {
  const roster = useShareList<ListAnswer & { readonly sharedWithTeam: boolean }>({
    ask: () => vemra.calls.members(callId),
    events: { failed: 'calls.share_members_failed', refused: 'calls.share_members_refused' },
    changes,
    onGone,
  })
  const addable = useShareList<ListAnswer>({
    ask: () => vemra.calls.addableMembers(callId),
    events: { failed: 'calls.share_addable_failed', refused: 'calls.share_addable_refused' },
    changes,
    onGone,
  })

  return {
    roster: roster.list,
    addable: addable.list,
    setRoster: roster.setList,
    setAddable: addable.setList,
    /** Reads both lists. One that was read before stays on screen meanwhile. */
    start() {
      // A failed roster is read loudly, so it goes back to loading. A failed addable list keeps
      // its error until the new answer is in.
      void roster.read({ quiet: roster.wasStarted() && roster.list.status !== 'failed' })
      void addable.read({ quiet: addable.wasStarted() })
    },
    startRoster() {
      if (!roster.wasStarted()) void roster.read({ quiet: false })
    },
    reloadRoster: () => void roster.read({ quiet: false }),
    reloadAddable: () => void addable.read({ quiet: false }),
  }
}

function useShareList<Answer extends ListAnswer>({ ask, events, changes, onGone }: ListOptions<Answer>) {
  // Loading is also the state before any read, so `wasStarted` goes by the read count instead.
  const [list, setList] = useState<ShareList<Omit<Answer, 'status' | 'members'>>>({ status: 'loading' })
  const shown = useLatest(list)
  const readCount = useRef(0)

  async function read({ quiet }: { readonly quiet: boolean }): Promise<void> {
    const [readNumber, changesBefore] = [++readCount.current, changes.current]
    // A quiet read that overtakes the first one has to finish its job, or the list would stay at
    // loading.
    const isLoud = !quiet || shown.current.status === 'loading'
    if (!quiet) setList({ status: 'loading' })
    const answer = await settle(events.failed, ask())
    if (readNumber !== readCount.current) return
    // A save raises the count before and after it is sent. A read begun in between may hold 1 and
    // find 2, so its answer is dropped. A loud read asks again; a quiet one leaves the shown list
    // alone.
    if (changes.current !== changesBefore) return isLoud ? read({ quiet }) : undefined
    if (answer.status === 'ok') {
      const { status: _, members, ...more } = answer
      return setList({ ...more, status: 'ready', people: members })
    }
    if (answer.status !== 'rejected') console.error(events.refused, { status: answer.status })
    if (answer.status === 'not-found') onGone()
    // A quiet read that fails doesn't take away a list that is already on screen.
    if (isLoud || shown.current.status !== 'ready') setList({ status: 'failed' })
  }

  return { list, setList, read, wasStarted: () => readCount.current > 0 }
}
