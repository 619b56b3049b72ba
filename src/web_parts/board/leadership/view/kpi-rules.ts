/*
 * Holds the fixed labels of the headline tiles and, for each KPI, the direction and format that
 * kpi-tiles.ts passes on when it writes a value and its change.
 */
import type { AmountFormat, Direction } from './board-comparison'
import { formatCount, formatPct, formatUsd, twoDecimals } from './figure-texts'
import type { KpiKey } from './leadership-board-view'

export const BOARD_FTE_TILE_LABEL = 'FTE, team / demand'
export const HEADCOUNT_PREFIX = 'Headcount '

/**
 * The flag is true or absent, and kpiChange passes it to change as its last argument.
 */
type ChipRule = { readonly direction: Direction; readonly format: AmountFormat; readonly noteLossNarrowed?: true }

/** How the change of each tile reads. */
export const KPI_CHIP: Readonly<Record<KpiKey, ChipRule>> = {
  accounts: { direction: 'up', format: formatCount },
  mrr: { direction: 'up', format: formatUsd },
  fte: { direction: 'up', format: twoDecimals },
  gross_margin: { direction: 'up', format: formatPct },
  operating_margin: { direction: 'up', format: formatPct, noteLossNarrowed: true },
}
