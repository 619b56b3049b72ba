/*
 * Shows whether a recording runs or is paused, as a pill with a dot and a word. The dot is hidden
 * from screen readers, so the word carries the state.
 */
import { Pill } from '../controls/pill'
import { cx } from '../cx'

const BADGE_COPY = { recording: 'Recording', paused: 'Paused' }

export function RecordingBadge({ paused }: { readonly paused: boolean }) {
  return (
    <Pill tone={paused ? 'gray' : 'red'}>
      <RecordingDot paused={paused} />
      {paused ? BADGE_COPY.paused : BADGE_COPY.recording}
    </Pill>
  )
}

export function RecordingDot({ paused = false }: { readonly paused?: boolean }) {
  return <span aria-hidden className={cx('size-2 shrink-0 rounded-full', paused ? 'bg-muted' : 'bg-live')} />
}
