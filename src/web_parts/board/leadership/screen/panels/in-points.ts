import type { BoardKpiTile } from '../../view/leadership-board-view'

/** Smaller differences of a margin count as none. */
const FLAT_POINTS = 0.05
/** The first per cent figure after the name of the month that the tile is compared with. */
const PRIOR_MARGIN = /: ([-−]?[\d,]+(?:\.\d+)?)%/

/** A margin that went from 30% to 28.5% fell by 1.5 points, not by 5%. */
export function inPoints(tile: BoardKpiTile): BoardKpiTile {
  const { figure } = tile
  const prior = priorMarginOf(tile)
  if (!figure.change || figure.value === null || prior === null) return tile
  const points = Number((figure.value - prior).toFixed(6)) // 30.05 less 30 is a little more than 0.05.
  const isUp = points > FLAT_POINTS
  const isDown = points < -FLAT_POINTS
  const arrow = isUp ? '↑' : isDown ? '↓' : '→'
  const change = {
    ...figure.change,
    text: `${arrow} ${Math.abs(points).toFixed(1)} pts`,
    tone: isUp ? ('good' as const) : isDown ? ('bad' as const) : ('none' as const),
  }
  return { ...tile, figure: { ...figure, change } }
}

/** The tile has it in the title of its change alone: "February 2026: 36.8%". */
function priorMarginOf({ figure }: BoardKpiTile): number | null {
  const text = PRIOR_MARGIN.exec(figure.change?.title ?? '')?.[1]
  return text ? Number(text.replace('−', '-').replaceAll(',', '')) : null
}
