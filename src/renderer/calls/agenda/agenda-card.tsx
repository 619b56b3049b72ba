/*
 * Renders the card of today's meetings in one of three sizes and holds what its bodies share: the
 * current time, the mode and the join control. Each new `now` works out afresh which meetings
 * start today and which are left, and the body picked by the mode gets the result. A status other
 * than `on` gives a skeleton, a message or nothing instead. The size buttons and the list's link
 * to the full day change the mode through the same `onModeChange`, whether the caller or the card
 * holds it.
 */
import { type ReactNode, type Ref, useId, useRef, useState } from 'react'
import { flushSync } from 'react-dom'
import type { CallListItem } from '../../../bridge/calls/call-list'
import { IconButton } from '../../shared/controls/icon-button'
import { useNow } from '../../shared/dates/use-now'
import { FormError } from '../../shared/fields/form-error'
import { CallsMockIcon } from '../../shared/icons/calls-mock-icon'
import { AgendaListBody, AgendaMessage, AgendaSkeleton, AgendaStrip } from './agenda-bodies'
import { AGENDA_COPY, agendaSubtitle, MESSAGES, type MeetingsView } from './agenda-copy'
import { AgendaDay } from './agenda-day'
import { meetingsLeftToday, meetingsStartingToday, selectAgenda } from './select-agenda'
import { useJoin } from './use-join'

/** The next meetings, one line, or the full day. */
export type AgendaMode = 'list' | 'min' | 'max'

/**
 * `format` is a getter whose function is bound to its formatter, so it can be taken off and called
 * alone.
 */
const weekdayShort = new Intl.DateTimeFormat('en-US', { weekday: 'short' }).format

type AgendaCardProps = {
  readonly state: MeetingsView
  /** Stands at the end of the header. */
  readonly actions?: ReactNode
  /** A line at the foot, such as the recorder's. */
  readonly status?: ReactNode
  /** Null while they aren't known. */
  readonly todayCalls?: readonly CallListItem[] | null
  readonly onOpenCall?: (callId: string) => void
  /** Without these two, the card keeps its own mode. */
  readonly mode?: AgendaMode
  readonly onModeChange?: (mode: AgendaMode) => void
}

/** Today's meetings, above the calls. The clock lives here, so that its ticks re-render nothing else. */
export function AgendaCard({ state, actions, status, todayCalls = null, onOpenCall, ...props }: AgendaCardProps) {
  const [ownMode, setOwnMode] = useState<AgendaMode>('list')
  // The two defaults apply separately, so a caller should give both props or neither. With `mode`
  // alone, a press would change only `ownMode`, which nothing reads then.
  const { mode = ownMode, onModeChange = setOwnMode } = props
  const headingId = useId()
  const growRef = useRef<HTMLButtonElement>(null)
  const now = useNow()
  // An empty list stands in for the other statuses, so that the hook below can run in each of
  // them.
  const meetings = state.status === 'on' ? state.meetings : []
  const today = meetingsStartingToday(meetings, now)
  const left = meetingsLeftToday(meetings, now)
  const { join, error } = useJoin(left)
  // This return has to stay below the hooks, since React needs the same hooks in the same order on
  // every render.
  if (state.status === 'off') return null

  // Null stays null here, so that the bodies can tell "not known" from "none recorded".
  const recordedCount = todayCalls?.length ?? null
  // The full day counts what it draws: 5 meetings that start today and 2 recorded calls give 7,
  // however many have passed. The other modes count only what is left. Unknown calls add 0.
  const count = mode === 'max' ? today.length + (recordedCount ?? 0) : left.length

  function showFullDay() {
    flushSync(() => onModeChange('max')) // The button must have its new label when the focus brings up its tooltip.
    growRef.current?.focus() // The pressed link is gone.
  }

  function renderBody() {
    if (state.status === 'loading' || state.status === 'checking') return <AgendaSkeleton status={status} />
    // The early return above doesn't narrow `state` in here, because a function declaration is
    // hoisted. This check takes `off` out of the type, as `MESSAGES` has no text for it.
    if (state.status === 'off') return null
    if (state.status !== 'on') return <AgendaMessage status={status}>{MESSAGES[state.status]}</AgendaMessage>
    const shared = { now, join, status }
    if (mode === 'min') return <AgendaStrip left={left} {...shared} />
    if (mode === 'max') return <AgendaDay {...{ today, left, todayCalls, onOpenCall }} {...shared} />
    return (
      <AgendaListBody
        {...selectAgenda(meetings, now)}
        recordedCount={recordedCount}
        onFullDay={showFullDay}
        {...shared}
      />
    )
  }

  return (
    <section aria-labelledby={headingId} className="@container/agenda rounded-card border border-border bg-surface">
      <div className="flex flex-wrap items-center gap-x-3 gap-y-2 py-2 pr-2 pl-4">
        <DateBlock day={new Date(now)} />
        <div className="min-w-0 flex-1 basis-16">
          <h2 id={headingId} className="type-heading">
            {AGENDA_COPY.title}
          </h2>
          <p data-tip-cut className="truncate text-muted type-caption">
            {agendaSubtitle(new Date(now), state.status === 'on' ? count : null, mode === 'max')}
          </p>
        </div>
        <div className="flex flex-wrap items-center gap-1">
          {actions}
          {state.status === 'on' && <SizeControls {...{ mode, onModeChange, growRef }} />}
        </div>
      </div>
      {error && (
        <div className="px-4 pb-2">
          <FormError>{error}</FormError>
        </div>
      )}
      {renderBody()}
    </section>
  )
}

/**
 * Hidden from screen readers, since the subtitle beside it already begins with the day.
 */
function DateBlock({ day }: { readonly day: Date }) {
  return (
    <div aria-hidden="true" className="text-center">
      <p className="text-accent type-label">{weekdayShort(day)}</p>
      <p className="tabular-nums type-title">{day.getDate()}</p>
    </div>
  )
}

/**
 * Each key is also a key of `AGENDA_COPY`, which gives the button its label. `as const` keeps `to`
 * narrow enough to pass as an `AgendaMode`.
 */
const SIZE_BUTTONS = {
  minimize: { icon: 'minus', to: 'min' },
  nextThree: { icon: 'down', to: 'list' },
  fullDay: { icon: 'max', to: 'max' },
  backToNextThree: { icon: 'restore', to: 'list' },
} as const

type SizeControlsProps = {
  readonly mode: AgendaMode
  readonly onModeChange: (mode: AgendaMode) => void
  /**
   * Goes to the second button, which takes the focus after the list's link has opened the full
   * day.
   */
  readonly growRef: Ref<HTMLButtonElement>
}

/** Both buttons stay mounted in every mode, so they keep the focus. */
function SizeControls({ mode, onModeChange, growRef }: SizeControlsProps) {
  return (
    <fieldset aria-label={AGENDA_COPY.sizeGroup} className="flex">
      <SizeButton name={mode === 'min' ? 'nextThree' : 'minimize'} onModeChange={onModeChange} />
      <SizeButton ref={growRef} name={mode === 'max' ? 'backToNextThree' : 'fullDay'} onModeChange={onModeChange} />
    </fieldset>
  )
}

type SizeButtonProps = Pick<SizeControlsProps, 'onModeChange'> & {
  readonly name: keyof typeof SIZE_BUTTONS
  readonly ref?: Ref<HTMLButtonElement>
}

function SizeButton({ name, onModeChange, ref }: SizeButtonProps) {
  const { icon, to } = SIZE_BUTTONS[name]
  return (
    <IconButton ref={ref} size="icon-small" label={AGENDA_COPY[name]} onClick={() => onModeChange(to)}>
      <CallsMockIcon name={icon} className="size-4" />
    </IconButton>
  )
}
