import { useId } from 'react'
import { Button } from '../shared/controls/button'
import { SettingRow } from '../shared/controls/setting-row'
import { useFocusCard } from './section'

const TRY_AGAIN = 'Try again'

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
        <Button
          variant="secondary"
          size="bar"
          aria-describedby={id}
          onClick={() => {
            focusCard()
            onRetry()
          }}
        >
          {TRY_AGAIN}
        </Button>
      }
    />
  )
}
