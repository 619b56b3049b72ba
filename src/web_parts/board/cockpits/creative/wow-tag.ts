/*
 * Turns a week's percentage change into the tag that a grid cell shows, taking direction, valence,
 * word and arrow from one rounded size so that they agree.
 */
import type { WeeklyGridChangeTag } from '../../charts/changes/change-cells'
import { CHANGE_WORD } from '../../contract/change-words'
import type { Direction } from '../../series/comparison/measure-polarity'

export type WowTag = Extract<WeeklyGridChangeTag, { kind: 'change' }>

const WOW_ARROW: Readonly<Record<Direction, string | null>> = { up: '↑', down: '↓', flat: null }

/** The change of a figure since the week before, in percent. Of a cost, a rise is bad news. */
export function wowTag(pct: number | null, isCost = false): WowTag | null {
  if (pct === null || !Number.isFinite(pct)) return null
  // Rounding comes before the direction is chosen: -0.04 becomes "0.0", so it is flat, neutral and
  // has no arrow. With 12.34 on a cost, the text is "↑12.3%" and the valence is bad.
  const size = Math.abs(pct).toFixed(1)
  const direction = Number(size) === 0 ? 'flat' : pct > 0 ? 'up' : 'down'
  const arrow = WOW_ARROW[direction]
  const magnitude = `${size}%`
  return {
    kind: 'change',
    direction,
    valence: direction === 'flat' ? 'neutral' : (direction === 'up') === isCost ? 'bad' : 'good',
    word: CHANGE_WORD[direction],
    arrow,
    magnitude,
    text: `${arrow ?? ''}${magnitude}`,
    tooltip: '',
  }
}
