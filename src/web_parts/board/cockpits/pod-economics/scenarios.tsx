/*
 * Draws the snapshots as a radio group that looks like a table, beside a switch between today's
 * and planned figures. Neither the choice nor the mode is kept here: both come in as props, and
 * clicks and keys go back through the callbacks. A row's id ties it together, as the value that is
 * picked, compared with the selection and offered to the key handler.
 */
import { memo, type ReactNode } from 'react'
import { moveRadioSelection, SegmentedRadio } from '../../../../renderer/shared/controls/segmented-radio'
import { cx } from '../../../../renderer/shared/cx'
import { FoundationButton } from '../../../kit/controls/foundation-button'
import { CockpitPanel } from '../../leadership/controls/cockpit-panel'
import { formatUsd } from '../../leadership/view/figure-texts'
import { BlankCell } from './blank-cell'
import { ChangeChip } from './change-chip'
import type { PodEconomicsMode } from './planned-snapshot'
import { POD_ECONOMICS_SECTIONS_COPY } from './pod-economics-copy'
import { formatPct, type ScenarioRow } from './pod-economics-model'
import { ToneTag } from './sheet-cells'

const COPY = POD_ECONOMICS_SECTIONS_COPY
/**
 * The literal types from `as const` let the values pass as a PodEconomicsMode.
 */
const MODES = [
  { value: 'today', label: COPY.today },
  { value: 'planned', label: COPY.planned },
] as const
/** The last two columns show only where there is room. */
const GRID_CLASS = 'grid @2xl:grid-cols-5 grid-cols-[2fr_1fr] gap-x-4 px-4'
const WIDE_CELL_CLASS = '@2xl:block hidden text-right tabular-nums'

interface ModeSwitchProps {
  readonly mode: PodEconomicsMode
  readonly onChange: (mode: PodEconomicsMode) => void
}

/** Between today's figures and a planned snapshot. */
export function ModeSwitch({ mode, onChange }: ModeSwitchProps) {
  return <SegmentedRadio label={COPY.modeSwitch} options={MODES} value={mode} onChange={onChange} />
}

interface ScenariosProps {
  readonly rows: readonly ScenarioRow[]
  readonly mode: PodEconomicsMode
  /** The id of a snapshot. */
  readonly selected: string
  readonly onModeChange: (mode: PodEconomicsMode) => void
  /**
   * Gets the row's id, from a click as well as from a key that moves the selection.
   */
  readonly onPick: (id: string) => void
}

/**
 * The memo compares props by identity, so it saves a render only while the parent passes the same
 * rows array and callbacks.
 */
export const Scenarios = memo(function Scenarios({ rows, mode, selected, onModeChange, onPick }: ScenariosProps) {
  // The one row that Tab reaches. Without the fallback to the first row, a selected id that
  // matches no row would give every button a tabIndex of -1 and shut the keyboard out of the
  // group.
  const tabStop = rows.find(({ id }) => id === selected) ?? rows[0]
  const aside = (
    <>
      <ModeSwitch mode={mode} onChange={onModeChange} />
      <FoundationButton size="sm" disabledReason={COPY.saveComingLater}>
        {COPY.saveScenario}
      </FoundationButton>
    </>
  )
  return (
    <CockpitPanel title={COPY.scenarios} region="scenarios" aside={aside}>
      <div className="@container rounded-card border border-border bg-surface">
        <div aria-hidden className={cx(GRID_CLASS, 'py-2 text-muted type-label')}>
          {COPY.scenarioHeaders.map((header, column) => (
            <span key={header} className={HEADER_CLASS[Math.min(column, 2)]}>
              {header}
            </span>
          ))}
        </div>
        <div
          role="radiogroup"
          aria-label={COPY.scenarios}
          onKeyDown={(event) => moveRadioSelection(event, rows.map(optionOf), selected, onPick)}
        >
          {rows.map((row) => (
            // biome-ignore lint/a11y/useSemanticElements: the group handles its own keys and tab stop.
            <button
              key={row.id}
              type="button"
              role="radio"
              aria-checked={row.id === selected}
              data-radio-value={row.id}
              tabIndex={row === tabStop ? 0 : -1}
              onClick={() => onPick(row.id)}
              className={cx(
                GRID_CLASS,
                'w-full items-start border-divider border-t py-3 text-left hover:bg-hover focus-visible:-outline-offset-2 chosen:bg-selected',
              )}
            >
              <ScenarioCells row={row} isSelected={row.id === selected} />
            </button>
          ))}
        </div>
      </div>
    </CockpitPanel>
  )
})

/**
 * Indexed by column, with everything from the third on sharing the last entry through
 * `Math.min(column, 2)`. These have to match the cells of ScenarioCells, or headers and figures
 * hide at different widths.
 */
const HEADER_CLASS = ['@2xl:col-span-2', 'text-right', WIDE_CELL_CLASS]
const optionOf = ({ id, name }: ScenarioRow) => ({ value: id, label: name })

/**
 * Returns bare spans, because the button around them is the grid. A live row shows its tag even if
 * it also has a change. With a null contribution neither appears, since PlanFigure drops its
 * children then.
 */
function ScenarioCells({ row, isSelected }: { readonly row: ScenarioRow; readonly isSelected: boolean }) {
  const { name, caption, live, contribution, change, operatingMargin, operatingMarginPct, idleCost } = row
  return (
    <>
      <span className="@2xl:col-span-2 min-w-0">
        <span className={cx('block', isSelected && 'font-semibold')}>{name}</span>
        <span className="block text-secondary type-caption">{caption}</span>
      </span>
      <span className="text-right tabular-nums">
        <PlanFigure amount={contribution}>
          {live ? <ToneTag tone="green">{COPY.live}</ToneTag> : change && <ChangeChip change={change} />}
        </PlanFigure>
      </span>
      <span className={WIDE_CELL_CLASS}>
        <PlanFigure amount={operatingMargin}>
          <span className="text-secondary type-caption">
            {operatingMarginPct !== null && formatPct(operatingMarginPct, 2)}
          </span>
        </PlanFigure>
      </span>
      <span className={WIDE_CELL_CLASS}>
        <PlanFigure amount={idleCost} />
      </span>
    </>
  )
}

/** What isn't in the snapshot is blank, without anything under it. */
function PlanFigure({ amount, children }: { readonly amount: number | null; readonly children?: ReactNode }) {
  // Tests for null and not for falsiness, so an amount of 0 is still written out as a figure.
  if (amount === null) return <BlankCell title={COPY.notInSnapshot} />
  return (
    <>
      <span className="block">{formatUsd(amount)}</span>
      {children}
    </>
  )
}
