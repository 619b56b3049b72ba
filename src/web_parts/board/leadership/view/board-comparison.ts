import { monthLabel } from '../../contract/board-days'
import { previousMonthOf } from '../../contract/board-months'
import type { AgencyModelInput } from '../model/agency-input'
import { type Amount, known, roundTo } from '../model/arithmetic'
import type { ModelMonth } from '../model/model-month'
import { type BoardRowKeys, sheetRowKeys } from '../overrides/override-keys'
import type { BoardChange } from './board-figures'

/** Less than this, in percent, is no change. */
const FLAT_PCT = 0.05

/** Which way is good. */
export type Direction = 'up' | 'down' | 'neutral'
export type AmountFormat = (value: Amount) => string

/** The change from a prior figure, or `null` where there is nothing to compare. */
export type Compare = (
  current: Amount,
  prior: unknown,
  direction: Direction,
  format: AmountFormat,
  noteLossNarrowed?: boolean,
) => BoardChange | null

/** A month beside the one that it is compared with. */
export type BoardViewContext = {
  readonly current: ModelMonth
  readonly previous: ModelMonth | null
  readonly rowKeys: BoardRowKeys
  readonly previousMonth: string
  readonly previousMonthName: string
  readonly change: Compare
}

export function boardViewContext(
  current: ModelMonth,
  previous: ModelMonth | null,
  rowKeys: BoardRowKeys,
): BoardViewContext {
  const previousMonth = previous?.month ?? previousMonthOf(current.month)
  const previousMonthName = monthLabel(previousMonth)
  const change = previous ? chipAgainst(previousMonthName) : () => null
  return { current, previous, rowKeys, previousMonth, previousMonthName, change }
}

export function chipAgainst(priorMonthName: string): Compare {
  return (current, prior, direction, format, noteLossNarrowed = false) => {
    const priorAmount = known(prior)
    return boardChange({
      current,
      prior: priorAmount,
      direction,
      priorText: format(priorAmount),
      priorMonthName,
      noteLossNarrowed,
    })
  }
}

type BoardChangeRequest = {
  readonly current: Amount
  readonly prior: Amount
  readonly direction: Direction
  readonly priorText: string
  readonly priorMonthName: string
  readonly noteLossNarrowed?: boolean
}

export function boardChange(request: BoardChangeRequest): BoardChange | null {
  const { current, prior, direction, priorText, priorMonthName, noteLossNarrowed = false } = request
  const changePct = relativeChangePct(current, prior)
  if (changePct === null) return null
  const step = Math.abs(changePct) > FLAT_PCT ? Math.sign(changePct) : 0
  const arrow = step === 0 ? '→' : step > 0 ? '↑' : '↓'
  const isNarrowed = current !== null && prior !== null && current < 0 && prior < current
  return {
    text: `${arrow} ${Math.abs(changePct).toFixed(1)}%`,
    tone: step === 0 || direction === 'neutral' ? 'none' : step > 0 === (direction === 'up') ? 'good' : 'bad',
    title: `${priorMonthName}: ${priorText}${noteLossNarrowed && isNarrowed ? ' · loss narrowed' : ''}`,
  }
}

/** Of the prior figure's size: a margin that went from -10 to -4 rose. The last binary digits would tip what is flat. */
function relativeChangePct(current: Amount, prior: Amount): Amount {
  return current === null || !prior ? null : roundTo(((current - prior) / Math.abs(prior)) * 100, 6)
}

/** Keys that were handed over hold over those of the rows, which may have another name by now. */
export function rowKeysFor(input: AgencyModelInput, given?: Partial<BoardRowKeys>): BoardRowKeys {
  const own = sheetRowKeys(input)
  const keysOf = (entity: keyof BoardRowKeys) => own[entity].map((key, index) => given?.[entity]?.[index] ?? key)
  return { roster: keysOf('roster'), production: keysOf('production'), leadership: keysOf('leadership') }
}
