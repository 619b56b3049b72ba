/*
 * Copies a text to the clipboard and reports the outcome beside the button, in a status region
 * that stays mounted so that screen readers announce the change.
 */
import { useState } from 'react'
import { Button } from '../controls/button'
import { writeToClipboard } from '../write-to-clipboard'
import { KEPT_TEXT_COPY } from './kept-text-copy'

const COPY = KEPT_TEXT_COPY.notice

export function CopyTextButton({ text }: { text: string }) {
  // The outcome remembers which text it is about. If `text` changes from "a" to "b", even while
  // "a" is being copied, the message about "a" isn't shown for "b".
  const [outcome, setOutcome] = useState<{ readonly text: string; readonly message: string } | null>(null)

  async function copy() {
    try {
      await writeToClipboard(text)
      setOutcome({ text, message: COPY.copied })
    } catch (error) {
      console.error('tasks.brief_copy_failed', error)
      setOutcome({ text, message: COPY.copyFailed })
    }
  }

  return (
    <span className="inline-flex items-center">
      <Button variant="secondary" size="small" onClick={() => void copy()}>
        {COPY.copy}
      </Button>
      <span role="status" className="text-secondary type-caption not-empty:ms-2">
        {outcome?.text === text && outcome.message}
      </span>
    </span>
  )
}
