/*
 * Keeps the state of sending a notetaker in one store, which components read through context. The
 * link set by `changeLink` is parsed on each render to look up its calendar title; `submit` parses
 * it again, waits for the bridge, turns the answer into an `Outcome` and writes that to the form.
 * What components report through `setPanelShown` and `setNoticeShown` decides whether a failure is
 * also told as a late note. A change of workspace empties the form and raises `generation`, by
 * which a send under way can tell that the form is no longer its own.
 */
import { createContext, type ReactNode, useContext, useEffect, useRef, useState } from 'react'
import { type MeetingLinkProblem, parseMeetingLink } from '../../../bridge/calls/parse-meeting-link'
import type { DesktopApi } from '../../../bridge/contract'
import { cutText } from '../../../bridge/cut-text'
import { lateNoteFromHere, withSubject } from '../../shared/navigation/late-notes'
import { useWorkspaceChange } from '../../shared/workspace/use-workspace-change'
import { useWorkspaces, workspaceToRead } from '../../shared/workspace/use-workspaces'
import { type Rejected, settle, unanswered } from '../../shared/writes/settle'
import { MEETING_LINK_MESSAGES, RECORD_CALL_COPY, recordCallStarted } from './record-call-copy'

const RECORD_CALL_TITLE_DEBOUNCE_MS = 300
const RECORD_CALL_TITLE_MAX_LENGTH = 200
/** After these refusals the list has nothing new to show. */
const LEAVES_LIST_AS_IT_IS = new Set(['try-again', 'signed-out', 'not-configured'])

/** Why the last send didn't start. */
type Problem =
  | { readonly kind: 'link-error'; readonly reason: MeetingLinkProblem }
  | { readonly kind: 'scheduled'; readonly callSessionId: string }
  | { readonly kind: 'recording' }
  | { readonly kind: 'failed'; readonly text: string; readonly reread: boolean }
type Outcome = Problem | { readonly kind: 'started'; readonly title: string | null }
type Form = {
  readonly link: string
  readonly problem: Problem | null
  /** A send failed while its panel was not on screen. */
  readonly notSent: boolean
  readonly notice: { readonly key: number; readonly text: string } | null
}
export type SendNotetakerStore = ReturnType<typeof useSendNotetaker>

const EMPTY_FORM: Form = { link: '', problem: null, notSent: false, notice: null }
/**
 * Null stands for a missing provider, which useSendNotetakerStore turns into an error.
 */
const SendNotetakerContext = createContext<SendNotetakerStore | null>(null)

/** Stands above every area, so that a send finishes and is reported when the person has left the calls page. */
export function SendNotetakerProvider({ children }: { readonly children: ReactNode }) {
  return <SendNotetakerContext value={useSendNotetaker()}>{children}</SendNotetakerContext>
}

export function useSendNotetakerStore(): SendNotetakerStore {
  const store = useContext(SendNotetakerContext)
  if (!store) throw new Error('Sending the notetaker needs a SendNotetakerProvider.')
  return store
}

function useSendNotetaker() {
  const workspace = workspaceToRead(useWorkspaces())
  const [form, setForm] = useState(EMPTY_FORM)
  const [sending, setSending] = useState(false)
  const [starts, setStarts] = useState(0)
  const [listChanges, setListChanges] = useState(0)
  const [titles, setTitles] = useState(() => new Map<string, string | null>())
  const calendarTitle = useRecordCallTitle(form.link, titles)
  // `submit` goes on after an await, where the state it closed over is that of an older render.
  // These flags sit in a ref, so it reads their present values, and changing them renders nothing.
  const flags = useRef({ isSending: false, isPanelShown: false, isNoticeShown: false, generation: 0 }).current
  const change = (fields: Partial<Form>) => setForm((before) => ({ ...before, ...fields }))

  // A send under way isn't cancelled, and `isSending` stays set until its answer comes. The titles
  // get a new Map instead of being cleared, so a lookup still running writes its title to the old
  // one.
  useWorkspaceChange(workspace, () => {
    flags.generation += 1
    setForm(EMPTY_FORM)
    setTitles(new Map())
  })

  async function submit() {
    // The ref is checked, not `sending`: a second press before the next render would still see the
    // old state and send twice.
    if (flags.isSending || form.link.trim() === '') return
    const link = parseMeetingLink(form.link)
    change({ problem: link.ok ? null : { kind: 'link-error', reason: link.reason } })
    if (!link.ok) return
    const { generation } = flags
    flags.isSending = true
    setSending(true)
    const say = lateNoteFromHere()
    // Without a calendar title the request has no `title` key at all.
    const request = { meetingUrl: form.link, ...(calendarTitle && { title: calendarTitle }) }
    const outcome = recordCallOutcome(await settle('calls.record_call_failed', vemra.calls.recordCall(request)))
    flags.isSending = false
    setSending(false)

    // This comes before the generation check, so the count also grows for a send whose workspace
    // has been left. A failure counts too if the call may exist in spite of it.
    if (outcome.kind === 'started' || (outcome.kind === 'failed' && outcome.reread))
      setListChanges((count) => count + 1)
    // After a change of workspace nothing of this send can be seen, even with the panel open, so
    // its failure has to go into a late note.
    const isSeen = generation === flags.generation && (flags.isPanelShown || flags.isNoticeShown)
    const failure = failureText(outcome)
    if (!isSeen && failure) say(withSubject(failure, calendarTitle ?? link.key))
    if (generation !== flags.generation) return
    // The problem stays in the form for the next opening of the panel; `notSent` lets the notice
    // point there meanwhile.
    if (outcome.kind !== 'started') return change({ problem: outcome, notSent: !flags.isPanelShown })
    // One send runs at a time, so `starts` hasn't moved since this one began. The new count closes
    // the panel and serves as the notice's key.
    setStarts(starts + 1)
    setForm({ ...EMPTY_FORM, notice: { key: starts + 1, text: recordCallStarted(outcome.title) } })
  }

  return {
    ...form,
    calendarTitle,
    sending,
    starts,
    /** Grows with each send after which the calls list has to be read again. */
    listChanges,
    submit: () => void submit(),
    changeLink: (link: string) => change({ link, problem: null }),
    markRead: () => change({ notSent: false }),
    clearNotice: () => change({ notice: null }),
    setPanelShown(isShown: boolean) {
      flags.isPanelShown = isShown
    },
    setNoticeShown(isShown: boolean) {
      flags.isNoticeShown = isShown
    },
  }
}

/**
 * Statuses with a wording of their own are picked out first; the rest, a rejected call included,
 * become 'failed'. For example, 'try-again' gives `reread: false`, while 'unavailable' gives
 * `reread: true`.
 */
function recordCallOutcome(answer: Awaited<ReturnType<DesktopApi['calls']['recordCall']>> | Rejected): Outcome {
  const { status } = answer
  if (status === 'started') return { kind: 'started', title: answer.title }
  if (status !== 'rejected') console.warn('calls.record_call_refused', { status })
  if (status === 'unsupported-platform') return { kind: 'link-error', reason: 'unsupported_platform' }
  if (status === 'missing-meeting-code') return { kind: 'link-error', reason: 'missing_meeting_code' }
  if (status === 'already-scheduled') return { kind: 'scheduled', callSessionId: answer.callSessionId }
  if (status === 'already-recording') return { kind: 'recording' }
  const text = unanswered(answer) ? RECORD_CALL_COPY.mayNotHaveSent : RECORD_CALL_COPY.failed
  return { kind: 'failed', text, reread: !LEAVES_LIST_AS_IT_IS.has(status) }
}

/** Null if the notetaker is on its way, or there already. */
function failureText(outcome: Outcome): string | null {
  if (outcome.kind === 'failed') return outcome.text
  return outcome.kind === 'link-error' ? MEETING_LINK_MESSAGES[outcome.reason] : null
}

/** The calendar's title for the typed link. Each meeting is looked up once for each `cache`, unless that fails. */
function useRecordCallTitle(typed: string, cache: Map<string, string | null>): string | null {
  const link = parseMeetingLink(typed)
  // The lookup goes by the parsed key, so different texts with the same key share one cache entry.
  const lookupLink = link.ok ? `https://${link.key}` : null
  // The count itself is never read. Setting it forces a render, which writing to the Map doesn't.
  const [, setLookups] = useState(0)

  useEffect(() => {
    // `has`, not `get`: a stored null means that the meeting has no title, and that needn't be
    // asked again.
    if (lookupLink === null || cache.has(lookupLink)) return
    const timer = setTimeout(async () => {
      const title = await titleFor(lookupLink)
      // A failed lookup leaves no entry, so the link is asked about again when the effect next
      // runs for it.
      if (title !== undefined) cache.set(lookupLink, title)
      setLookups((count) => count + 1) // Renders what the cache now holds.
    }, RECORD_CALL_TITLE_DEBOUNCE_MS)
    // This stops a lookup that hasn't begun. One already sent still ends up under its own link, so
    // it can't show as the title of a newer one.
    return () => clearTimeout(timer)
  }, [lookupLink, cache])

  return (lookupLink && cache.get(lookupLink)) || null
}

/** Undefined when the lookup failed. */
async function titleFor(link: string): Promise<string | null | undefined> {
  try {
    const answer = await vemra.calls.recordCallTitle(link)
    // A title that is missing or only spaces becomes null, so it is cached as "none".
    if (answer.status === 'ok') return cutText(answer.title?.trim() ?? '', RECORD_CALL_TITLE_MAX_LENGTH) || null
    console.warn('calls.record_call_title_refused', { status: answer.status })
  } catch {
    console.warn('calls.record_call_title_failed')
  }
  return undefined
}
