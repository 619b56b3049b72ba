/**
 * How alike two texts are, from 0 to 1, by their pairs of neighbouring characters. Texts of such different lengths that
 * they can't reach `least` aren't compared, and give 0.
 */
export function bigramSimilarity(one: string, other: string, least = 0): number {
  if (one.length < 2 || other.length < 2) return one === other ? 1 : 0
  const pairs = one.length + other.length - 2
  if ((2 * (Math.min(one.length, other.length) - 1)) / pairs < least) return 0
  const counts = new Map<number, number>()
  for (let at = 0; at < one.length - 1; at += 1) {
    const pair = pairAt(one, at)
    counts.set(pair, (counts.get(pair) ?? 0) + 1)
  }
  let overlap = 0
  for (let at = 0; at < other.length - 1; at += 1) {
    const pair = pairAt(other, at)
    const left = counts.get(pair)
    if (left) {
      overlap += 1
      counts.set(pair, left - 1)
    }
  }
  return (2 * overlap) / pairs
}

/** As one number: every keystroke in a picker compares hundreds of texts. */
function pairAt(text: string, at: number): number {
  return text.charCodeAt(at) * 0x10000 + text.charCodeAt(at + 1)
}
