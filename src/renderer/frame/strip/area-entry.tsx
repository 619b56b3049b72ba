/*
 * Draws one area's button in the strip, with its icon, label, count and recording dot. A click
 * navigates, while the arrival of the pointer or the focus only tells the caller that the area may
 * be opened next. The dot is hidden from screen readers, so the button's accessible name carries
 * the same state in words.
 */
import { inboxEntryName } from '../../inbox/count/count-text'
import { InboxPill } from '../../inbox/count/inbox-pill'
import { cx } from '../../shared/cx'
import { AreaIcon } from '../../shared/icons/area-icon'
import type { Area, AreaId } from '../../shared/navigation/areas'
import { STRIP_COPY } from './strip-copy'
import type { EntryAttributes } from './strip-entry'
import { STRIP_ENTRY_CLASS } from './strip-look'

/**
 * Follows the area's label in the accessible name, as in "Calls, recording paused". Resting has no
 * text here, because inboxEntryName then builds the name from the label and the count.
 */
const CALL_STATE_COPY = { recording: 'recording', paused: 'recording paused' }

type AreaEntryProps = {
  area: Area
  isCurrent: boolean
  /** Shown as a status dot. */
  state: 'resting' | 'recording' | 'paused'
  /** How much waits there. Only the inbox has one. */
  count: number | null
  onNavigate: (area: AreaId) => void
  onReach?: (area: AreaId) => void
  /**
   * Spread before the button's own props, so on a clash the button's own value wins.
   */
  attributes: EntryAttributes
}

export function AreaEntry({ area, isCurrent, state, count, onNavigate, onReach, attributes }: AreaEntryProps) {
  // Runs on pointer entry and again on focus, so one click can report the same area twice and
  // onReach has to bear repeats.
  const reach = () => !isCurrent && onReach?.(area.id)
  return (
    <button
      type="button"
      {...attributes}
      aria-current={isCurrent ? 'page' : undefined}
      aria-label={state === 'resting' ? inboxEntryName(area.label, count) : `${area.label}, ${CALL_STATE_COPY[state]}`}
      data-area={area.id}
      data-tip={STRIP_COPY.dragTitle(area.label)}
      className={cx(STRIP_ENTRY_CLASS, 'py-1.5')}
      onClick={() => onNavigate(area.id)}
      onPointerEnter={reach}
      onFocus={reach}
    >
      <span className="relative">
        <AreaIcon area={area.id} />
        <InboxPill count={count} placement="corner" />
        {state !== 'resting' && (
          <span
            aria-hidden
            className={cx(
              'absolute -top-0.5 -right-1.5 size-2 rounded-full',
              state === 'paused' ? 'bg-muted' : 'bg-live',
            )}
          />
        )}
      </span>
      {area.label}
    </button>
  )
}
