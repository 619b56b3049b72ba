/** The values without `value`, or with it at their end if they lacked it. */
export function toggled<Value>(values: readonly Value[], value: Value): Value[] {
  return values.includes(value) ? values.filter((other) => other !== value) : [...values, value]
}

export function toggledSet<Value>(values: ReadonlySet<Value>, value: Value): ReadonlySet<Value> {
  return new Set(toggled([...values], value))
}
