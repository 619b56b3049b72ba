import { useEffect, useEffectEvent, useRef, useState, useSyncExternalStore } from 'react'
import { BRIEF_MAX_LENGTH } from '../../../bridge/tasks/brief'
import { keptBrief, keptTexts } from '../../../renderer/shared/kept-text/kept-briefs'
import { describeWriteFailure } from '../../runtime/failures/describe-failure'
import { BRIEF_COPY } from '../brief-copy'
import type { SavedBrief } from '../brief-requests'
import { type HistoryTarget, useMarkRevisionsStale } from '../history/brief-revisions'
import { type DraftText, useBriefTeardownRescue } from './use-brief-teardown-rescue'
import type { BriefVersionFence } from './use-brief-version-fence'

const AUTOSAVE_DELAY_MS = 1_500

export type BriefDraft = ReturnType<typeof useBriefDraft>

type Options = {
  readonly saveUrl: string
  readonly history: HistoryTarget
  readonly initialContent: string
  readonly canEdit: boolean
  readonly fence: BriefVersionFence
}

/** Sends a text. It gives null when it has dealt with a refusal itself, and throws for any other failure. */
type Send = (content: string) => Promise<SavedBrief | null>
type SaveOptions = { readonly context: string; readonly evenIfClean?: boolean }

/** A brief's text as typed and as saved, and the steps of a save that are the same for every kind of place. */
export function useBriefDraft({ saveUrl, history, initialContent, canEdit, fence }: Options) {
  const [text, setText] = useState(() => draftText(initialContent, initialContent))
  const [saving, setSaving] = useState(false)
  const [error, setError] = useState<string | null>(null)
  const [hasUnsentEdits, setHasUnsentEdits] = useState(false)
  const latest = useRef(text)
  const hasLeft = useHasUnmounted()
  const markRevisionsStale = useMarkRevisionsStale(history)
  const now = () => latest.current
  const { inFlightRef } = useBriefTeardownRescue({ saveUrl, enabled: canEdit, state: text, latest: now })

  function change(content: string, savedContent: string) {
    latest.current = draftText(content, savedContent)
    setText(latest.current)
  }

  function noteConfirmed(brief: SavedBrief) {
    change(now().content, brief.contentMarkdown)
    markRevisionsStale()
  }

  const kept = () => keptBrief({ kind: history.kind, placeId: history.parentId })
  const isPaused = useSyncExternalStore(keptTexts.subscribe, () => kept().pausedSince !== null || kept().replaced)
  // "Keep mine" in the kept text's notice saves without this editor, which then goes on from that text.
  const followQueue = useEffectEvent(() => {
    const { ownSaved, confirmed } = kept()
    if (ownSaved === null || !confirmed || ownSaved === now().savedContent) return
    noteConfirmed(confirmed)
    fence.adoptVersion(confirmed.lastEditedAt)
  })
  useEffect(() => keptTexts.subscribe(() => followQueue()), [])

  /** A save while one is out is dropped. `useAutosave` starts another for what was typed meanwhile. */
  async function save(send: Send, { context, evenIfClean = false }: SaveOptions): Promise<void> {
    const { content, savedContent, overCap } = now()
    if (!canEdit || overCap || inFlightRef.current || (content === savedContent && !evenIfClean)) return
    setSaving(true)
    setError(null)
    setHasUnsentEdits(false)
    inFlightRef.current = send(content).catch((failure) => {
      setError(describeWriteFailure(BRIEF_COPY.saveFailed, BRIEF_COPY.maybeSaved, failure, { context }))
      return null
    })
    const brief = await inFlightRef.current
    if (brief) noteConfirmed(brief)
    inFlightRef.current = null
    setSaving(false)
  }

  return {
    ...text,
    isDirty: text.content !== text.savedContent,
    saving,
    error,
    hasUnsentEdits,
    /** Nothing is sent until the person has chosen between their version and a newer one. */
    isPaused,
    /** The text as it is now, for code that runs after an answer. */
    now,
    hasLeft,
    markRevisionsStale,
    save,

    edit(markdown: string): void {
      change(markdown, now().savedContent)
      setHasUnsentEdits(true)
    },

    /** Takes a text that the server holds in place of the typed one. */
    replaceWith({ contentMarkdown }: SavedBrief): void {
      change(contentMarkdown, contentMarkdown)
      setError(null)
    },
  }
}

/** Saves a moment after the last edit. A failed save isn't repeated until the next edit. */
export function useAutosave({ content, hasUnsentEdits, saving, isPaused }: BriefDraft, save: () => void) {
  const onDue = useEffectEvent(save)
  const waitingText = hasUnsentEdits && !saving && !isPaused ? content : null
  useEffect(() => {
    if (waitingText === null) return
    const timer = setTimeout(() => onDue(), AUTOSAVE_DELAY_MS)
    return () => clearTimeout(timer)
  }, [waitingText])
}

function draftText(content: string, savedContent: string): DraftText {
  return { content, savedContent, overCap: content.length > BRIEF_MAX_LENGTH }
}

function useHasUnmounted(): () => boolean {
  const hasUnmounted = useRef(false)
  useEffect(() => {
    hasUnmounted.current = false
    return () => {
      hasUnmounted.current = true
    }
  }, [])
  return () => hasUnmounted.current
}
