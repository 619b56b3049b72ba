/*
 * Renders the card for an upcoming meeting from state that arrives over the bridge, and sends the
 * user's presses back under the card's key. The root chooses between the card, a load error with a
 * retry, and nothing. Inside the card, one hook handles joining, reminding and dismissing, so its
 * `busy` and `error` hold for the whole card. The smaller parts draw what they are handed, except
 * that the header follows the clock by itself.
 */
import type { DesktopApi } from '../../bridge/contract'
import { CARD_COPY, type CardLook, cardBadge, guestsLine, type ShownCard } from '../../bridge/meetings/meeting-card'
import { MEETING_APP_LABELS, type UpcomingMeeting } from '../../bridge/meetings/upcoming-meeting'
import { localTime } from '../../bridge/time/local-time'
import { Button } from '../shared/controls/button'
import { CloseButton } from '../shared/controls/close-button'
import { holdPresses } from '../shared/controls/hold-presses'
import { Pill } from '../shared/controls/pill'
import { useNow } from '../shared/dates/use-now'
import { GuestInitials } from '../shared/faces/guest-stacks'
import { FormError } from '../shared/fields/form-error'
import { CallIcon } from '../shared/icons/call-icon'
import { PlatformLogo } from '../shared/icons/platform-logo'
import { VemraLogo } from '../shared/icons/vemra-logo'
import { useFitCard } from '../shared/layout/use-fit-card'
import { useCardPress } from '../shared/meetings/use-card-press'
import { meetingCardArea } from '../shared/reads/state-areas'
import { useRetryableRemoteState } from '../shared/reads/use-remote-state'

/**
 * The interval for the header's clock, in milliseconds. A longer one would let the badge lag
 * further behind the real time.
 */
const TICK_MS = 5_000
/**
 * Shared by the meeting card and the load error, so that both have the same frame.
 */
const CARD_CLASS = 'flex flex-col gap-3 rounded-dialog border border-border bg-elevated p-4 shadow-window'

/**
 * Defined outside the component so that `useFitCard` gets the same function on every render.
 */
const fitCard = (bridge: DesktopApi, height: number) => bridge.meetingCard.fitHeight(height)

/** The root of the meeting card's window. The window is transparent, and the padding holds the card's shadow. */
export function MeetingCardApp() {
  // A status other than "shown" or "error" leaves `main` empty but mounted, so the element that
  // `useFitCard` holds stays the same. The card's React key joins its own key and its look: when
  // "review soon" becomes "review now", the old card is unmounted along with its press state and
  // error. A change to the title alone keeps the key, and the card is just updated.
  const { view, retry } = useRetryableRemoteState(meetingCardArea)
  return (
    <main ref={useFitCard(fitCard, 'meeting_card.fit_failed')} className="select-none p-4">
      {view.status === 'shown' && <MeetingCard key={`${view.key} ${view.look}`} card={view} />}
      {view.status === 'error' && (
        <div className={CARD_CLASS}>
          <FormError>{CARD_COPY.loadFailed}</FormError>
          <Button variant="secondary" onClick={retry}>
            {CARD_COPY.tryAgain}
          </Button>
        </div>
      )}
    </main>
  )
}

/**
 * Its buttons keep the focus during a press, so that a failed one can be tried again by keyboard. At the meeting's start
 * it is mounted anew, with "Join now" where "Remind me" was.
 */
function MeetingCard({ card: { key, meeting, look, records } }: { card: ShownCard }) {
  // While any press is under way, all the buttons are marked with `aria-disabled` and not
  // `disabled`, because a disabled button can't keep the focus. The attribute is only an
  // announcement to assistive technology; by itself it doesn't stop a click from reaching `press`.
  const { busy, error, press } = useCardPress(key)
  return (
    <section ref={holdPresses} aria-label={meeting.title ?? CARD_COPY.untitled} className={CARD_CLASS}>
      <CardHeader look={look} startsAt={meeting.startsAt} disabled={busy} onDismiss={() => press('dismiss')} />
      <CardTitle meeting={meeting} />
      {look === 'soon' && <CardGuests meeting={meeting} />}
      {records && <RecordingLine />}
      {error && <FormError>{error}</FormError>}
      {look === 'soon' ? (
        <div className="mt-1 grid grid-cols-[1fr_auto] gap-2">
          <Button aria-disabled={busy} onClick={() => press('join')}>
            {CARD_COPY.join}
          </Button>
          <Button variant="secondary" aria-disabled={busy} onClick={() => press('remindAtStart')}>
            {CARD_COPY.remindAt(localTime(meeting.startsAt))}
          </Button>
        </div>
      ) : (
        <div className="mt-1 grid gap-2">
          <Button aria-disabled={busy} onClick={() => press('join')} className="h-11">
            {CARD_COPY.joinNow}
            <span aria-hidden>→</span>
          </Button>
          <p className="text-center type-caption text-muted">{CARD_COPY.closesOnJoin}</p>
        </div>
      )}
    </section>
  )
}

type CardHeaderProps = { look: CardLook; startsAt: string; disabled: boolean; onDismiss: () => void }

/**
 * Reads the clock here and not in `MeetingCard`, so that a tick redraws the header and leaves the
 * title, guests and buttons alone. The badge's text depends on the look, the start and the current
 * time, while the pill's colour depends on the look alone: gray for "soon", green otherwise.
 */
function CardHeader({ look, startsAt, disabled, onDismiss }: CardHeaderProps) {
  const now = useNow(TICK_MS)
  return (
    <div className="flex min-h-6 items-center gap-3">
      <VemraLogo size="xs" />
      <Pill tone={look === 'soon' ? 'gray' : 'green'}>
        <span aria-hidden className="size-2 shrink-0 rounded-full bg-accent" />
        <span className="tabular-nums">{cardBadge(look, startsAt, now)}</span>
      </Pill>
      <CloseButton
        label={CARD_COPY.dismiss}
        aria-disabled={disabled}
        onClose={onDismiss}
        className="-my-1 ms-auto -me-2"
      />
    </div>
  )
}

function CardTitle({ meeting: { title, startsAt, endsAt, platform } }: { meeting: UpcomingMeeting }) {
  // Null gets the fallback wording, as in the section's label. An empty title would be kept,
  // because `??` replaces only null and undefined.
  const shownTitle = title ?? CARD_COPY.untitled
  return (
    <div>
      {/* The system's tooltip, because ours would be cut off by this small window. */}
      <h1 dir="auto" title={shownTitle} className="line-clamp-2 type-title wrap-anywhere">
        {shownTitle}
      </h1>
      <p className="mt-0.5 flex items-center gap-1.5 text-secondary">
        <span className="shrink-0 tabular-nums">
          <time dateTime={startsAt}>{localTime(startsAt)}</time> – <time dateTime={endsAt}>{localTime(endsAt)}</time>
        </span>
        <span aria-hidden>·</span>
        <PlatformLogo source={platform} className="size-4 shrink-0" />
        <span className="truncate">{MEETING_APP_LABELS[platform]}</span>
      </p>
    </div>
  )
}

function CardGuests({ meeting: { attendees } }: { meeting: UpcomingMeeting }) {
  // Without a line of names the whole row goes, initials included. The initials are hidden from
  // screen readers, so the line is the part that they read.
  const line = guestsLine(attendees.map(({ name }) => name))
  if (!line) return null
  return (
    <div className="flex items-center gap-2 text-secondary">
      <span aria-hidden className="flex">
        <GuestInitials guests={attendees} />
      </span>
      <p dir="auto" className="truncate">
        {line}
      </p>
    </div>
  )
}

/**
 * Depends on the card's `records` flag and not on its look, so it can appear both before and at
 * the start.
 */
function RecordingLine() {
  return (
    <p className="flex items-center gap-2 text-secondary">
      <CallIcon name="audioLines" className="size-4 shrink-0" />
      {CARD_COPY.records}
    </p>
  )
}
