let scratch = new Uint8Array()

/** Whether a text takes more than `bytes` in UTF-8. Editors ask at every key, so it allocates nothing. */
export function isLargerThan(text: string, bytes: number): boolean {
  if (text.length * 3 <= bytes) return false // No unit of a string takes more than three.
  if (scratch.length < bytes) scratch = new Uint8Array(bytes)
  return new TextEncoder().encodeInto(text, scratch.subarray(0, bytes)).read < text.length
}
