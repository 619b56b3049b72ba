/*
 * Turns two or more figures with units into one figure with a unit, or into a sentence that says
 * why there is none. `evaluateDerivation` first settles the unit with `combineUnits`, and
 * calculates with `applyOp` only when the units go together. A refusal is returned as a value, so
 * callers check `ok` before they read the result.
 */
import type { A2uiDeriveOp } from '../../contract/surface-spec'

/** Figures that are calculated from others, and the units that come out. */

export type OperandUnit = 'currency' | 'hours' | 'ratio' | 'count'
export type Operand = { readonly value: number; readonly unit: OperandUnit }

type Outcome<Result> = { readonly ok: true; readonly result: Result } | { readonly ok: false; readonly reason: string }

/** The units that measure an amount of something: a product of two of them means nothing. */
const DIMENSIONED: ReadonlySet<OperandUnit> = new Set(['currency', 'hours'])

export function evaluateDerivation(op: A2uiDeriveOp, operands: readonly Operand[]): Outcome<Operand> {
  const unit = combineUnits(
    op,
    operands.map((operand) => operand.unit),
  )
  if (!unit.ok) return unit
  const value = applyOp(
    op,
    operands.map((operand) => operand.value),
  )
  if (value !== null) return { ok: true, result: { value, unit: unit.result } }
  return refused(
    op === 'divide'
      ? 'The figure being divided by is zero, so this number is not calculated.'
      : 'These figures do not produce a number.',
  )
}

function combineUnits(op: A2uiDeriveOp, units: readonly OperandUnit[]): Outcome<OperandUnit> {
  const [first, second] = units
  if (!first || !second) return refused('A calculation needs at least two figures.')
  if (op === 'add' || op === 'subtract') {
    if (units.every((unit) => unit === first)) return { ok: true, result: first }
    return refused(
      `These figures are not the same kind of thing (${units.join(', ')}), so they cannot be added or subtracted.`,
    )
  }
  if (op === 'multiply') {
    const dimensioned = units.filter((unit) => DIMENSIONED.has(unit))
    // Hours times a ratio stay hours. With no amount among the units, as in a count times a ratio,
    // a count comes out.
    if (dimensioned.length < 2) return { ok: true, result: dimensioned[0] ?? 'count' }
    return refused(`Multiplying ${dimensioned.join(' by ')} gives a figure with no meaning, so this is not calculated.`)
  }
  if (units.length > 2) return refused('A division takes exactly two figures.')
  // Has to come before the check for "count": a count divided by a count is a ratio, and the next
  // line would make it a count.
  if (first === second) return { ok: true, result: 'ratio' }
  if (second === 'count') return { ok: true, result: first }
  return refused(`Dividing ${first} by ${second} needs a unit this card cannot label, so it is not calculated.`)
}

/** From left to right: "subtract" takes every later value from the first one. */
function applyOp(op: A2uiDeriveOp, values: readonly number[]): number | null {
  const [first, ...others] = values
  // Only the divisors matter here: 0 divided by 5 is a valid 0.
  if (first === undefined || (op === 'divide' && others.includes(0))) return null
  // 10, 3 and 2 subtract to 5.
  const result = others.reduce((running, value) => {
    if (op === 'add') return running + value
    if (op === 'subtract') return running - value
    return op === 'multiply' ? running * value : running / value
  }, first)
  // A product too large for a number becomes Infinity, and is no result either.
  return Number.isFinite(result) ? result : null
}

function refused(reason: string): { readonly ok: false; readonly reason: string } {
  return { ok: false, reason }
}
