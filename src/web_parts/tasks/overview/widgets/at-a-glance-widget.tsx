/*
 * Shows the chosen figures of a place as a strip, with a checkbox item in the card's menu for each
 * known figure. The choice is read from the card's config and no copy is held here. A toggle hands
 * a new config to the parent, and the strip changes once that config comes back as a prop.
 */
import { GLANCE_CELLS, type GlanceCell } from '../../../../bridge/tasks/task-pages'
import { HealthStrip } from '../health-strip'
import { OVERVIEW_COPY } from '../overview-copy'
import type { CardConfig, GlanceStat } from '../overview-read'
import { WidgetFailed, WidgetKebab, WidgetShell } from '../widget-shell'

const CELL_LABELS: Readonly<Record<GlanceCell, string>> = {
  total: 'All tasks',
  open: 'Open',
  overdue: 'Overdue',
  due_this_week: 'Due this week',
  unassigned: 'Unassigned',
  done: 'Done',
}
const DEFAULT_CELLS: readonly GlanceCell[] = ['open', 'overdue', 'due_this_week', 'done']

type AtAGlanceWidgetProps = {
  readonly cardId: string
  readonly config: CardConfig
  readonly stats: readonly GlanceStat[] | null
  readonly onConfigChange: (config: CardConfig) => void
  readonly onDelete: () => void
}

/** The figures of a place that the person has chosen. */
export function AtAGlanceWidget({ cardId, config, stats, onConfigChange, onDelete }: AtAGlanceWidgetProps) {
  const visible = visibleCellsOf(config)
  const items = GLANCE_CELLS.map((cell) => {
    const checked = visible.includes(cell)
    // Built from the cells now in effect, defaults included. Unticking `overdue` on an
    // unconfigured card therefore stores open, due_this_week and done.
    const next = checked ? visible.filter((other) => other !== cell) : [...visible, cell]
    return {
      label: CELL_LABELS[cell],
      role: 'menuitemcheckbox',
      checked,
      onSelect: () => onConfigChange({ ...config, visibleCells: next }),
    } as const
  })
  return (
    <WidgetShell
      id={cardId}
      title={OVERVIEW_COPY.glance}
      fullWidth
      menu={<WidgetKebab ariaLabel={OVERVIEW_COPY.glanceOptions} items={items} onDelete={onDelete} />}
    >
      {stats ? (
        <HealthStrip
          stats={stats.filter(({ key }) => visible.some((cell) => cell === key))}
          className="px-4 pt-1 pb-5"
        />
      ) : (
        <WidgetFailed title={OVERVIEW_COPY.glanceFailed} />
      )}
    </WidgetShell>
  )
}

/** In the order in which the person turned them on. The figures show in the server's. */
function visibleCellsOf({ visibleCells }: CardConfig): readonly GlanceCell[] {
  // Only a value that isn't an array falls back to the defaults. An empty array stays empty, so a
  // person can switch off every figure. Unknown entries drop out: `['open', 'x']` gives
  // `['open']`.
  if (!Array.isArray(visibleCells)) return DEFAULT_CELLS
  return visibleCells.flatMap((stored) => GLANCE_CELLS.find((cell) => cell === stored) ?? [])
}
