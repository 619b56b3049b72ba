/** A figure, or `null` when it isn't known. What is worked out from an unknown figure is unknown too. */
export type Amount = number | null

/** Small enough to change only what lies a rounding error above a whole number. */
const CEIL_EPSILON = 1e-9

export function known(value: unknown): Amount {
  return typeof value === 'number' && Number.isFinite(value) ? value : null
}

export function add(...operands: readonly unknown[]): Amount {
  return sumKnown(operands)
}

export function sub(from: unknown, amount: unknown): Amount {
  return both(from, amount, (left, right) => left - right)
}

export function mul(one: unknown, other: unknown): Amount {
  return both(one, other, (left, right) => left * right)
}

export function div(amount: unknown, by: unknown): Amount {
  return known(by) === 0 ? null : both(amount, by, (left, right) => left / right)
}

export function divByPositive(amount: unknown, by: unknown): Amount {
  return (known(by) ?? 0) > 0 ? div(amount, by) : null
}

/** In points. A share of nothing, or of less than nothing, says nothing. */
export function pct(part: unknown, base: unknown): Amount {
  return mul(divByPositive(part, base), 100)
}

/** Halves round up. The last binary digits are dropped first, or 1.005 would round down. */
export function roundTo(value: unknown, digits: number): Amount {
  const amount = known(value)
  if (amount === null) return null
  const factor = 10 ** digits
  return Math.round(Number((amount * factor).toPrecision(13))) / factor + 0 // Adding 0 turns -0 into 0.
}

export function roundWhole(value: unknown): Amount {
  return roundTo(value, 0)
}

export function hundredths(value: unknown): Amount {
  return roundTo(value, 2)
}

/** Unknown as soon as one member is. */
export function sumKnown(values: readonly unknown[]): Amount {
  let total = 0
  for (const value of values) {
    const amount = known(value)
    if (amount === null) return null
    total += amount
  }
  return total
}

/** The total of the known members. Unknown when there is none. */
export function sumListed(values: readonly unknown[]): Amount {
  const amounts = values.map(known).filter((amount) => amount !== null)
  return amounts.length > 0 ? sumKnown(amounts) : null
}

/** How many more accounts close a gap in revenue. */
export function ceilAccountsForPositiveGap(gap: Amount, averageRetainer: Amount): Amount {
  const accounts = divByPositive(gap, averageRetainer)
  return accounts === null ? null : Math.ceil(accounts - CEIL_EPSILON)
}

function both(one: unknown, other: unknown, combine: (left: number, right: number) => number): Amount {
  const left = known(one)
  const right = known(other)
  return left === null || right === null ? null : known(combine(left, right))
}
