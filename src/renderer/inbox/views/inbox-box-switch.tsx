/*
 * Draws the tabs that switch between boxes and supplies the counts beside them. It holds no choice
 * of its own: the current box comes in through props, the boxes on offer through context, and a
 * click goes out through `onChoose`. The selected tab alone is in the Tab order, and the arrow
 * keys reach the others.
 */
import { createContext, type KeyboardEvent, type RefObject, useContext, useEffect, useRef } from 'react'
import type { InboxCount } from '../../../bridge/inbox/inbox-list'
import { cx } from '../../shared/cx'
import { nextRovingIndex } from '../../shared/focus/next-roving-index'
import { inboxEntryName, inboxPillText } from '../count/count-text'
import type { InboxBox } from '../data/inbox-data'
import { MY_WORK_COPY } from '../my-work/my-work-copy'
import { BOX_LABELS, VIEWS_COPY } from './views-copy'

/** The boxes that the page offers, in their order. With one there is no switch. */
export const InboxBoxes = createContext<readonly InboxBox[]>(['inbox'])

type Look = 'bar' | 'column' | 'popover'
type Props = {
  readonly box: InboxBox
  readonly counts: InboxCount | null
  readonly onChoose: (box: InboxBox) => void
  readonly selectedRef?: RefObject<HTMLButtonElement | null>
  readonly look?: Look
}

/**
 * Mail is part of `total`, so it is taken off for the inbox: a total of 12 with 5 emails gives 7
 * and 5. Null means that there is no number to show, either because the counts aren't there yet or
 * because the box is `my-work`.
 */
export function boxCount(box: InboxBox, counts: InboxCount | null): number | null {
  return counts && { inbox: counts.total - counts.email, email: counts.email, 'my-work': null }[box]
}

/** Unlike in `SegmentedTabs`, the arrow keys only move the focus: leaving a box may first have to save a reply. */
export function InboxBoxSwitch({ box, counts, onChoose, selectedRef, look = 'popover' }: Props) {
  const boxes = useContext(InboxBoxes)
  const listRef = useRef<HTMLDivElement>(null)
  useEffect(() => {
    // The tabs are the list's direct children in the order of `boxes`, so an index in one fits the
    // other. Wrapping the tabs or adding a sibling before them would break this.
    if (look === 'column') listRef.current?.children[boxes.indexOf(box)]?.scrollIntoView({ block: 'nearest' })
  }, [look, boxes, box])
  // Comes after the hooks, which have to run in the same order however many boxes there are.
  if (boxes.length < 2) return null

  return (
    <div
      ref={listRef}
      role="tablist"
      aria-label={VIEWS_COPY.boxes}
      onKeyDown={moveTabFocus}
      className={cx(
        'flex shrink-0 [scrollbar-width:none]',
        look === 'bar' ? 'gap-5' : 'gap-0.5 overflow-x-auto rounded-control border border-border bg-side p-0.5',
      )}
    >
      {boxes.map((one) => (
        <button
          key={one}
          ref={one === box ? selectedRef : undefined}
          type="button"
          role="tab"
          aria-selected={one === box}
          aria-label={inboxEntryName(BOX_LABELS[one], boxCount(one, counts))}
          tabIndex={one === box ? 0 : -1}
          onClick={() => onChoose(one)}
          className={halfClass(look, boxes.length >= 3)}
        >
          {BOX_LABELS[one]}{' '}
          {one === 'my-work' && look !== 'column' && (
            <span aria-hidden className="rounded-full px-1 font-medium text-[0.625rem] tone-green">
              {MY_WORK_COPY.newPill}
            </span>
          )}
          <span className="tabular-nums type-caption empty:hidden">{inboxPillText(boxCount(one, counts))}</span>
        </button>
      ))}
    </div>
  )
}

/** The `onKeyDown` of a tab list whose arrow keys move the focus without choosing. */
export function moveTabFocus(event: KeyboardEvent<HTMLElement>) {
  const tabs = [...event.currentTarget.querySelectorAll('button')]
  // Looks at the real focus and not at the selected tab, since the two part as soon as an arrow
  // key is used.
  const focused = tabs.findIndex((tab) => tab.contains(document.activeElement))
  // With no target the index is -1, which finds no tab, so the key keeps its usual effect.
  const next = tabs[nextRovingIndex(event.key, focused, tabs.length) ?? -1]
  if (next) event.preventDefault()
  next?.focus()
}

/**
 * Crowded means three boxes or more. The tabs then get less padding, and in the column the smaller
 * type too.
 */
function halfClass(look: Look, isCrowded: boolean): string {
  return cx(
    'flex items-center gap-1 whitespace-nowrap text-secondary -outline-offset-2 transition-colors duration-80 hover:text-primary chosen:text-primary any-pointer-coarse:min-h-11',
    look === 'column' && !isCrowded ? 'type-strong' : 'type-caption',
    look === 'bar'
      ? 'min-h-9 border-transparent border-b-2 chosen:border-primary'
      : 'min-h-7 flex-auto justify-center rounded-tick chosen:bg-elevated chosen:shadow-card chosen:inset-ring chosen:inset-ring-border',
    look !== 'bar' && (isCrowded ? 'px-1' : 'px-2.5'),
  )
}
