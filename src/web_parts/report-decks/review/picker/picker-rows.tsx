/*
 * Draws the rows and headings of the picker's radio group. The rows keep no state: the list that
 * renders them passes in the key, tab stop and handlers as `row`, and says which one is marked. A
 * field with a reason against it takes a separate path that leaves `row` out, so it can be neither
 * clicked nor reached with the arrow keys. Claims and badges are only shown and spoken, and the
 * row stays choosable.
 */
import type { KeyboardEventHandler, ReactNode } from 'react'
import { heldBack } from '../../../../renderer/shared/controls/held-back'
import { cx } from '../../../../renderer/shared/cx'
import { withSource } from '../field-labels'
import { claimedByCountLabel, claimedByLabel, DRAWER_COPY } from './drawer-copy'
import type { RebindPickerOption } from './picker-options'

/**
 * The list finds a row's element again by `data-field-key` when it moves focus, so this has to
 * reach the DOM node.
 */
interface RowAttributes {
  readonly 'data-field-key': string
  readonly tabIndex: number
  readonly onClick: () => void
  readonly onKeyDown: KeyboardEventHandler
}

interface RowProps {
  readonly row: RowAttributes
  readonly isMarked: boolean
  /** The id of its group's heading. */
  readonly describedBy?: string
}

const ROW_CLASS =
  'flex min-h-8 w-full items-center gap-2 rounded-control px-2 py-1 text-start -outline-offset-2 usable:hover:bg-hover chosen:bg-selected unusable:cursor-not-allowed unusable:text-muted any-pointer-coarse:min-h-11'

type RebindPickerRowProps = RowProps & {
  readonly option: RebindPickerOption
  readonly unavailableReason?: string
  /** Other finds that the field fills. */
  readonly claimedBy: readonly string[]
}

/**
 * `row` is spread only on the choosable variant. The held-back one has a fixed tabIndex of -1, is
 * never checked and gets its remaining attributes from `heldBack`.
 */
export function RebindPickerRow(props: RebindPickerRowProps) {
  const { option, row, isMarked, describedBy, unavailableReason, claimedBy } = props
  const name = withSource(option.label, option.sourceName)
  if (unavailableReason) {
    return (
      // biome-ignore lint/a11y/useSemanticElements: the group handles its own keys and tab stop.
      <button
        type="button"
        role="radio"
        aria-checked={false}
        aria-label={name}
        tabIndex={-1}
        className={ROW_CLASS}
        {...heldBack(unavailableReason)}
      >
        <RadioDot isMarked={false} />
        <span className="min-w-0 wrap-anywhere">{option.label}</span>
        <span className="ml-auto max-w-1/2 shrink-0 text-end type-caption">{unavailableReason}</span>
      </button>
    )
  }
  const badge = badgeOf(option)
  // An aria-label replaces the button's content for screen readers, so claims and badge have to be
  // repeated in it. Parts that don't apply are false or null and get filtered out, which leaves
  // the bare name for a field with nothing against it.
  const spoken = [name, claimedBy.length > 0 && claimedByLabel(claimedBy), badge]
  return (
    // biome-ignore lint/a11y/useSemanticElements: the group handles its own keys and tab stop.
    <button
      type="button"
      role="radio"
      aria-checked={isMarked}
      aria-label={spoken.filter(Boolean).join(' — ')}
      aria-describedby={describedBy}
      className={ROW_CLASS}
      {...row}
    >
      <RadioDot isMarked={isMarked} />
      <span className="min-w-0 wrap-anywhere">{option.label}</span>
      <RowAdvisories claimedBy={claimedBy} badge={badge} />
    </button>
  )
}

/** A person takes care of the text. */
export function ManualPickRow({ row, isMarked, describedBy }: RowProps) {
  // No aria-label here: the visible text is the row's whole name.
  return (
    // biome-ignore lint/a11y/useSemanticElements: the group handles its own keys and tab stop.
    <button
      type="button"
      role="radio"
      aria-checked={isMarked}
      aria-describedby={describedBy}
      className={ROW_CLASS}
      {...row}
    >
      <RadioDot isMarked={isMarked} />
      {DRAWER_COPY.handleItPick}
    </button>
  )
}

type HeadingProps = { readonly id?: string; readonly look: 'source' | 'plain'; readonly children: ReactNode }

/**
 * Rows point to `id` with aria-describedby, which is how a screen reader learns the group of a
 * row.
 */
export function PickerGroupHeading({ id, look, children }: HeadingProps) {
  return (
    <span id={id} className={cx('px-2 pt-3 pb-1 text-secondary', look === 'source' ? 'type-label' : 'type-caption')}>
      {children}
    </span>
  )
}

/** They advise, and never keep anybody from picking the field. */
function RowAdvisories({
  claimedBy,
  badge,
}: Pick<RebindPickerRowProps, 'claimedBy'> & { readonly badge: string | null }) {
  // `claimedBy` is already without the find being bound, so a field that fills only that find
  // shows nothing here.
  if (claimedBy.length === 0 && !badge) return null
  return (
    <span className="ml-auto grid shrink-0 justify-items-end text-secondary type-caption">
      {claimedBy.length > 0 && <span>{claimedByCountLabel(claimedBy)}</span>}
      {badge && <span className="rounded-full border border-border px-1.5">{badge}</span>}
    </span>
  )
}

/**
 * A missing connector outranks a missing connection: a field that is both sourceless and locked
 * says "No connector yet".
 */
function badgeOf({ sourceless, locked }: RebindPickerOption): string | null {
  if (sourceless) return DRAWER_COPY.sourcelessBadge
  return locked ? DRAWER_COPY.lockedBadge : null
}

/**
 * Hidden from screen readers, because aria-checked on the button already tells the state.
 */
function RadioDot({ isMarked }: { readonly isMarked: boolean }) {
  return (
    <span
      aria-hidden
      className={cx(
        'grid size-4 shrink-0 place-items-center rounded-full border-2',
        isMarked ? 'border-dark' : 'border-edge',
      )}
    >
      {isMarked && <span className="size-2 rounded-full bg-dark" />}
    </span>
  )
}
