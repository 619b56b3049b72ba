import { Button } from '../../shared/controls/button'
import { withSubject } from '../../shared/navigation/late-notes'
import { TASKS_COPY } from './tasks-copy'
import type { RefusedText } from './use-text-queue'

type RefusedTextsProps = {
  readonly refused: readonly RefusedText[]
  readonly onRetry: (refused: RefusedText) => void
}

/** The texts that were refused while the next one was being typed, each with its way to be sent again. */
export function RefusedTexts({ refused, onRetry }: RefusedTextsProps) {
  return refused.map((text) => (
    <p key={text.id} role="alert" className="min-w-0 truncate text-destructive type-caption">
      {withSubject(text.message, text.text)}{' '}
      <Button variant="link" onClick={() => onRetry(text)}>
        {TASKS_COPY.tryAgain}
      </Button>
    </p>
  ))
}
