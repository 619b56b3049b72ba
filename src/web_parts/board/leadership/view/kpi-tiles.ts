/*
 * Builds the five headline tiles of the board. drawnKpiTiles makes them in their fixed order,
 * taking each value from the model result through HEADLINE_KPI_OF and its format and direction
 * from KPI_CHIP. kpiTiles then goes over them once more and adds a note where a figure has nothing
 * to be compared with. The FTE tile is the odd one: it shows two numbers and comes from its own
 * builder.
 */
import { monthShortLabel } from '../../contract/board-days'
import { isZelnorBudget } from '../model/agency-input'
import type { AgencyModel } from '../model/agency-model'
import type { Amount } from '../model/arithmetic'
import type { BoardViewContext } from './board-comparison'
import { type BoardFigure, figure } from './board-figures'
import {
  COMPARE_NOUN,
  comparedWithSentence,
  NOT_ON_SHEET_COMPARE_NOTE,
  noFigureToCompareNote,
  previousRowsProblemNote,
  tileNoFigureNote,
} from './compare-notes'
import { formatPlain, plainChangeText, twoDecimals, usdPerMonth } from './figure-texts'
import { BOARD_FTE_TILE_LABEL, HEADCOUNT_PREFIX, KPI_CHIP } from './kpi-rules'
import type { BoardKpiTile, KpiKey } from './leadership-board-view'
import { HEADLINE_KPI_OF } from './model-sections'
import { zelnorFteTile } from './zelnor-fte-tile'

const ZELNOR_KPI_ACCOUNTS_TIP = 'Accounts on the budget sheet’s Revenue tab that bill a retainer this month.'
const KPI_SOURCE_TIP = {
  accounts: 'Clients on the sheet’s Clients tab.',
  mrr: 'All revenue of the month: retainers, overage billing and builds.',
  gross_margin: 'What is left of the revenue after the cost of delivery.',
  operating_margin: 'What is left of the revenue after all costs.',
}

type MonthGaps = { readonly carried: boolean; readonly previousRefused?: boolean }

/** The tiles, with a note wherever there is a figure and nothing to compare it with. */
export function kpiTiles(context: BoardViewContext, { carried, previousRefused = false }: MonthGaps): BoardKpiTile[] {
  const { previous, previousMonth } = context
  const compared = monthShortLabel(previousMonth)
  // A refused read matters only when there is no previous month; once one is there, the flag is
  // ignored.
  const isRefused = !previous && previousRefused
  const missing = isRefused ? previousRowsProblemNote(compared) : noFigureToCompareNote(compared)
  const reason = carried ? NOT_ON_SHEET_COMPARE_NOTE : missing
  return drawnKpiTiles(context).map((tile) => {
    const { value, change } = tile.figure
    // For a carried month the prior is forced to null, so a tile with a value and no change gets
    // its note. Otherwise a prior of 0 counts as known, and the tile stays without one.
    const prior = previous && !carried ? HEADLINE_KPI_OF[tile.key](previous.result) : null
    const changeNote = tileNoFigureNote({ value, change, prior, reason })
    return changeNote ? { ...tile, changeNote } : tile
  })
}

function drawnKpiTiles(context: BoardViewContext): BoardKpiTile[] {
  const { result, input } = context.current
  // The profits supply the tip lines under the two margins, in dollars per month. The operating
  // margin also picks its tone here: below 0 it is negative, and an unknown margin counts as 0 for
  // that test.
  const { grossProfit, operatingProfit, operatingMarginPct } = result.pnl
  return [
    {
      ...{ key: 'accounts', label: 'Total retainer accounts', changePrefix: '', tipLines: [] },
      figure: kpiFigure(context, 'accounts'),
      sourceTip: isZelnorBudget(input) ? ZELNOR_KPI_ACCOUNTS_TIP : KPI_SOURCE_TIP.accounts,
    },
    {
      ...{ key: 'mrr', label: 'Total MRR', changePrefix: '', tipLines: [], sourceTip: KPI_SOURCE_TIP.mrr },
      figure: kpiFigure(context, 'mrr'),
    },
    result.zelnorFte ? zelnorFteTile(context, result.zelnorFte) : fteTile(context),
    {
      ...{ key: 'gross_margin', label: 'Gross margin', changePrefix: '', sourceTip: KPI_SOURCE_TIP.gross_margin },
      figure: kpiFigure(context, 'gross_margin'),
      tipLines: [usdPerMonth(grossProfit)],
    },
    {
      ...{ key: 'operating_margin', label: 'Operating margin', changePrefix: '' },
      figure: kpiFigure(context, 'operating_margin', (operatingMarginPct ?? 0) < 0 ? 'negative' : 'plain'),
      tipLines: [usdPerMonth(operatingProfit)],
      sourceTip: KPI_SOURCE_TIP.operating_margin,
    },
  ]
}

function kpiFigure(context: BoardViewContext, key: KpiKey, tone: BoardFigure['tone'] = 'plain'): BoardFigure {
  const value = HEADLINE_KPI_OF[key](context.current.result)
  // An unknown value is muted whatever tone the caller asked for, so n/a never shows as a loss.
  return figure(KPI_CHIP[key].format(value), value, value === null ? 'muted' : tone, kpiChange(context, key, value))
}

function kpiChange({ previous, change }: BoardViewContext, key: KpiKey, value: Amount) {
  const { direction, format, noteLossNarrowed } = KPI_CHIP[key]
  // The prior is read with the same function as the current value, which keeps the two sides of a
  // change on one definition.
  return change(value, previous && HEADLINE_KPI_OF[key](previous.result), direction, format, noteLossNarrowed)
}

function fteTile(context: BoardViewContext): BoardKpiTile {
  const { current, previous } = context
  // Supply goes into the text as it is, while demand gets two decimals: 7 people against a need of
  // 8.5 reads 7 / 8.50.
  const { fteSupply, fteDemand } = current.result
  const demandText = twoDecimals(fteDemand)
  const { accountsPerAccountManager, accountsPerCroStrategist, accountsPerRetentionStrategist } =
    current.input.assumptions
  // Only the text of the figure is replaced. Its value, tone and change stay those of the fte KPI,
  // so the text and the value have to be kept in step when either is altered. The tip names the
  // accounts per role because demand rests on them.
  return {
    ...{ key: 'fte', label: BOARD_FTE_TILE_LABEL, changePrefix: 'Demand ' },
    figure: { ...kpiFigure(context, 'fte'), text: `${fteSupply} / ${demandText}` },
    tipLines: previous ? headcountLines(previous.result, fteSupply) : [],
    sourceTip: [
      `${fteSupply} is the delivery roster.`,
      `${demandText} is the roles this book needs, at ${formatPlain(accountsPerAccountManager)} accounts per account manager,`,
      `${formatPlain(accountsPerCroStrategist)} per CRO strategist,`,
      `and ${formatPlain(accountsPerRetentionStrategist)} per retention strategist.`,
      comparedWithSentence(COMPARE_NOUN),
    ].join(' '),
  }
}

function headcountLines(prior: AgencyModel, supply: number): string[] {
  // From 7 to 9 people gives "Headcount 7 → 9", and equal counts give "Headcount unchanged". When
  // one side isn't known there is no line at all.
  const text = plainChangeText(prior.fteSupply, supply)
  return text === null ? [] : [HEADCOUNT_PREFIX + text]
}
