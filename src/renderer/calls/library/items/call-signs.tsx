import type { ReactNode } from 'react'
import type { CallListItem } from '../../../../bridge/calls/call-list'
import { CALL_SOURCE_LABELS, type CallSource } from '../../../../bridge/calls/call-values'
import { cx } from '../../../shared/cx'
import { useLocalToday } from '../../../shared/dates/local-day'
import { avatarToneClass } from '../../../shared/faces/avatar-tone-class'
import { FACE_SIZES, INITIALS_CLASS } from '../../../shared/faces/face-sizes'
import { nameInitials } from '../../../shared/faces/name-initials'
import { PersonPhoto } from '../../../shared/faces/person-photo'
import { CallIcon, type CallIconName } from '../../../shared/icons/call-icon'
import { CallsMockIcon } from '../../../shared/icons/calls-mock-icon'
import { PlatformLogo } from '../../../shared/icons/platform-logo'
import { type CaptureKind, callCaptureMark, captureProviderLabel, importedFrom } from '../../call-capture'
import { callCardWhenText, callWhenTitle } from './call-moments'
import { callOutcome, decisionCountWords, todoCountWords } from './call-outcome'

// Badges shared by cards and table rows.

const STATUS_JUST_CAPTURED = 'Just recorded'
const RECORDED_BY = 'Recorded by'

const CAPTURE_ICONS: Readonly<Record<CaptureKind, CallIconName>> = {
  notetaker: 'notebookPen',
  local: 'laptop',
  recorder: 'audioLines',
}

export function CallSourceIcon({ source, className = 'size-3.5' }: { source: CallSource; className?: string }) {
  return (
    <span data-source={source} data-tip={CALL_SOURCE_LABELS[source]} className="inline-flex shrink-0">
      <PlatformLogo source={source} className={className} />
      <span className="sr-only">{CALL_SOURCE_LABELS[source]}</span>
    </span>
  )
}

export function CallWhen({ startedAtISO }: Pick<CallListItem, 'startedAtISO'>) {
  const today = useLocalToday()
  if (!startedAtISO) return null
  return (
    <time dateTime={startedAtISO} data-tip={callWhenTitle(startedAtISO)} className="shrink-0 tabular-nums">
      {callCardWhenText(startedAtISO, today)}
    </time>
  )
}

/** The notetaker wasn't let in, and nothing else recorded the call. */
const wasMissed = ({ recorderJoinFailure, durationMs }: CallListItem) =>
  Boolean(recorderJoinFailure) && durationMs === null

export function JustCapturedDot({ item }: { item: CallListItem }) {
  if (!item.capturedRecently || wasMissed(item)) return null
  return (
    <span data-tip={STATUS_JUST_CAPTURED} className="size-1.5 shrink-0 rounded-full bg-accent">
      <span className="sr-only">{STATUS_JUST_CAPTURED}</span>
    </span>
  )
}

/** Whether there is a recording whose owner can be named. */
export const hasRecorder = (item: CallListItem) => Boolean(item.recorderName) && !wasMissed(item)

export function CallRecorder({ item: { recorderName, recorderPicture: picture } }: { item: CallListItem }) {
  const name = recorderName ?? ''
  const initials = (
    <span aria-hidden="true" className={cx(INITIALS_CLASS, 'rounded-full', FACE_SIZES[16], avatarToneClass(name))}>
      {nameInitials(name)}
    </span>
  )
  return (
    <span className="inline-flex min-w-0 items-center gap-1.5">
      <PersonPhoto picture={picture} className={FACE_SIZES[16]} fallback={initials} />
      <span className="sr-only">{RECORDED_BY}</span>
      <span dir="auto" data-tip-cut className="truncate">
        {name}
      </span>
    </span>
  )
}

/** How the call was recorded. The table has room for the name of the service that it was imported from. */
export function CallCaptureSign({ item }: { item: CallListItem }) {
  if (wasMissed(item)) return null
  const mark = callCaptureMark(item)
  const provider = captureProviderLabel(item.provider)
  if (!mark) return provider && <span data-capture="provider">{provider}</span>
  return (
    <CaptureSign {...mark}>
      <CallIcon name={CAPTURE_ICONS[mark.kind]} className="size-3.5" />
    </CaptureSign>
  )
}

/** A card shows that service's icon instead. */
export function CardCaptureSign({ item }: { item: CallListItem }) {
  if (wasMissed(item)) return null
  const provider = captureProviderLabel(item.provider)
  if (callCaptureMark(item)) return <CallCaptureSign item={item} />
  if (!provider) return null
  return (
    <CaptureSign kind="provider" label={importedFrom(provider)}>
      <CallsMockIcon name="import" className="size-3.5" />
    </CaptureSign>
  )
}

function CaptureSign({ kind, label, children }: { kind: string; label: string; children: ReactNode }) {
  return (
    <span data-capture={kind} data-tip={label} className="inline-flex shrink-0">
      {children}
      <span className="sr-only">{label}</span>
    </span>
  )
}

export function CallOutcomeText({ item }: { item: CallListItem }) {
  const outcome = callOutcome(item)
  if (outcome.kind === 'line') {
    return (
      <>
        {item.recorderLive === 'recording' && (
          <span aria-hidden="true" className="size-2 shrink-0 rounded-full bg-live" />
        )}
        <span data-call-outcome="line" data-tip-cut className="min-w-0 truncate">
          {outcome.text}
        </span>
      </>
    )
  }
  const { decisions, todos } = outcome
  return (
    <span data-call-outcome="counts" className="inline-flex shrink-0 items-center gap-2">
      {decisions !== null && <OutcomeCount icon="scale" count={decisions} label={decisionCountWords(decisions)} />}
      {todos !== null && <OutcomeCount icon="squareCheck" count={todos} label={todoCountWords(todos)} />}
    </span>
  )
}

function OutcomeCount({ icon, count, label }: { icon: CallIconName; count: number; label: string }) {
  return (
    <span data-tip={label} className="inline-flex items-center gap-1 tabular-nums">
      <CallIcon name={icon} className="size-3.5" />
      <span aria-hidden="true">{count}</span>
      <span className="sr-only">{label}</span>
    </span>
  )
}
