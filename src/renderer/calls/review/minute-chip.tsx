import { cx } from '../../shared/cx'
import { CallsMockIcon } from '../../shared/icons/calls-mock-icon'
import type { Moments } from '../transcript/use-call-transcript'
import { minuteLabel } from './review-copy'
import type { ItemMoment } from './review-items'

type Props = {
  readonly moment: ItemMoment
  readonly moments: Moments
  /** Inside a sentence, where it must not push the lines apart. */
  readonly inline?: boolean
}

/** Takes the recording, or else the transcript, to a moment of the call. */
export function MinuteChip({ moment: { startMs, label }, moments, inline = false }: Props) {
  const { recordingSeekable, onJump, onShowInTranscript } = moments
  return (
    <button
      type="button"
      aria-label={minuteLabel(label, recordingSeekable)}
      onClick={() => (recordingSeekable ? onJump : onShowInTranscript)(startMs)}
      className={cx(
        'touch-target inline-flex shrink-0 items-center gap-1 rounded-full type-caption tabular-nums transition-colors duration-80',
        inline
          ? 'tone-green h-5 px-1.5 hover:text-primary'
          : 'h-6 px-2 text-secondary hover:bg-selected hover:text-primary',
      )}
    >
      {!inline && <CallsMockIcon name="play" className="size-2.5 fill-current" />}
      {label}
    </button>
  )
}
