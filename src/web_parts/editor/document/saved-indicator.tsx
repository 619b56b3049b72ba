/*
 * Turns the state of a document's saving into a single line of text. Tests run in a fixed order
 * and the first that holds decides, so a stopped save hides the milder states behind it. Problems
 * are rendered as alerts that stick to the bottom edge, progress as a plain paragraph.
 */
import { useMinuteClock } from '../../kit/use-minute-clock'
import type { SaveView } from './create-autosave'

export const CONFLICT_MESSAGE = 'Someone else edited this, so your changes aren’t being saved.'
const SAVE_LINE_COPY = {
  overCap: 'Over 200KB — trim before this can save.',
  saving: 'Saving…',
  dirty: 'Unsaved changes…',
  saved: (age: string) => `Saved ${age}`,
}

/** The save line. It is quiet until something is wrong: only then is it announced, and kept in sight in a long text. */
export function SavedIndicator({ dirty, saving, overCap, conflict, lastSavedISO, error }: SaveView) {
  useMinuteClock()
  // The editor's host looks for this test id, to know that saving has stopped.
  if (conflict) return <Problem testId="cortex-doc-conflict" text={CONFLICT_MESSAGE} />
  // With `overCap`, `error` and `dirty` all set, only the size is named: the order of these lines
  // is the order of importance.
  if (overCap) return <Problem testId="cortex-doc-overcap" text={SAVE_LINE_COPY.overCap} />
  if (error) return <Problem testId="cortex-doc-save-error" text={error} />
  if (saving) return <Progress testId="cortex-doc-saving" text={SAVE_LINE_COPY.saving} />
  if (dirty) return <Progress testId="cortex-doc-dirty" text={SAVE_LINE_COPY.dirty} />
  return <Progress testId="cortex-doc-saved" text={SAVE_LINE_COPY.saved(relativeAge(lastSavedISO))} />
}

function Problem({ testId, text }: { testId: string; text: string }) {
  return (
    <p role="alert" data-testid={testId} className="sticky bottom-0 bg-page py-3 text-destructive type-caption">
      {text}
    </p>
  )
}

function Progress({ testId, text }: { testId: string; text: string }) {
  return (
    <p data-testid={testId} className="py-3 text-muted tabular-nums type-caption">
      {text}
    </p>
  )
}

/**
 * Each unit is rounded down: 59 gives "59s ago", 119 gives "1m ago", 7 200 gives "2h ago". A time
 * ahead of this clock makes the seconds negative, which reads "just now".
 */
export function relativeAge(iso: string, now = Date.now()): string {
  const seconds = Math.floor((now - Date.parse(iso)) / 1_000)
  // An unreadable date gives NaN, which fails each comparison below and would end as "NaNd ago".
  if (Number.isNaN(seconds)) return ''
  if (seconds < 5) return 'just now'
  if (seconds < 60) return `${seconds}s ago`
  if (seconds < 3_600) return `${Math.floor(seconds / 60)}m ago`
  if (seconds < 86_400) return `${Math.floor(seconds / 3_600)}h ago`
  return `${Math.floor(seconds / 86_400)}d ago`
}
