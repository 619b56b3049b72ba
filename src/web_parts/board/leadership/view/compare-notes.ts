import type { Amount } from '../model/arithmetic'
import type { BoardChange } from './board-figures'

/** What the board says of its comparisons. The notes stand in the place of a change, which is narrow. */

export const COMPARE_NOUN = 'last month'
export const NOT_ON_SHEET_COMPARE_NOTE = 'Not on the sheet yet'

export function previousRowsProblemNote(month: string): string {
  return `Couldn’t read ${month}`
}

export function noFigureToCompareNote(month: string): string {
  return `No figure for ${month}`
}

export function comparedWithSentence(noun: string): string {
  return `Compared with ${noun}.`
}

/** The same tip over another comparison. */
export function comparedWith(sourceTip: string, noun: string): string {
  return sourceTip.replace(/Compared with [^.]*\.$/, () => comparedWithSentence(noun))
}

type TileFigures = {
  readonly value: Amount
  readonly change: BoardChange | null
  readonly prior: Amount | undefined
  readonly reason: string
}

/** Says why a figure has no change. From a prior figure of 0 there is none, which needs no reason. */
export function tileNoFigureNote({ value, change, prior = null, reason }: TileFigures): string | null {
  return value !== null && change === null && prior === null ? reason : null
}
