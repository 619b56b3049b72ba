/*
 * Makes the board line for one assumption, with its value and its change from the month before. On
 * a Zelnor Budget board, some assumptions also get a reason for being disabled.
 */
import { isZelnorBudget } from '../model/agency-input'
import type { AssumptionKey } from '../model/assumptions'
import type { BoardViewContext, Direction } from './board-comparison'
import { type BoardLine, boardLine, figure, toneOf } from './board-figures'
import { formatPlain } from './figure-texts'

/** What a Zelnor Budget board doesn't work with, and why. */
const ZELNOR_UNUSED_INPUT_REASON: Partial<Readonly<Record<AssumptionKey, string>>> = {
  offshoreRatePerHour: 'The budget sheet has no offshore hours.',
  accountsPerAccountManager: 'The budget sheet has a capacity for each person instead.',
  accountsPerCroStrategist: 'The budget sheet has a capacity for each person instead.',
  accountsPerRetentionStrategist: 'The budget sheet has a capacity for each person instead.',
}

export function assumptionLine(
  { current, previous, change }: BoardViewContext,
  key: AssumptionKey,
  label: string,
  direction: Direction,
): BoardLine {
  const value = current.input.assumptions[key]
  const disabledReason = isZelnorBudget(current.input) ? ZELNOR_UNUSED_INPUT_REASON[key] : undefined
  // Without a previous month the prior value is undefined, and the line gets no change.
  const changed = change(value, previous?.input.assumptions[key], direction, formatPlain)
  const shown = figure(formatPlain(value), value, toneOf(value), changed)
  // The field is left out when there is no reason, instead of being set to undefined.
  return boardLine(key, label, shown, disabledReason ? { disabledReason } : {})
}
