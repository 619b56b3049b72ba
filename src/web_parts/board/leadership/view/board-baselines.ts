/*
 * Replaces the month-over-month changes of a finished board view with changes against a baseline.
 * The headline figures of several months are first averaged into one set, which a caller puts into
 * a baseline with its name and wording. `applyBoardBaselines` then redraws the tiles, the
 * waterfall and the cockpit's waterfall, taking most current values from the view's own headline.
 * The view that was passed in isn't changed.
 */
import { type Amount, div, known, sumKnown } from '../model/arithmetic'
import { COCKPIT_WATERFALL_LABELS } from '../model/cockpit-waterfall'
import { chipAgainst } from './board-comparison'
import { COCKPIT_NO_FIGURE, cockpitVs } from './cockpit-view'
import type { CockpitWaterfall } from './cockpit-view-schema'
import { comparedWith, noFigureToCompareNote, tileNoFigureNote } from './compare-notes'
import { plainChangeText } from './figure-texts'
import { HEADCOUNT_PREFIX, KPI_CHIP } from './kpi-rules'
import type {
  BoardHeadlineFigures,
  BoardKpiTile,
  BoardWaterfallRow,
  LeadershipBoardView,
} from './leadership-board-view'
import { waterfallChange } from './waterfall-section'
import { ZELNOR_KPI_FTE_SOURCE_TIP } from './zelnor-fte-tile'

/** Draws a board against other months than the one before: last year, a quarter, a range. */

export type BoardBaseline = {
  /** The average of the months. `null` when there is nothing to compare with. */
  readonly figures: BoardHeadlineFigures | null
  /** How the changes name it: "Q3 2026". */
  readonly priorName: string
  /**
   * Names the baseline inside a sentence, as in "last quarter". If it is empty, notes use
   * `priorName` and the headcount tile keeps its source tip.
   */
  readonly noun: string
  /** Stands in for the changes. */
  readonly note?: string
}

export type BoardBaselines = {
  /** `null` keeps the comparison with the month before. */
  readonly kpis: BoardBaseline | null
  /**
   * Covers the cockpit's waterfall as well, if the view has one.
   */
  readonly waterfall: BoardBaseline | null
}

type Figures = Readonly<Record<string, Amount>>

/**
 * Averages key by key: 4,000 and 6,000 give 5,000. The KPI and waterfall keys come from the first
 * month, so a key that only a later month has is dropped. No months give `null`.
 */
export function averageHeadlineFigures(months: readonly BoardHeadlineFigures[]): BoardHeadlineFigures | null {
  const [first] = months
  if (!first) return null
  const means = (keys: readonly string[], figuresOf: (month: BoardHeadlineFigures) => Figures | undefined) =>
    Object.fromEntries(keys.map((key) => [key, meanOf(months.map((month) => figuresOf(month)?.[key]))]))
  // One month without cockpit figures leaves the whole cockpit average out. Its rows then show
  // that there is no figure, and not a mean of fewer months.
  const hasCockpit = months.every(({ cockpit }) => cockpit)
  return {
    kpis: means(Object.keys(first.kpis), ({ kpis }) => kpis),
    waterfall: means(Object.keys(first.waterfall), ({ waterfall }) => waterfall),
    ...(hasCockpit && { cockpit: means(Object.keys(COCKPIT_WATERFALL_LABELS), ({ cockpit }) => cockpit) }),
  }
}

/** One unknown month makes it unknown. */
function meanOf(values: readonly unknown[]): Amount {
  return div(sumKnown(values), values.length)
}

export function applyBoardBaselines(
  view: LeadershipBoardView,
  { kpis, waterfall }: BoardBaselines,
): LeadershipBoardView {
  // Gives back the same object, so a caller can tell by identity that nothing changed.
  if (!kpis && !waterfall) return view
  const current = view.headline ?? null
  const { cockpitView } = view
  // Holds the cockpit's waterfall itself, not a boolean, so that it can be passed on below with
  // its type narrowed.
  const isCockpitCompared = waterfall && cockpitView?.waterfall
  return {
    ...view,
    ...(kpis && { kpis: tilesAgainst(view.kpis, current, kpis) }),
    ...(waterfall && { waterfall: waterfallAgainst(view.waterfall, current, waterfall) }),
    ...(isCockpitCompared && {
      cockpitView: {
        ...cockpitView,
        waterfall: cockpitWaterfallAgainst(isCockpitCompared, waterfall.figures?.cockpit ?? null),
      },
    }),
  }
}

function tilesAgainst(
  tiles: readonly BoardKpiTile[],
  current: BoardHeadlineFigures | null,
  baseline: BoardBaseline,
): BoardKpiTile[] {
  const { figures, priorName, noun } = baseline
  const compare = chipAgainst(priorName)
  // The old note spoke of the month before, so it is taken off first. Otherwise it would stay on
  // tiles that get no new note.
  return tiles.map(({ changeNote: _spokeOfLastMonth, ...tile }) => {
    const { direction, format, noteLossNarrowed } = KPI_CHIP[tile.key]
    const value = current?.kpis[tile.key] ?? null
    const change = figures ? compare(value, figures.kpis[tile.key], direction, format, noteLossNarrowed) : null
    const changeNote = noteAgainst(tile, change, baseline)
    const compared = { ...tile, figure: { ...tile.figure, change }, ...(changeNote && { changeNote }) }
    // Such a headcount tile has no team to count, so it keeps its tip lines and source tip as they
    // are.
    const hasNoTeam = tile.sourceTip === ZELNOR_KPI_FTE_SOURCE_TIP && tile.figure.value === null
    if (tile.key !== 'fte' || hasNoTeam) return compared
    const headcount = figures ? plainChangeText(known(figures.kpis.headcount), known(current?.kpis.headcount)) : null
    // The old headcount line goes before the new one is put on top, or the tip would have two that
    // disagree.
    const otherLines = tile.tipLines.filter((line) => !line.startsWith(HEADCOUNT_PREFIX))
    return {
      ...compared,
      tipLines: headcount === null ? otherLines : [HEADCOUNT_PREFIX + headcount, ...otherLines],
      sourceTip: noun ? comparedWith(tile.sourceTip, noun) : tile.sourceTip,
    }
  })
}

/** Why a tile has no change against the baseline. */
function noteAgainst(
  { key, figure }: Pick<BoardKpiTile, 'key' | 'figure'>,
  change: BoardKpiTile['figure']['change'],
  { figures, priorName, noun, note }: BoardBaseline,
): string | null {
  // A tile without a figure needs no reason, and neither does one that has a change.
  if (figure.value === null || change) return null
  if (!figures) return note ?? null
  const reason = noFigureToCompareNote(noun || priorName)
  // A prior of 0 also ends in no change, since nothing can be divided by it. The prior is passed
  // along so that this can be told from a missing one.
  return tileNoFigureNote({ value: figure.value, change, prior: known(figures.kpis[key]), reason })
}

function waterfallAgainst(
  rows: readonly BoardWaterfallRow[],
  current: BoardHeadlineFigures | null,
  { figures, priorName }: BoardBaseline,
): BoardWaterfallRow[] {
  const compare = chipAgainst(priorName)
  return rows.map((row) => {
    // Without a headline the current value is `null`, and the row gets no change.
    const value = current?.waterfall[row.key] ?? null
    return {
      ...row,
      change: figures ? waterfallChange(compare, row.key, value, known(figures.waterfall[row.key])) : null,
    }
  })
}

/** Without figures there is nothing to compare with, which isn't the same as a line that is new. */
function cockpitWaterfallAgainst(waterfall: CockpitWaterfall, figures: Figures | null): CockpitWaterfall {
  return {
    ...waterfall,
    rows: waterfall.rows.map((row) => {
      const vs = figures
        ? cockpitVs(row.monthly.value, figures[row.key])
        : ({ kind: 'none', text: COCKPIT_NO_FIGURE } as const)
      return { ...row, vs }
    }),
  }
}
