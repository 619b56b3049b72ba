import type { Amount } from '../model/arithmetic'
import type { BoardChange } from './board-figures'

/** What the board says of its comparisons. */

export const COMPARE_NOUN = 'last month'
export const NOT_ON_SHEET_COMPARE_NOTE = 'This month isn’t on the sheet yet.'

export function previousRowsProblemNote(month: string): string {
  return `The rows of ${month} couldn’t be read.`
}

export function noFigureToCompareNote(month: string): string {
  return `No figure for ${month} to compare with.`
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
