/*
 * Renders the sentence from `botLiveWords` as a focusable status line, with a dot while recording
 * or paused. The line's ref comes from the stop controls, which can therefore move focus here.
 */
import { cx } from '../../../shared/cx'
import { botLiveWords } from './bot-copy'
import type { BotView } from './shown-bot'
import { useFocusLost } from './use-bot-focus'
import type { BotStop } from './use-bot-stop'

/** The notetaker's current status. */
export function BotLiveStatus({ view, stop }: { readonly view: BotView; readonly stop: BotStop }) {
  const { sentence, reason, isWarning } = botLiveWords(view)
  // Used for the dot alone. After a leave for a pause the state may still say "paused", and a dot
  // would suggest the notetaker is present; `data-live-state` keeps the state as reported.
  const state = view.kind === 'state' && !view.leftForPause ? view.state : null
  const line = stop.focusTargets.status
  useFocusLost(line, stop.focusAfterStop)
  return (
    <p
      ref={line}
      role="status"
      tabIndex={-1}
      data-live-state={view.kind === 'state' ? view.state : view.kind}
      data-tip={reason ? `${sentence}. ${reason}` : sentence}
      data-tip-cut
      className={cx('min-w-0 truncate type-strong', isWarning && 'text-warning')}
    >
      {(state === 'recording' || state === 'paused') && (
        <span
          aria-hidden
          className={cx(
            'mr-2 inline-block size-2 rounded-full align-middle',
            state === 'paused' ? 'bg-muted' : 'bg-live',
          )}
        />
      )}
      {sentence}
      {reason && <span className="font-normal"> · {reason}</span>}
    </p>
  )
}
