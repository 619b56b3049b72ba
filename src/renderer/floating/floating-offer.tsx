// The cards about a call that isn't being recorded. The offer window and the full window both show them.
import type { ReactNode } from 'react'
import { callAppLabel } from '../../bridge/recorder/call-name'
import { CALL_DETECTED_COPY } from '../../bridge/recorder/recorder-copy'
import type { OfferState, RecorderMeeting } from '../../bridge/recorder/recorder-state'
import { MINUTE_MS } from '../../bridge/time/time-units'
import { Button } from '../shared/controls/button'
import { CloseButton } from '../shared/controls/close-button'
import { useNow } from '../shared/dates/use-now'
import { FormError } from '../shared/fields/form-error'
import { CallIcon } from '../shared/icons/call-icon'
import { RecordingDot } from '../shared/recorder/recording-badge'
import { useCallAnswer } from '../shared/recorder/use-recording-actions'
import { type CloseRequest, closingOf, OfferCard } from './offer-card'
import type { OpenRequest } from './window-requests'

/**
 * Passed to `useNow` as its step. It is much shorter than the minutes that `startedAgo` counts in,
 * so that the line doesn't lag far behind when a minute turns.
 */
const STARTED_AGO_STEP_MS = 5_000

const OFFER_COPY = {
  preparing: 'Getting ready to record…',
  pickWorkspace: 'Choose a workspace in Vemra to record this call.',
  failed: "Couldn't record",
  notRecorded: 'Not recording',
}
/**
 * `startedAgo` picks one of these from whole minutes, rounded down.
 */
const CALL_DETECTED_LINE_COPY = {
  justNow: 'Started just now',
  // Gets 1 to 59, because less than a minute is "just now" and 60 already counts as an hour.
  minutesAgo: (minutes: number) => `Started ${minutes} min ago`,
  // Gets whole hours from 1 up: 119 minutes still read "Started 1 h ago".
  hoursAgo: (hours: number) => `Started ${hours} h ago`,
}
const NOTETAKER_CARD_COPY = {
  heading: 'Already being recorded',
  oneSummary: 'One recording is enough for a summary.',
  keep: 'Keep it that way',
  recordAnyway: 'Record anyway',
}

/**
 * `Extract` tests each member of the union by itself, so `StateOf<'skipped' | 'failed'>` gives
 * both variants, and `OutcomeCard` can read the fields that they share.
 */
type StateOf<Status> = Extract<OfferState, { status: Status }>
type Requests = { readonly openVemra: OpenRequest; readonly closeCard: CloseRequest }

/**
 * Picks one card by status. The order of the checks matters, because the two for `skipped`
 * overlap. The cards that answer a call are keyed by its id: a new call mounts a new card, so that
 * the busy flag and the error of `useCallAnswer` don't pass from one call to the next.
 */
export function FloatingOffer({ state, ...requests }: Requests & { state: OfferState }) {
  if (state.status === 'call-detected') {
    // Only the error of `closeCard` is handed on, since this card brings its own close button,
    // which dismisses the call instead of just closing the window.
    return <CallDetectedCard key={state.meeting.id} state={state} closeError={requests.closeCard.error} />
  }
  // Must come before the general check for `skipped`, which would also match and show the plain
  // outcome.
  if (state.status === 'skipped' && state.notetaker) {
    // `notetaker` is passed again after the spread because the check above narrows that one
    // property, not the type of `state` as a whole.
    return <NotetakerCard key={state.meeting.id} {...state} notetaker={state.notetaker} {...requests} />
  }
  if (state.status === 'skipped' || state.status === 'failed') {
    return <OutcomeCard key={state.meeting.id} state={state} {...requests} />
  }
  const closing = closingOf(requests.closeCard)
  // Whatever gets this far without being `preparing`, such as `needs-workspace`, has no call to
  // show. The missing meeting is also what brings in the line about choosing a workspace.
  const meeting = state.status === 'preparing' ? state.meeting : undefined
  return (
    <OfferCard
      heading={CALL_DETECTED_COPY.title}
      close={closing.button}
      meeting={meeting}
      subLine={<output>{OFFER_COPY.preparing}</output>}
    >
      {!meeting && <p>{OFFER_COPY.pickWorkspace}</p>}
      <OpenVemraError openVemra={requests.openVemra} />
      {closing.error}
      <ButtonRow>
        <OpenVemraButton openVemra={requests.openVemra} only />
      </ButtonRow>
    </OfferCard>
  )
}

/**
 * The cross and the second button both send `dismiss`, so there is no way to close this card from
 * within it without answering the call. The answer's error and the window's close error come from
 * different requests and can show together.
 */
function CallDetectedCard({ state, closeError }: { state: StateOf<'call-detected'>; closeError: string | null }) {
  const { busy, error, run } = useCallAnswer(state.meeting)
  const now = useNow(STARTED_AGO_STEP_MS)
  const { title, ask, record, notNow } = CALL_DETECTED_COPY
  const close = (
    <CloseButton label={notNow} aria-disabled={busy} onClose={() => run('dismiss')} className="-my-1 ms-auto -me-2" />
  )
  return (
    <OfferCard heading={title} close={close} meeting={state.meeting} subLine={startedAgo(state.noticedAt, now)}>
      <p>{ask}</p>
      {error && <FormError>{error}</FormError>}
      {closeError && <FormError>{closeError}</FormError>}
      <ButtonRow>
        <RecordButton label={record} disabled={busy} onPress={() => run('record')} />
        <Button variant="secondary" aria-disabled={busy} onClick={() => run('dismiss')}>
          {notNow}
        </Button>
      </ButtonRow>
    </OfferCard>
  )
}

/**
 * Rounds down twice. 125 minutes are 60 or more, so 125 / 60 gives "Started 2 h ago"; 59 minutes
 * and 59 seconds give "Started 59 min ago". A start slightly ahead of this clock makes the minutes
 * negative, which falls through to "Started just now", as does a date that can't be parsed, since
 * comparisons with NaN are false.
 */
function startedAgo(startedAt: string, now: number): string {
  const minutes = Math.floor((now - Date.parse(startedAt)) / MINUTE_MS)
  if (minutes >= 60) return CALL_DETECTED_LINE_COPY.hoursAgo(Math.floor(minutes / 60))
  return minutes >= 1 ? CALL_DETECTED_LINE_COPY.minutesAgo(minutes) : CALL_DETECTED_LINE_COPY.justNow
}

type NotetakerCardProps = Requests & {
  meeting: RecorderMeeting
  message: string
  notetaker: { readonly canRecordAnyway: boolean }
}

/**
 * `canRecordAnyway` decides both the text and the buttons. If it is true, the message gets the
 * extra sentence and there is a choice: keeping things as they are only closes the card through
 * `closeCard` and sends no answer, while recording goes through `run`. If it is false, all that is
 * left is to open Vemra.
 */
function NotetakerCard({ meeting, message, notetaker, openVemra, closeCard }: NotetakerCardProps) {
  const { busy, error, run } = useCallAnswer(meeting)
  const closing = closingOf(closeCard)
  const { heading, oneSummary, keep, recordAnyway } = NOTETAKER_CARD_COPY
  return (
    <OfferCard
      heading={heading}
      tone="warning"
      close={closing.button}
      meeting={meeting}
      subLine={callAppLabel(meeting)}
    >
      <div role="status" className="flex gap-2 rounded-card px-3 py-2 tone-amber">
        <CallIcon name="user" className="mt-0.5 size-4 shrink-0" />
        <p className="wrap-anywhere">{notetaker.canRecordAnyway ? `${message} ${oneSummary}` : message}</p>
      </div>
      {error && <FormError>{error}</FormError>}
      <OpenVemraError openVemra={openVemra} />
      {closing.error}
      <ButtonRow>
        {notetaker.canRecordAnyway ? (
          <>
            <Button variant="secondary" disabled={busy} onClick={closeCard.onClose}>
              {keep}
            </Button>
            <RecordButton label={recordAnyway} disabled={busy} onPress={() => run('recordAnyway')} />
          </>
        ) : (
          <OpenVemraButton openVemra={openVemra} only />
        )}
      </ButtonRow>
    </OfferCard>
  )
}

/**
 * `canRecord` moves three things together: the question, the record button and the weight of the
 * other button, which becomes the main one when it stands alone.
 */
function OutcomeCard({ state, openVemra, closeCard }: Requests & { state: StateOf<'skipped' | 'failed'> }) {
  const { meeting, message, canRecord } = state
  const { busy, error, run } = useCallAnswer(meeting, true)
  const closing = closingOf(closeCard)
  // A failure is shown as an error and a skipped call as plain text. `as const` keeps each `tone`
  // a literal; without it the type would widen to `string`.
  const look =
    state.status === 'failed'
      ? ({ heading: OFFER_COPY.failed, tone: 'failed', subLine: <FormError>{message}</FormError> } as const)
      : ({ heading: OFFER_COPY.notRecorded, tone: 'quiet', subLine: message } as const)
  return (
    <OfferCard {...look} close={closing.button} meeting={meeting}>
      {canRecord && <p>{CALL_DETECTED_COPY.ask}</p>}
      {error && <FormError>{error}</FormError>}
      <OpenVemraError openVemra={openVemra} />
      {closing.error}
      <ButtonRow>
        {canRecord && <RecordButton label={CALL_DETECTED_COPY.record} disabled={busy} onPress={() => run('record')} />}
        <OpenVemraButton openVemra={openVemra} only={!canRecord} />
      </ButtonRow>
    </OfferCard>
  )
}

/**
 * Each child gets a column, and the columns stretch to fill the row: one button takes the full
 * width, two share it. A child that is `false` takes no column, so callers can leave buttons out
 * by condition.
 */
export function ButtonRow({ children }: { children: ReactNode }) {
  return <div className="mt-auto grid auto-cols-auto grid-flow-col gap-2 pt-1">{children}</div>
}

/** It keeps the focus while it is disabled, so that a failed answer can be tried again by keyboard. */
function RecordButton({ label, disabled, onPress }: { label: string; disabled: boolean; onPress: () => void }) {
  // `aria-disabled` alone doesn't stop a native button from firing clicks, unlike `disabled`. A
  // press while busy therefore has to be dropped in code; the test for the offer window expects
  // two quick presses to send one request.
  return (
    <Button aria-disabled={disabled} onClick={onPress}>
      <RecordingDot />
      {label}
    </Button>
  )
}

/** `only`: it is the card's only button, and so its main one. */
export function OpenVemraButton({ openVemra, only = false }: { openVemra: OpenRequest; only?: boolean }) {
  return (
    <Button variant={only ? 'primary' : 'secondary'} onClick={openVemra.onOpen}>
      {openVemra.label}
    </Button>
  )
}

/**
 * Kept apart from the button so that a card can put the message above its button row. Without an
 * error the falsy value itself is returned, which React renders as nothing.
 */
export function OpenVemraError({ openVemra }: { openVemra: OpenRequest }) {
  return openVemra.error && <FormError>{openVemra.error}</FormError>
}
