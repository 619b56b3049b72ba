/*
 * Draws a setting row for a read that failed, with the message as an alert that also describes the
 * retry button.
 */
import { type ReactNode, useId } from 'react'
import { RetryButton } from '../shared/controls/retry-button'
import { SettingRow } from '../shared/controls/setting-row'
import { useFocusCard } from './section'

/** The error row for a failed read, with a retry button. */
export function ReadFailed({ message, label, onRetry }: { message: string; label?: ReactNode; onRetry: () => void }) {
  const id = useId()
  const focusCard = useFocusCard()
  const alert = (
    <span id={id} role="alert">
      {message}
    </span>
  )
  return (
    <SettingRow
      label={label ?? alert}
      line={label ? alert : null}
      controls={
        <RetryButton
          aria-describedby={id}
          onClick={() => {
            // The focus moves first, because the retry may take this row away together with the
            // button that holds it.
            focusCard()
            onRetry()
          }}
        />
      }
    />
  )
}
