/*
 * Lets the reader choose what the figures of one section are compared with. A change of the select
 * goes through `pick`, which sends the fixed comparisons straight to the section's `choose`; a
 * range only opens the popover, and its months are sent when they are applied there. Changes made
 * by walking with the keys wait in `walked` until Enter or leaving the select settles them, and
 * Escape drops them. While a `disabledReason` is given, a read-only select stands in and whatever
 * was pending is discarded.
 */
import { type ChangeEvent, type KeyboardEvent, useRef, useState } from 'react'
import { cx } from '../../../../../renderer/shared/cx'
import { UNPADDED_FIELD_CLASS } from '../../../../../renderer/shared/fields/field-class'
import { DisabledSelect } from '../../controls/read-only-controls'
import { type CompareChoice, LAST_MONTH } from '../../months/compare-choice'
import type { CompareSection } from '../../months/use-compare-section'
import { useKeyWalk } from '../cells/use-key-walk'
import { CompareRange, LEADERSHIP_COMPARE_RANGE } from './compare-range'

type CompareKind = CompareChoice['kind']

const COMPARE_LABEL = 'Compare with'
const LEADERSHIP_COMPARE_UNSAVED_TOOLTIP = 'Other comparisons show in Vemra on the web.'
const LEADERSHIP_COMPARE_SELECT_LABEL: Readonly<Record<CompareSection['key'], string>> = {
  tiles: 'Compare the figures of the month with',
  waterfall: 'Compare the waterfall with',
}
const LEADERSHIP_COMPARE_OPTIONS: readonly { readonly value: CompareKind; readonly label: string }[] = [
  { value: 'last-month', label: 'Last month' },
  { value: 'last-year', label: 'Same month last year' },
  { value: 'last-quarter', label: 'Last quarter' },
  { value: 'range', label: 'A range of months' },
]

/** Also of the one that stands in its place while changes are on their way: nothing below it may move. */
const SELECT_SIZE = 'min-h-7! w-43 py-0.5 pl-2.5! type-caption'

function optionLabel(kind: CompareKind): string {
  return LEADERSHIP_COMPARE_OPTIONS.find(({ value }) => value === kind)?.label ?? ''
}

type CompareBarProps = {
  readonly section: CompareSection
  /** Why the comparison has to wait. */
  readonly disabledReason: string | null
  readonly className?: string
}

/** With what the figures beside it are compared. */
export function CompareBar({ section, disabledReason, className }: CompareBarProps) {
  const { choice, caption, months, locked, busy, choose } = section
  // Wraps the select instead of being the select, since the range popover looks inside it for the
  // select that gets the focus back after Escape.
  const anchorRef = useRef<HTMLDivElement>(null)
  const [isRangeOpen, setRangeOpen] = useState(false)
  // The option reached by keys but not settled. While it is null, the select shows the choice, or
  // "range" while the popover is open.
  const [walked, setWalked] = useState<string | null>(null)
  const walk = useKeyWalk()
  const label = LEADERSHIP_COMPARE_SELECT_LABEL[section.key]
  const isHeld = disabledReason !== null
  // State is set during the render, so React renders again at once with both values reset, and the
  // condition is then false, which ends the loop. Without the reset, an open popover or a
  // half-made choice would come back as soon as the hold ends.
  if (isHeld && (isRangeOpen || walked !== null)) {
    setRangeOpen(false)
    setWalked(null)
  }

  function pick(value: string) {
    setWalked(null)
    // Comes before the check for an equal kind, so that picking "range" opens the popover even
    // when a range is already the choice, and picking anything else closes it.
    setRangeOpen(value === 'range')
    // The present kind is not sent again. "range" gets past this line when it is new, but matches
    // neither condition below, as its months aren't known yet.
    if (value === choice.kind) return
    if (value === 'last-month') choose(LAST_MONTH)
    if (value === 'last-year' || value === 'last-quarter') choose({ kind: value })
  }
  function onChange({ target }: ChangeEvent<HTMLSelectElement>) {
    // With "last-month" chosen, walking to "last-quarter" only fills `walked`. Enter then calls
    // `choose` with the kind "last-quarter", while Escape lets the select fall back to
    // "last-month".
    if (walk.isWalk()) setWalked(target.value)
    else pick(target.value)
  }
  function onKeyDown(event: KeyboardEvent) {
    // Has to come first: the change event arrives during the key press, and `onChange` asks the
    // walk what kind of change it is.
    walk.noteKey(event.key)
    // Enter and Escape keep their usual effect in the browser unless a walked option is waiting.
    if (walked === null || (event.key !== 'Enter' && event.key !== 'Escape')) return
    event.preventDefault()
    if (event.key === 'Enter') pick(walked)
    else setWalked(null)
  }

  return (
    <div data-compare-bar="" className={cx('flex flex-wrap items-center gap-2 font-normal', className)}>
      <span className="text-secondary type-caption">{COMPARE_LABEL}</span>
      <div ref={anchorRef}>
        {isHeld ? (
          <DisabledSelect
            value={optionLabel(choice.kind)}
            label={label}
            focusable
            className={SELECT_SIZE}
            tip={disabledReason}
          />
        ) : (
          <select
            aria-label={label}
            aria-busy={busy}
            value={walked ?? (isRangeOpen ? 'range' : choice.kind)}
            onChange={onChange}
            onPointerDown={walk.clear}
            onKeyDown={onKeyDown}
            onBlur={() => walked !== null && pick(walked)}
            className={cx(UNPADDED_FIELD_CLASS, SELECT_SIZE)}
          >
            {LEADERSHIP_COMPARE_OPTIONS.map((option) => {
              // While the section is locked, last month is the one comparison that can still be
              // picked.
              const isLocked = locked && option.value !== 'last-month'
              return (
                <option
                  key={option.value}
                  value={option.value}
                  disabled={isLocked}
                  title={isLocked ? LEADERSHIP_COMPARE_UNSAVED_TOOLTIP : undefined}
                >
                  {option.label}
                </option>
              )
            })}
          </select>
        )}
      </div>
      {choice.kind === 'range' && isHeld && <span className="text-secondary type-caption">{caption}</span>}
      {choice.kind === 'range' && !isHeld && (
        <button
          type="button"
          aria-label={`${LEADERSHIP_COMPARE_RANGE.change}: ${caption}`}
          onClick={() => setRangeOpen(true)}
          className="touch-target rounded-tick text-accent underline underline-offset-2 type-caption hover:text-primary"
        >
          {caption}
        </button>
      )}
      {isRangeOpen && (
        <CompareRange
          anchorRef={anchorRef}
          months={months}
          choice={choice}
          onApply={(from, to) => {
            setRangeOpen(false)
            choose({ kind: 'range', from, to })
          }}
          onClose={() => setRangeOpen(false)}
        />
      )}
    </div>
  )
}
