/*
 * Draws the destinations as an indented tree with at most one checked row, and reports a choice
 * through onSelect. The parent owns the selected key; the set of expanded rows lives here. The
 * tree and that set give a flat list of visible rows, from which come the rows to draw, the radios
 * that the arrow keys walk through and the single tab stop. Up and down move the focus and choose
 * at once, while left and right work on the branches.
 */
import { type KeyboardEvent, useEffect, useMemo, useRef, useState } from 'react'
import { cx } from '../../shared/cx'
import { CallIcon } from '../../shared/icons/call-icon'
import { CortexIcon } from '../../shared/icons/cortex-icon'
import { CORTEX_COPY } from '../cortex-copy'
import {
  type CortexDestination,
  type DestinationRow,
  destinationPath,
  type VisibleRow,
  visibleRows,
} from './destinations'

/**
 * Deeper rows keep the indent of level 6, so their names don't run out of width. Level 2 gets
 * 2.5rem, and level 6 and below get 7.5rem.
 */
const MAX_INDENT_STEPS = 6
const INDENT_REM = 1.25
const NAME_CLASS = 'flex min-h-8 min-w-0 flex-1 items-center gap-2 px-2 text-start any-pointer-coarse:min-h-11'

type AddWhereProps = {
  tree: readonly DestinationRow[]
  selectedKey: string
  /** Why a destination can't be chosen for what is being added. */
  unavailable?: (destination: CortexDestination) => string | null
  /** A write is running: nothing can be chosen. */
  frozen: boolean
  onSelect: (key: string) => void
}

/** The destination picker: a tree of radio rows. The selection stays when its row is collapsed out of sight. */
export function AddWhere({ tree, selectedKey, unavailable, frozen, onSelect }: AddWhereProps) {
  // The path ends with the selected row itself, so the slice leaves its ancestors: for a path of
  // three keys the first two are opened and the third comes into view. This runs for the first
  // render only; a later selectedKey opens nothing.
  const [expanded, setExpanded] = useState(() => new Set(destinationPath(tree, selectedKey).slice(0, -1)))
  const rows = useMemo(() => visibleRows(tree, expanded), [tree, expanded])
  const groupRef = useRef<HTMLDivElement>(null)
  // React sets an entry to null when its button goes away, so a key can outlive its element.
  const radios = useRef(new Map<string, HTMLElement | null>())

  // A row without a destination also gives null, so null alone doesn't mean that a row can be
  // chosen.
  const reasonOf = ({ destination }: DestinationRow) => (destination && unavailable?.(destination)) ?? null
  // Rows with a reason are kept, so that the arrow keys reach them and the reason can be read.
  const choosable = rows.map(({ row }) => row).filter(({ destination }) => destination)
  const available = choosable.filter((row) => !reasonOf(row))
  // Undefined when the selected row is hidden in a collapsed branch or has a reason, although
  // selectedKey still names it.
  const checked = available.find(({ key }) => key === selectedKey)
  // One radio at most is in the tab order. With nothing checked, the first available row takes
  // that part.
  const tabStop = checked ?? available[0]

  // Runs once, after the first render has put the tab stop into the DOM. With no available row
  // there is none, and the focus stays where it was.
  useEffect(() => groupRef.current?.querySelector<HTMLElement>('[role="radio"][tabindex="0"]')?.focus(), [])

  function choose(row: DestinationRow) {
    // aria-disabled doesn't stop a click as disabled would, so the choice is turned down here.
    if (!frozen && !reasonOf(row)) onSelect(row.key)
  }
  function setOpen(key: string, open: boolean) {
    setExpanded((keys) => new Set(open ? [...keys, key] : [...keys].filter((other) => other !== key)))
  }
  function onRadioKey(event: KeyboardEvent, { row, parentKey, open }: VisibleRow) {
    if (!event.key.startsWith('Arrow')) return
    event.preventDefault()
    // A row without children can get into the set this way, but visibleRows doesn't count it as
    // open.
    if (event.key === 'ArrowRight') return setOpen(row.key, true)
    // An open row closes first; the next press moves to its parent without choosing it. A parent
    // that has no radio isn't in the map, so the focus stays.
    if (event.key === 'ArrowLeft') return open ? setOpen(row.key, false) : radios.current.get(parentKey ?? '')?.focus()
    // There is no wrapping: with three radios, down from index 2 reads index 3 and up from index 0
    // reads index -1, both undefined.
    const next = choosable[choosable.indexOf(row) + (event.key === 'ArrowDown' ? 1 : -1)]
    if (!next) return
    // The focus moves even onto a row with a reason, or while frozen. The choice below is then
    // turned down and the selection stays.
    radios.current.get(next.key)?.focus()
    choose(next)
  }

  return (
    <div
      ref={groupRef}
      role="radiogroup"
      aria-label={CORTEX_COPY.destinations}
      className="h-72 overflow-y-auto rounded-card border border-border p-1"
    >
      {rows.map((visible) => {
        const { row, open } = visible
        const reason = reasonOf(row)
        return (
          <div
            key={row.key}
            style={{ paddingLeft: `${Math.min(row.level, MAX_INDENT_STEPS) * INDENT_REM}rem` }}
            className="flex items-center"
          >
            <ExpandButton {...visible} onToggle={() => setOpen(row.key, !open)} />
            {row.destination ? (
              // biome-ignore lint/a11y/useSemanticElements: native radios would wrap around and skip the rows with a reason.
              <button
                ref={(element) => void radios.current.set(row.key, element)}
                type="button"
                role="radio"
                aria-checked={row === checked}
                aria-disabled={frozen || reason !== null}
                aria-description={reason ?? undefined}
                data-tip={reason}
                tabIndex={row === tabStop ? 0 : -1}
                onClick={() => choose(row)}
                onKeyDown={(event) => onRadioKey(event, visible)}
                className={cx(
                  NAME_CLASS,
                  'rounded-control -outline-offset-2 usable:hover:bg-hover unusable:cursor-not-allowed chosen:bg-selected chosen:font-medium',
                  reason && 'text-muted',
                )}
              >
                <RowName row={row} />
                {row === checked && <CallIcon name="check" className="size-4 shrink-0 text-accent" />}
              </button>
            ) : (
              <span className={cx(NAME_CLASS, 'text-muted')}>
                <RowName row={row} />
              </span>
            )}
          </div>
        )
      })}
    </div>
  )
}

/** A row with a radio is opened by the arrow keys. One without needs this button in the tab order. */
function ExpandButton({ row, open, onToggle }: VisibleRow & { onToggle: () => void }) {
  // The empty box is as wide as the button, so names on the same level line up.
  if (row.children.length === 0) return <span className="size-6 shrink-0" />
  return (
    <button
      type="button"
      aria-label={CORTEX_COPY.toggleRow(row.name, open)}
      aria-expanded={open}
      tabIndex={row.destination ? -1 : 0}
      onClick={onToggle}
      className="touch-target grid size-6 shrink-0 place-items-center rounded-control text-secondary -outline-offset-2 hover:bg-hover"
    >
      <CallIcon name={open ? 'chevronDown' : 'chevronRight'} className="size-3.5" />
    </button>
  )
}

function RowName({ row }: { row: DestinationRow }) {
  return (
    <>
      <CortexIcon name={row.icon} size={14} />
      <span dir="auto" data-tip-cut className="flex-1 truncate text-left">
        {row.name}
      </span>
    </>
  )
}
