/*
 * Draws a meeting's reminder in the notch, and the row that stands in when the card couldn't be
 * loaded. The reminder's buttons go through one `press` function bound to the card's key, so they
 * share a busy state and an error. Whether the card's look is 'soon' decides if guests and the
 * later reminder are offered, and how the join button is worded.
 */
import { CARD_COPY, guestsLine, reminderWhen, type ShownCard } from '../../../bridge/meetings/meeting-card'
import { localTime } from '../../../bridge/time/local-time'
import { cx } from '../../shared/cx'
import { useNow } from '../../shared/dates/use-now'
import { CallIcon } from '../../shared/icons/call-icon'
import { useCardPress } from '../../shared/meetings/use-card-press'
import { NOTCH_BUTTON, NOTCH_DISMISS_BUTTON, NOTCH_PRIMARY_BUTTON } from '../../shared/notch/notch-buttons'
import { NotchError } from '../../shared/notch/notch-pieces'
import { BODY, EndButtons, FAINT, TileRow, Title } from './notch-layout'

/**
 * Handed to useNow, whose value reminderWhen needs to keep its wording current while the card
 * stays up.
 */
const TICK_MS = 5_000

export function ReminderView({ card: { key, meeting, look, records } }: { card: ShownCard }) {
  const { busy, error, press } = useCardPress(key)
  const now = useNow(TICK_MS)
  const isSoon = look === 'soon'
  const title = meeting.title ?? CARD_COPY.untitled
  // False for a card that isn't 'soon', which leaves out the separator dot along with the names.
  const guests = isSoon && guestsLine(meeting.attendees.map(({ name }) => name))
  // Spread into the dismiss, remind and join buttons, so they are marked busy together. The
  // action's type is taken from `press` itself, so a name that it doesn't accept fails the type
  // check.
  const button = (action: Parameters<typeof press>[0]) => ({ 'aria-disabled': busy, onClick: () => press(action) })

  const dismiss = (
    <button
      type="button"
      aria-label={CARD_COPY.dismiss}
      title={CARD_COPY.dismiss}
      {...button('dismiss')}
      className={NOTCH_DISMISS_BUTTON}
    >
      <CallIcon name="x" className="size-4" />
    </button>
  )
  return (
    <section aria-label={title} className={BODY}>
      <TileRow app={meeting.platform} end={dismiss}>
        {/* Guests that don't fit wrap to a second line, which is hidden. */}
        <p className={cx(FAINT, 'flex h-lh flex-wrap gap-x-1 overflow-hidden')}>
          <span>{reminderWhen(look, meeting.startsAt, now)}</span>
          {guests && <span>· {guests}</span>}
        </p>
        <Title>{title}</Title>
      </TileRow>
      {records && <p className={FAINT}>{CARD_COPY.records}</p>}
      {error && <NotchError>{error}</NotchError>}
      <EndButtons>
        {isSoon && (
          <button type="button" {...button('remindAtStart')} className={NOTCH_BUTTON}>
            {CARD_COPY.remindAt(localTime(meeting.startsAt))}
          </button>
        )}
        <button type="button" {...button('join')} className={NOTCH_PRIMARY_BUTTON}>
          {isSoon ? CARD_COPY.join : CARD_COPY.joinNow}
        </button>
      </EndButtons>
    </section>
  )
}

/**
 * Without a card there is no key to press with, so the caller supplies `retry` and the tile gets
 * no app.
 */
export function ReminderFailedView({ retry }: { retry: () => void }) {
  const button = (
    <button type="button" onClick={retry} className={NOTCH_PRIMARY_BUTTON}>
      {CARD_COPY.tryAgain}
    </button>
  )
  return (
    <div className={BODY}>
      <TileRow app={null} end={button}>
        <p role="alert" className="font-semibold">
          {CARD_COPY.loadFailed}
        </p>
      </TileRow>
    </div>
  )
}
