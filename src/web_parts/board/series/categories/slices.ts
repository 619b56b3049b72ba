type Slice = { readonly label: string; readonly value: number }

/** Largest first. Equal values keep their order, and a negative value stands behind 0. Every chart ranks by this. */
export function rankCategories<S extends Slice>(slices: readonly S[]): S[] {
  return slices.toSorted((a, b) => b.value - a.value)
}

export function withoutZeroSlices<S extends Slice>(slices: readonly S[]): { kept: S[]; zerosOmitted: number } {
  const kept = slices.filter((slice) => slice.value !== 0)
  return { kept, zerosOmitted: slices.length - kept.length }
}

/** One slice for each label, where it first stood. */
export function sumByLabel(slices: readonly Slice[]): Slice[] {
  if (isInStrictOrder(slices)) return [...slices]
  const sums = new Map<string, { label: string; value: number }>()
  for (const { label, value } of slices) {
    const sum = sums.get(label)
    if (sum) sum.value += value
    else sums.set(label, { label, value })
  }
  return [...sums.values()]
}

/** As the dates of most files are: no label can repeat then, and a large map is slow to fill. */
function isInStrictOrder(slices: readonly Slice[]): boolean {
  const isDescending = (slices[0]?.label ?? '') > (slices[1]?.label ?? '')
  return slices.every(({ label }, place) => {
    const previous = slices[place - 1]?.label
    return previous === undefined || (isDescending ? label < previous : label > previous)
  })
}
