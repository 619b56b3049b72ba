import { metricIdentity, metricOptionsFor, metricOutputUnit } from '../../registry/metric-registry'
import { cellPrintShape, rulesOutUnit } from '../../resolver/cell-numbers'
import { fieldLabelWithSource } from '../field-labels'
import { ACTION_COPY } from './action-copy'

export type BindingRefusal = 'unit_mismatch' | 'never_negative'

/** Why a spot can't be bound to a field, or null. */
export type RefuseBinding = (token: string) => BindingRefusal | null

const REFUSAL_COPY: Readonly<Record<BindingRefusal, string>> = {
  unit_mismatch: 'has another unit than the figure on the slide.',
  never_negative: 'is never negative, but the figure on the slide is.',
}

const NEGATIVE = /^\s*[-−–(]/
const NO_UNAVAILABLE_TOKENS: ReadonlyMap<string, string> = new Map()

/** Judges fields by the figure that the slide prints. */
export function refuseBindingFor(find: string): RefuseBinding {
  const shape = cellPrintShape(find)
  const isNegative = shape !== undefined && NEGATIVE.test(find)
  return (token) => {
    const unit = metricOutputUnit(token)
    if (shape && unit && rulesOutUnit(shape, unit)) return 'unit_mismatch'
    return isNegative && metricIdentity(token)?.neverNegative ? 'never_negative' : null
  }
}

export function refusalText(token: string, refusal: BindingRefusal): string {
  return `${fieldLabelWithSource(token)} ${REFUSAL_COPY[refusal]}`
}

/** The picker's rows whose unit doesn't fit. What is refused for another reason can be picked, and is refused then. */
export function pickerDisabledTokensFor(refuseBinding: RefuseBinding | undefined): ReadonlyMap<string, string> {
  if (!refuseBinding) return NO_UNAVAILABLE_TOKENS
  return new Map(
    metricOptionsFor().flatMap(({ metricKey }) =>
      refuseBinding(metricKey) === 'unit_mismatch' ? [[metricKey, ACTION_COPY.pickerUnitMismatch] as const] : [],
    ),
  )
}
