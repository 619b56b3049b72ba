/*
 * Shows a call's to-dos as a numbered list, with a button that copies them as plain text. Without
 * steps it shows a notice with the reason, or nothing if there is no reason. `NextSteps` holds the
 * message about copying, `nextStepsText` builds the copied text and `NextStep` draws a row. Text
 * and rows both number the steps by their place in `steps` and get the same `callUtcYear`, so the
 * copy follows the screen.
 */
import { useId, useRef, useState } from 'react'
import type { SectionStatus } from '../../../bridge/calls/call-record'
import { IconButton } from '../../shared/controls/icon-button'
import { PersonMark } from '../../shared/faces/person-mark'
import { CallIcon } from '../../shared/icons/call-icon'
import { type PanelMessage, ReviewMessageLine } from '../../shared/states/review-message-line'
import { writeToClipboard } from '../../shared/write-to-clipboard'
import { dueDayOf } from '../review/due-day'
import { MinuteChip } from '../review/minute-chip'
import { dueText } from '../review/review-copy'
import type { ReviewItem } from '../review/review-items'
import { CountChip, SectionStatusNotice } from '../review/section-notices'
import type { Moments } from '../transcript/use-call-transcript'
import { todoLine } from './todo-line'
import { NEXT_STEPS_COPY, nextStepsCopiedMessage } from './todos-copy'

type Props = {
  /**
   * The order is kept as given and decides the numbers.
   */
  readonly steps: readonly ReviewItem[]
  readonly callUtcYear: number | null
  readonly moments: Moments
  /** Why the call has no to-dos. */
  readonly absence: SectionStatus['status'] | null
}

/** The to-dos that still stand, as the numbered list under a summary. */
export function NextSteps({ steps, callUtcYear, moments, absence }: Props) {
  const headingId = useId()
  const [message, setMessage] = useState<PanelMessage | null>(null)
  // A ref, because a copy that is still waiting must see the newest count, and a press needs no
  // render for it.
  const presses = useRef(0)
  // Steps win: a reason for their absence counts only when there are none.
  const notice = steps.length === 0 ? absence : null
  // Stays below the hooks, which have to run on each render, also when nothing is drawn.
  if (steps.length === 0 && !notice) return null

  async function copy() {
    // Marks this press. If a second press comes while the first copy waits, the first holds 1
    // against a count of 2, so its late outcome is dropped and can't replace the newer message.
    const press = ++presses.current
    // Takes the old message away first, so it isn't read as the outcome of this press.
    setMessage(null)
    // A rejected write becomes a message too, so the `await` doesn't throw on it.
    const outcome = await writeToClipboard(nextStepsText(steps, callUtcYear)).then(
      (): PanelMessage => ({ tone: 'success', text: nextStepsCopiedMessage(steps.length) }),
      (): PanelMessage => ({ tone: 'error', text: NEXT_STEPS_COPY.copyFailed }),
    )
    if (press === presses.current) setMessage(outcome)
  }

  return (
    <section aria-labelledby={headingId} className="flex flex-col gap-2 border-border border-t pt-3">
      <div className="flex min-h-7 items-center justify-between gap-2">
        <h2 id={headingId} className="flex items-baseline gap-1.5 type-heading">
          {NEXT_STEPS_COPY.heading} {!notice && <CountChip count={steps.length} />}
        </h2>
        {!notice && (
          <IconButton size="icon-small" label={NEXT_STEPS_COPY.copy} onClick={copy}>
            <CallIcon name="copy" className="size-4" />
          </IconButton>
        )}
      </div>
      {notice ? (
        <SectionStatusNotice label={NEXT_STEPS_COPY.heading} status={notice} />
      ) : (
        <>
          <ReviewMessageLine message={message} />
          <ol className="grid gap-3">
            {steps.map((step, at) => (
              <NextStep key={step.key} number={at + 1} {...{ step, callUtcYear, moments }} />
            ))}
          </ol>
        </>
      )}
    </section>
  )
}

/**
 * Two steps give a line starting “1. ” and one starting “2. ”, with no line break after the last.
 */
function nextStepsText(steps: readonly ReviewItem[], callUtcYear: number | null): string {
  return steps.map((step, at) => `${at + 1}. ${todoLine(step, callUtcYear)}`).join('\n')
}

type StepProps = Pick<Props, 'callUtcYear' | 'moments'> & { readonly step: ReviewItem; readonly number: number }

/**
 * Owner and due day may each be missing. The line below the text appears if there is at least one,
 * and the dot between them only if there are both. The drawn number is hidden from screen readers,
 * as the ordered list already carries the order.
 */
function NextStep({ step, number, callUtcYear, moments }: StepProps) {
  const { text, owner, ownerPicture, moment } = step
  // Null-like when the step has no due day to show. Otherwise the row gets the `shown` form and
  // the tip the `full` one.
  const due = dueDayOf(step, callUtcYear)
  return (
    <li className="flex items-start gap-2.5">
      <span
        aria-hidden
        className="grid h-5.25 min-w-5.25 shrink-0 place-items-center rounded-full bg-selected type-caption text-secondary tabular-nums"
      >
        {number}
      </span>
      <div className="grid min-w-0 flex-1 gap-1">
        <p dir="auto" className="wrap-anywhere">
          {text}
        </p>
        {(owner || due) && (
          <p className="flex flex-wrap items-center gap-x-1.5 type-caption text-muted wrap-anywhere">
            {owner && <PersonMark name={owner} picture={ownerPicture} size={24} ring={false} />}
            {owner}
            {owner && due && <span>·</span>}
            {due && <span data-tip={dueText(due.full)}>{dueText(due.shown)}</span>}
          </p>
        )}
      </div>
      {moment && <MinuteChip moment={moment} moments={moments} />}
    </li>
  )
}
