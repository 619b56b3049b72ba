import { useEffect, useEffectEvent, useRef, useState } from 'react'
import { BRIEF_MAX_LENGTH } from '../../../bridge/tasks/brief'
import { describeWriteFailure } from '../../runtime/failures/describe-failure'
import { BRIEF_COPY } from '../brief-copy'
import type { SavedBrief } from '../brief-requests'
import { type HistoryTarget, useMarkRevisionsStale } from '../history/brief-revisions'
import { type DraftText, useBriefTeardownRescue } from './use-brief-teardown-rescue'

const AUTOSAVE_DELAY_MS = 1_500

export type BriefDraft = ReturnType<typeof useBriefDraft>

type Options = {
  readonly saveUrl: string
  readonly history: HistoryTarget
  readonly initialContent: string
  readonly canEdit: boolean
}

/** Sends a text. It gives null when it has dealt with a refusal itself, and throws for any other failure. */
type Send = (content: string) => Promise<SavedBrief | null>
type SaveOptions = { readonly context: string; readonly evenIfClean?: boolean }

/** A brief's text as typed and as saved, and the steps of a save that are the same for every kind of place. */
export function useBriefDraft({ saveUrl, history, initialContent, canEdit }: Options) {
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
export function useAutosave({ content, hasUnsentEdits, saving }: BriefDraft, save: () => void, isPaused: boolean) {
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
