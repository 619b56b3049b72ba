/**
 * For a button whose row leaves, or that changes its own meaning: the next row moves up under the pointer at once, and
 * the second half of a double click would act again.
 */
export function isFirstClick({ detail }: { readonly detail: number }): boolean {
  return detail <= 1
}
