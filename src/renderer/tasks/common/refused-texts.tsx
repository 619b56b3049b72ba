import { cutText } from '../../../bridge/cut-text'
import { Button } from '../../shared/controls/button'
import { withSubject } from '../../shared/navigation/late-notes'
import { UNSENT_TEXT_ATTRIBUTE } from '../../shared/unsent/unsent-text'
import { TASKS_COPY } from './tasks-copy'
import type { RefusedText } from './use-text-queue'

/** Of a long text only the beginning stands beside a reason, which needs the room. */
const SUBJECT_MAX = 24

type RefusedTextsProps = {
  readonly refused: readonly RefusedText[]
  readonly onRetry: (refused: RefusedText) => void
}

/** The texts that were refused, each with its way to be sent again. They go beside their box. */
export function RefusedTexts({ refused, onRetry }: RefusedTextsProps) {
  return refused.map((refusal) => {
    const { id, text, message } = refusal
    const subject = message && text.length > SUBJECT_MAX ? `${cutText(text, SUBJECT_MAX)}…` : text
    return (
      <p
        key={id}
        ref={scrollIntoView}
        role="alert"
        {...{ [UNSENT_TEXT_ATTRIBUTE]: '' }}
        className="flex min-w-0 items-center gap-2 text-destructive type-caption"
      >
        <span data-tip={withSubject(message, text)} className="line-clamp-2">
          {withSubject(message, subject)}
        </span>
        <Button variant="link" onClick={() => onRetry(refusal)}>
          {TASKS_COPY.tryAgain}
        </Button>
      </p>
    )
  })
}

/** Only for somebody who is still at the box. For anybody else the rows would move. */
function scrollIntoView(line: HTMLElement | null) {
  if (line?.parentElement?.contains(document.activeElement)) line.scrollIntoView?.({ block: 'nearest' })
}
