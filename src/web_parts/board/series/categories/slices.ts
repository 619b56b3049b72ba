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
  const sums = new Map<string, number>()
  for (const { label, value } of slices) sums.set(label, (sums.get(label) ?? 0) + value)
  return Array.from(sums, ([label, value]) => ({ label, value }))
}
