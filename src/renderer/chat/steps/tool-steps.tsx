/*
 * Draws the tool calls of an answer, both while it runs and after it has ended. `WorkingLine`
 * shows the latest step and `FinishedSteps` a summary, and both can put the whole list behind
 * `StepsToggle`. The list folds neighbours with the same text into one `StepRow` with a count.
 * Marks are worked out from the tool names, and `StepMark` draws them.
 */
import { type ReactNode, useId, useState } from 'react'
import type { AnswerTool } from '../../../bridge/answers/ask-row'
import { cx } from '../../shared/cx'
import { isMonochromeIcon } from '../../shared/icons/is-monochrome-icon'
import { CHAT_COPY } from '../chat-copy'
import { MemberFace, type MemberRow } from '../faces/chat-faces'
import { ChatIcon } from '../faces/chat-icon'
import { collapseRepeats, stepText } from './answer-parts'
import { toolMark, toolMarksOf, WEB_MARK } from './tool-mark'

/** The most icons on a closed list of steps. */
const FOLDED_MARKS = 3
/**
 * The dots pulse 150 ms apart. The values are also the React keys, so they must differ.
 */
const DOT_DELAYS_MS = [0, 150, 300]

type StepsProps = { readonly steps: readonly AnswerTool[] }

/** Stands in place of the sender's name while the answer runs, and says what the agent is doing. */
export function WorkingLine({ sender, steps }: StepsProps & { readonly sender: MemberRow }) {
  // The newest step stands for what is going on now. Without one, the agent is shown as thinking.
  const last = steps.at(-1)
  const mark = last && toolMark(last.name)
  const who = (
    <>
      <MemberFace row={sender} size="sm" />
      <span className="max-w-40 shrink-0 truncate text-secondary">{sender.name}</span>
    </>
  )
  // The status text is for screen readers and stands outside the choice below it. It stays mounted
  // when the first step arrives, so the change can be announced. The moving visible text is hidden
  // from them, or they would get it twice.
  return (
    <>
      <p role="status" className="sr-only">
        {last ? CHAT_COPY.working(sender.name, stepText(last)) : CHAT_COPY.thinking(sender.name)}
      </p>
      {last ? (
        <StepsToggle steps={steps} named>
          {who}·{mark && <StepMark key={mark} mark={mark} />}
          <span className="truncate motion-safe:animate-soft-pulse">{stepText(last)}</span>
        </StepsToggle>
      ) : (
        <div aria-hidden className="flex items-center gap-2 type-caption">
          {who}
          <WorkingDots />
        </div>
      )}
    </>
  )
}

/** Under an answer that has ended. Several different steps are folded away. */
export function FinishedSteps({ steps }: StepsProps) {
  // Counts lines after folding, not steps. Three steps with the same text make one line, which
  // shows openly with its count, while A, B, A makes three lines and gets the button.
  const lineCount = collapseRepeats(steps, stepText).length
  if (lineCount === 0) return null
  if (lineCount === 1) return <StepList steps={steps} />
  const names = steps.map(({ name }) => name)
  // The number on the button is that of the calls, before folding: A, A, B says 3 although the
  // opened list has two rows.
  return (
    <StepsToggle steps={steps}>
      {CHAT_COPY.steps(steps.length)}
      {toolMarksOf(names, FOLDED_MARKS).map((mark) => (
        <StepMark key={mark} mark={mark} />
      ))}
    </StepsToggle>
  )
}

/**
 * `children` follow the step inside the same list item and wrap below it when there is no room.
 */
export function StepRow({ step, count, children }: { step: AnswerTool; count: number; children?: ReactNode }) {
  const mark = toolMark(step.name)
  return (
    <li className="flex flex-wrap items-center gap-x-2 gap-y-1 text-muted type-caption">
      <span className="flex gap-2">
        <StepMark key={mark} mark={mark} />
        <span className={cx('wrap-anywhere', step.outcome.kind === 'failed' && 'text-destructive')}>
          {stepText(step)}
        </span>
        <Repeated count={count} />
      </span>
      {children}
    </li>
  )
}

/**
 * A single step gets no count. The sign is for the eye only, and screen readers get words.
 */
export function Repeated({ count }: { readonly count: number }) {
  if (count < 2) return null
  return (
    <>
      <span aria-hidden className="tabular-nums">
        ×{count}
      </span>
      <span className="sr-only">{CHAT_COPY.repeated(count)}</span>
    </>
  )
}

/** With `named`, the button is called "Show steps" whatever it shows: that text changes with every step. */
function StepsToggle({ steps, named, children }: StepsProps & { named?: boolean; children: ReactNode }) {
  const [isOpen, setOpen] = useState(false)
  const listId = useId()
  const action = isOpen ? CHAT_COPY.hideSteps : CHAT_COPY.showSteps
  // The list is only in the page while open, so `aria-controls` is left out when closed and never
  // points at a missing id.
  return (
    <>
      <button
        type="button"
        aria-expanded={isOpen}
        aria-controls={isOpen ? listId : undefined}
        onClick={() => setOpen(!isOpen)}
        className="touch-target flex min-h-5 max-w-full items-center gap-2 self-start rounded-tick text-muted type-caption hover:text-primary"
      >
        {named && <span className="sr-only">{action}</span>}
        <span aria-hidden={named} className="contents">
          {children}
        </span>
        <ChatIcon name={isOpen ? 'chevronDown' : 'chevronRight'} size={14} />
      </button>
      {isOpen && <StepList id={listId} steps={steps} />}
    </>
  )
}

/**
 * The key is the place of a line's first step. Steps added at the end, or folded into the last
 * line, leave it alone, so rows keep their state: A, A, B has the keys 0 and 2.
 */
function StepList({ id, steps }: StepsProps & { readonly id?: string }) {
  return (
    <ul id={id} className="flex flex-col gap-1.5">
      {collapseRepeats(steps, stepText).map(({ item, count, position }) => (
        <StepRow key={position} step={item} count={count} />
      ))}
    </ul>
  )
}

/** A globe, a connector's picture, or a dot. Give it the mark as its React key. */
function StepMark({ mark }: { readonly mark: string | null }) {
  // Stays true for as long as the component is mounted. That is why the mark has to be the key:
  // otherwise one broken picture would leave a dot for the next mark too.
  const [isBroken, setBroken] = useState(false)
  const path = `./connector-icons/${mark}`
  // What remains for an unknown tool and for a picture that failed to load.
  let picture = <span className="size-1.5 rounded-full bg-edge" />
  if (mark === WEB_MARK) picture = <ChatIcon name="globe" size={14} />
  else if (mark && !isBroken) {
    const className = cx('size-3.5', isMonochromeIcon(path) && 'dark:invert')
    picture = <img src={path} alt="" className={className} onError={() => setBroken(true)} />
  }
  // One line of text high, so that the mark stays beside the first line when the step's text
  // wraps.
  return (
    <span aria-hidden className="grid h-[1lh] w-3.5 shrink-0 place-items-center">
      {picture}
    </span>
  )
}

function WorkingDots() {
  return (
    <span className="flex gap-1">
      {DOT_DELAYS_MS.map((delayMs) => (
        <span
          key={delayMs}
          style={{ animationDelay: `${delayMs}ms` }}
          className="size-1 rounded-full bg-edge motion-safe:animate-pulse"
        />
      ))}
    </span>
  )
}
