/*
 * Switches the roster between two utilisation figures and draws the chosen one as text above a
 * bar. The mode is held by the caller, which passes it to both the switch and the figure.
 */
import { SegmentedRadio } from '../../../../../renderer/shared/controls/segmented-radio'
import { cx } from '../../../../../renderer/shared/cx'
import { DASH_TEXT } from '../../view/figure-texts'
import type { BoardRosterRow, BoardUtilisation } from '../../view/leadership-board-view'

export const ROSTER_HEADERS = {
  person: 'Person',
  role: 'Role',
  today: 'Today',
  planned: 'Planned',
  capacity: 'Capacity',
  utilization: 'Utilization',
  revenue: 'Revenue managed',
  salary: 'Salary / mo',
}

/** Whose utilisation the roster shows: that of today's accounts, or of the planned ones. */
export type RosterMode = 'today' | 'planned'
/**
 * `satisfies` rejects a value that isn't a `RosterMode`, but doesn't notice a missing one, so a
 * new mode has to be added here by hand.
 */
const ROSTER_MODES = [
  { value: 'today', label: 'Today' },
  { value: 'planned', label: 'Planned' },
] as const satisfies readonly { readonly value: RosterMode; readonly label: string }[]

type RosterModeSwitchProps = {
  readonly mode: RosterMode
  readonly onChange: (mode: RosterMode) => void
  readonly disabledReason?: string | null
}

export function RosterModeSwitch({ mode, onChange, disabledReason = null }: RosterModeSwitchProps) {
  return (
    <SegmentedRadio
      label={ROSTER_HEADERS.utilization}
      options={ROSTER_MODES}
      value={mode}
      onChange={onChange}
      disabledReason={disabledReason}
    />
  )
}

type UtilisationProps = {
  readonly row: Pick<BoardRosterRow, 'utilisationToday' | 'utilisationPlanned'>
  readonly mode: RosterMode
}

export function Utilisation({ row, mode }: UtilisationProps) {
  const figure: BoardUtilisation | null = mode === 'today' ? row.utilisationToday : row.utilisationPlanned
  // Null means that there is no figure, so no bar is drawn either. A figure with a `barPct` of 0
  // still shows its text and an empty track.
  if (!figure) return <span className="text-muted">{DASH_TEXT}</span>
  // `barPct` becomes the width unchanged. At 130 the track cuts the bar off at its full width.
  const { text, hot, barPct } = figure
  return (
    <span data-utilisation={text} className="grid gap-1 tabular-nums">
      {text}
      <span aria-hidden className="block h-1 w-full overflow-hidden rounded-full bg-border">
        <span className={cx('block h-full', hot ? 'bg-warning' : 'bg-success')} style={{ width: `${barPct}%` }} />
      </span>
    </span>
  )
}
