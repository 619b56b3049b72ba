/*
 * Draws one week of standups: a week switcher, the figures, a trend if there is one, a row for
 * each standup and the people. It keeps no state. Stepping to another week hands that week's key
 * to onWeek, the page puts it into the filters, and the new week comes back as a prop once it has
 * been read. Labels and times arrive as finished text.
 */
import type { StandupWeek } from '../../../bridge/calls/call-analyzer'
import { IconButton } from '../../shared/controls/icon-button'
import { Pill } from '../../shared/controls/pill'
import { cx } from '../../shared/cx'
import { FACE_SIZES, INITIALS_CLASS } from '../../shared/faces/face-sizes'
import { CallIcon } from '../../shared/icons/call-icon'
import { CallsMockIcon } from '../../shared/icons/calls-mock-icon'
import { CALL_ANALYZER_COPY as COPY } from './call-analyzer-copy'
import { FigureTiles } from './figure-tiles'
import { OpenCallButton, Score } from './scored-call'
import { TrendCard } from './trend-card'

type CallAnalyzerStandupProps = {
  readonly week: StandupWeek
  /**
   * Gets the prev or next key just as it came with the week, so no dates are calculated here.
   */
  readonly onWeek: (weekKey: string) => void
  readonly onOpenCall: (callId: string) => void
}

/** One week of standups: its figures, each day's points, and who was there. */
export function CallAnalyzerStandup({ week, onWeek, onOpenCall }: CallAnalyzerStandupProps) {
  // Only next can be null, which marks the latest week. The key in prev goes to onWeek without a
  // check.
  const { prev, next, label, tiles, trend, days, people } = week
  // A null next is handled twice: disabledReason tells the user why, and the check in onClick
  // keeps null from reaching onWeek. The label is a polite live region, so a screen reader
  // announces the new week while the focus stays on the arrow. In a row, the middle span is drawn
  // even without a pill, because its flex-1 pushes the score to the right edge.
  return (
    <>
      <fieldset aria-label={COPY.week} className="-ml-2 flex items-center gap-1">
        <IconButton label={COPY.weekBefore} onClick={() => onWeek(prev)}>
          <CallsMockIcon name="back" className="size-4" />
        </IconButton>
        <p aria-live="polite" className="min-w-32 text-center tabular-nums type-heading">
          {label}
        </p>
        <IconButton
          label={COPY.weekAfter}
          disabledReason={next === null ? COPY.noLaterWeek : null}
          onClick={() => next !== null && onWeek(next)}
        >
          <CallIcon name="chevronRight" className="size-4" />
        </IconButton>
      </fieldset>
      <FigureTiles tiles={tiles} />
      {trend && <TrendCard trend={trend} />}
      <section aria-label={COPY.standups} className="pt-2">
        <h2 className="pb-1 type-heading">{COPY.standups}</h2>
        {days.length === 0 ? (
          <p className="text-secondary">{COPY.noStandups}</p>
        ) : (
          <ul className="divide-y divide-divider">
            {days.map((day) => (
              <li key={day.callId} data-call-id={day.callId} className="flex min-h-10 items-center gap-3">
                <OpenCallButton onClick={() => onOpenCall(day.callId)}>{day.dayLabel}</OpenCallButton>
                <span className="flex flex-1">{day.mustHitMissed && <Pill tone="red">{COPY.mustHitMissed}</Pill>}</span>
                <Score value={day.points} label={day.label} />
              </li>
            ))}
          </ul>
        )}
      </section>
      {people.length > 0 && <People people={people} />}
    </>
  )
}

/**
 * The initials are hidden from screen readers, since the full name follows them.
 */
function People({ people }: Pick<StandupWeek, 'people'>) {
  // Fits as many columns of at least 16rem as the width allows: 50rem holds three, as 3 × 16 plus
  // two gaps of 0.75 is 49.5. The min() lets a card shrink in a container narrower than 16rem
  // instead of overflowing it.
  return (
    <section aria-label={COPY.people} className="pt-2">
      <h2 className="pb-3 type-heading">{COPY.people}</h2>
      <ul className="grid grid-cols-[repeat(auto-fill,minmax(min(16rem,100%),1fr))] gap-3">
        {people.map(({ key, initials, name, joinedText, avgTalkText }) => (
          <li key={key} className="flex items-center gap-3 rounded-card border border-border bg-surface p-3">
            <span aria-hidden="true" className={cx(INITIALS_CLASS, FACE_SIZES[32], 'tone-gray rounded-full')}>
              {initials}
            </span>
            <div className="min-w-0">
              <p dir="auto" data-tip-cut className="truncate text-left type-strong">
                {name}
              </p>
              <p className="text-muted type-caption">{`${joinedText} · ${COPY.avgTalk(avgTalkText)}`}</p>
            </div>
          </li>
        ))}
      </ul>
    </section>
  )
}
