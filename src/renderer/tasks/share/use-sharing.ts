/*
 * Reads who has access to a place and sends changes to it, keeping both apart from the dialog that
 * shows them. The reads share an attempt counter, and raising it starts them all again. A change
 * reports its outcome as a message and a boolean, then calls the reload it was given, so the
 * screen ends up with what the bridge says. Thrown calls are logged and turned into the same
 * failure texts as refused ones.
 */
import { useEffect, useEffectEvent, useRef, useState } from 'react'
import type { PlaceTarget, ShareGuest, ShareMember, SharePerson } from '../../../bridge/tasks/space-tree'
import { canTakeKeyboard, keyboardStillIn } from '../../shared/focus/restore-focus'
import { beginUndoableChange } from '../../shared/undo-offers'
import { useSayIfGone } from '../common/use-say-if-gone'
import type { Answer } from '../structure/use-structure-run'
import { SHARE_COPY, shareFailure } from './share-copy'

export type ShareRead<Row> =
  | { readonly status: 'loading' }
  | { readonly status: 'ready'; readonly rows: readonly Row[] }
  | { readonly status: 'failed'; readonly message: string }

type ShareMessage = { readonly text: string; readonly failed: boolean }

const ready = <Row>(rows: readonly Row[]): ShareRead<Row> => ({ status: 'ready', rows })
/**
 * The const assertion keeps the status a literal; as a plain string it wouldn't fit ShareRead.
 */
const failed = (answer: Answer | null) => ({ status: 'failed', message: shareFailure(answer) }) as const

/** Who has access to one place. `addable` is null for a space, `guests` wherever there can be none. */
export function useShareData({ kind, id }: PlaceTarget) {
  const [attempt, setAttempt] = useState(0)

  async function readMembers() {
    const answer = await vemra.tasks.members({ kind, id })
    return answer.status === 'ok' ? ready(answer.members) : failed(answer)
  }
  async function readAddable() {
    // Never called for a space, so whatever isn't a folder here is a list.
    const answer = await vemra.tasks.addable({ kind: kind === 'folder' ? kind : 'list', id })
    return answer.status === 'ok' ? ready(answer.people) : failed(answer)
  }
  async function readGuests() {
    const answer = await vemra.tasks.listGuests(id)
    // Null instead of a failure, so the dialog leaves out the guests section and offers no retry.
    if (answer.status === 'off') return null
    return answer.status === 'ok' ? ready(answer.guests) : failed(answer)
  }

  // Hooks must run in the same order on every render, so a read that doesn't apply to the kind is
  // passed as null instead of being skipped.
  const [members, setMembers] = useShareRead<ShareMember>(readMembers, attempt)
  const [addable] = useShareRead<SharePerson>(kind === 'space' ? null : readAddable, attempt)
  const [guests] = useShareRead<ShareGuest>(kind === 'list' ? readGuests : null, attempt)

  /** Until the members have been read again. */
  function showRole(userId: string, role: string) {
    const withRole = (member: ShareMember) => (member.userId === userId ? { ...member, role } : member)
    // Works on the rows held at that moment, not on those from when the change began, as a reload
    // may have replaced them. Without ready rows it changes nothing.
    setMembers((shown) => (shown?.status === 'ready' ? ready(shown.rows.map(withRole)) : shown))
  }
  return { members, addable, guests, showRole, reload: () => setAttempt((count) => count + 1) }
}

/** The last answer stays on screen until that of a new attempt arrives. */
function useShareRead<Row>(read: (() => Promise<ShareRead<Row> | null>) | null, attempt: number) {
  const [state, setState] = useState<ShareRead<Row> | null>(read && { status: 'loading' })
  // An effect event uses the read function of the latest render without making it a dependency.
  // That function is new on each render and would otherwise start a read every time.
  const start = useEffectEvent(() =>
    read?.().catch((error) => {
      console.error('tasks.share_read_failed', error)
      return failed(null)
    }),
  )
  // biome-ignore lint/correctness/useExhaustiveDependencies: each attempt reads again.
  useEffect(() => {
    // Each attempt has its own flag, so an answer that arrives after a newer attempt or after
    // unmounting is dropped and can't overwrite fresher rows.
    let isCurrent = true
    void start()?.then((answer) => isCurrent && setState(answer))
    return () => {
      isCurrent = false
    }
  }, [attempt])
  return [state, setState] as const
}

/** Sends one change at a time. Whatever its outcome, `reload` follows. */
export function useShareChange(reload: () => void, name?: string) {
  const [busy, setBusy] = useState(false)
  const [message, setMessage] = useState<ShareMessage | null>(null)
  const sayIfGone = useSayIfGone()
  const focusedBefore = useRef<Element | null>(null)

  // The control that started the change was disabled meanwhile, which took the focus from it.
  useEffect(() => {
    // The remembered control may be gone by now, such as the button of a removed row, hence the
    // check before it gets the focus.
    if (!busy && keyboardStillIn() && canTakeKeyboard(focusedBefore.current)) focusedBefore.current.focus()
  }, [busy])

  /** Says whether it was done. */
  async function run(send: () => Promise<Answer>, doneText = ''): Promise<boolean> {
    // Has to come before setBusy, which disables the control and so costs it the focus.
    if (!keyboardStillIn()) focusedBefore.current = document.activeElement
    beginUndoableChange()
    setBusy(true)
    setMessage(null)
    const answer = await send().catch((error) => {
      console.error('tasks.share_change_failed', error)
      return null
    })
    // Counts as done, since the person has the access that was asked for. A retry of several picks
    // can therefore get past those added the first time.
    const wasMember = answer?.status === 'already-member'
    const isDone = wasMember || answer?.status === 'ok'
    const text = wasMember ? SHARE_COPY.alreadyInternal : doneText
    setMessage(isDone ? { text, failed: false } : { text: shareFailure(answer), failed: true })
    if (!isDone) sayIfGone(shareFailure(answer), name)
    setBusy(false)
    // Follows a failure too, because a call that got no answer may still have been carried out. It
    // isn't awaited, so the controls are usable again while the reads run.
    reload()
    return isDone
  }

  return { busy, message, setMessage, run }
}
