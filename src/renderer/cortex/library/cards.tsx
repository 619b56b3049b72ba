/*
 * Turns places of the tree into cards and draws them in titled grids, with the pin controls that
 * other views reuse. A node is first flattened by `entryOf` into an entry, and the section and its
 * cards read nothing but entries, so a card can also be made for something that has no node. No
 * state is kept here: opening and pinning go back through the callbacks in the entry, and the
 * current time is handed down from the section to its cards.
 */
import type { ReactNode } from 'react'
import type { CortexTreeNode } from '../../../bridge/cortex/cortex-tree'
import { IconButton } from '../../shared/controls/icon-button'
import { nodeIcon } from '../../shared/cortex/cortex-icons'
import { cx } from '../../shared/cx'
import { passFocusOn } from '../../shared/focus/pass-focus-on'
import { CallIcon } from '../../shared/icons/call-icon'
import { CortexIcon, type CortexIconName } from '../../shared/icons/cortex-icon'
import { ActionsMenu } from '../../shared/overlays/actions-menu'
import { CORTEX_COPY, countLine } from '../cortex-copy'
import { isPinnable } from '../tree/tree-nodes'
import { type CortexBrowse, type Pin, pinOf } from './cortex-browse'
import { IconTile } from './page-head'
import { relativeAge } from './relative-age'

/**
 * The columns follow the width of the surrounding container, not of the window. The loading
 * skeleton uses the same grid, so its bones stand where the cards will.
 */
export const CARD_GRID = 'grid grid-cols-1 gap-3 @md:grid-cols-2 @3xl:grid-cols-3'
/**
 * Hidden by opacity, so the controls keep their place and can still be reached with Tab, which
 * then shows them through focus-within. They also stay while something in the card is expanded,
 * and always show where a coarse pointer is present, since touch has no hover. An ancestor must
 * carry `group`.
 */
const SHOWN_WHEN_WANTED =
  'opacity-0 group-hover:opacity-100 group-focus-within:opacity-100 group-has-aria-expanded:opacity-100 any-pointer-coarse:opacity-100'

export type CortexCardEntry = {
  /**
   * Serves as the React key, so it must be unique within one section.
   */
  readonly key: string
  readonly name: string
  readonly icon: CortexIconName
  /** Where it stands, in lists that mix places. */
  readonly trail?: string
  readonly count: number
  readonly countUnit: string | null
  readonly updatedAt: string | null
  /**
   * Null leaves out both the menu and the pin button.
   */
  readonly pin: Pin | null
  readonly onOpen: () => void
}

/**
 * Leaves `trail` unset, so a list that mixes places has to add it to the entry itself.
 */
export function entryOf(browse: CortexBrowse, node: CortexTreeNode): CortexCardEntry {
  const { key, name, count, countUnit, updatedAt } = node
  const pin = isPinnable(node) ? pinOf(browse.pins, key) : null
  const onOpen = () => browse.openNode(node)
  // A missing count becomes 0, so the card can't tell an unknown count from an empty place.
  return { key, name, icon: nodeIcon(node), count: count ?? 0, countUnit, updatedAt, pin, onOpen }
}

/**
 * The number is grouped the English way whatever the system's language: 1234 shows as 1,234.
 */
export function SectionHead({ label, count }: { label: string; count: number }) {
  return (
    <div className="mb-3 flex items-baseline gap-2">
      <h2 className="type-heading">{label}</h2>
      <span className="text-muted tabular-nums type-caption">{count.toLocaleString('en')}</span>
    </div>
  )
}

type CardSectionProps = { label: string; entries: readonly CortexCardEntry[]; now: number; children?: ReactNode }

/**
 * An empty list still draws the heading with a 0 above an empty grid. Callers that want no section
 * at all have to check the length first.
 */
export function CardSection({ label, entries, now, children }: CardSectionProps) {
  return (
    <section aria-label={label} className="mb-8">
      <SectionHead label={label} count={entries.length} />
      <ul className={CARD_GRID}>
        {entries.map((entry) => (
          <Card key={entry.key} entry={entry} now={now} />
        ))}
      </ul>
      {children}
    </section>
  )
}

/**
 * The pin controls lie over the card's corner as siblings of the big button, because a button may
 * not hold another one, and so a click on them doesn't open the card. A pinned card keeps its pin
 * in sight, while an unpinned one shows it only when wanted.
 */
function Card({ entry, now }: { entry: CortexCardEntry; now: number }) {
  const { name, icon, trail, count, countUnit, updatedAt, pin, onOpen } = entry
  const age = relativeAge(updatedAt, now)
  return (
    <li ref={passFocusOn} className="group relative">
      <button
        type="button"
        onClick={onOpen}
        className="flex w-full flex-col rounded-card border border-border bg-surface p-3 text-start transition-colors duration-80 group-hover:border-edge"
      >
        <span className="flex w-full items-center gap-2 pr-14">
          <IconTile name={icon} />
          {trail && (
            <span data-tip-cut className="line-clamp-2 text-muted type-caption">
              {trail}
            </span>
          )}
        </span>
        <span dir="auto" data-tip-cut className="mt-3 w-full truncate text-left type-strong">
          {name}
        </span>
        <span className="w-full truncate text-muted type-caption">
          {countLine(count, countUnit)}
          {age && (
            <span className="hidden group-focus-within:inline group-hover:inline"> · {CORTEX_COPY.edited(age)}</span>
          )}
        </span>
      </button>
      {pin && (
        <div className="absolute top-3 right-2 flex items-center">
          <span className={cx('flex', SHOWN_WHEN_WANTED)}>
            <ActionsMenu
              label={CORTEX_COPY.moreFor(name)}
              icon={<CallIcon name="more" className="size-4" />}
              items={[
                {
                  label: pin.pinned ? CORTEX_COPY.unpin : CORTEX_COPY.pin,
                  icon: <CortexIcon name={pin.pinned ? 'unpin' : 'pin'} />,
                  onSelect: pin.onToggle,
                },
              ]}
            />
          </span>
          <PinToggle name={name} pin={pin} className={cx(!pin.pinned && SHOWN_WHEN_WANTED)} />
        </div>
      )}
    </li>
  )
}

/** The filled pin says that it is on, so the button goes without the usual pressed background. */
export function PinToggle({ name, pin, className }: { name: string; pin: Pin; className?: string }) {
  // The wrapper takes `className`, so hiding it hides the whole control, and the button inherits
  // the `--selected` override from it.
  return (
    <span className={cx('flex [--selected:transparent]', className)}>
      <IconButton
        size="icon-small"
        label={CORTEX_COPY.pinAction(name, pin.pinned)}
        aria-pressed={pin.pinned}
        data-tip={pin.pinned ? CORTEX_COPY.pinTitle : CORTEX_COPY.pin}
        onClick={pin.onToggle}
      >
        <CortexIcon name="pin" size={14} filled={pin.pinned} />
      </IconButton>
    </span>
  )
}
