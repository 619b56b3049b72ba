import { useId } from 'react'
import { RetryButton } from '../shared/controls/retry-button'
import { SettingRow } from '../shared/controls/setting-row'
import { useFocusCard } from './section'

/** In place of what could not be read. */
export function ReadFailed({ message, label, onRetry }: { message: string; label?: string; onRetry: () => void }) {
  const id = useId()
  const focusCard = useFocusCard()
  const words = (
    <span id={id} role="alert">
      {message}
    </span>
  )
  return (
    <SettingRow
      label={label ?? words}
      line={label && words}
      controls={
        <RetryButton
          aria-describedby={id}
          onClick={() => {
            focusCard()
            onRetry()
          }}
        />
      }
    />
  )
}
