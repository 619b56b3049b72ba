// A line diff with bounded memory. After the common start and end, a small middle gets a longest common subsequence.
// A large one is split around the lines that occur once on each side, or else shown as replaced whole.

export const MAX_LCS_CELLS = 1_000_000

export type DiffLine = { readonly kind: 'context' | 'added' | 'removed'; readonly text: string }

type Lines = readonly string[]
/** A line's index on the old side and on the new one. */
type Anchor = { readonly a: number; readonly b: number }

/** The empty text has no lines, so that a first version shows nothing as removed. */
export const linesOf = (text: string): Lines => (text === '' ? [] : text.split(/\r?\n/))

export function computeLineDiffLines(a: Lines, b: Lines): DiffLine[] {
  const diff: DiffLine[] = []
  addDiff(diff, a, b)
  return diff
}

function addDiff(diff: DiffLine[], a: Lines, b: Lines): void {
  const shorter = Math.min(a.length, b.length)
  let prefix = 0
  while (prefix < shorter && a[prefix] === b[prefix]) prefix++
  let suffix = 0
  while (prefix + suffix < shorter && a[a.length - 1 - suffix] === b[b.length - 1 - suffix]) suffix++

  addAll(diff, 'context', a.slice(0, prefix))
  diffMiddle(diff, a.slice(prefix, a.length - suffix), b.slice(prefix, b.length - suffix))
  addAll(diff, 'context', a.slice(a.length - suffix))
}

function diffMiddle(diff: DiffLine[], a: Lines, b: Lines): void {
  const isSmall = a.length * b.length <= MAX_LCS_CELLS
  const anchors = isSmall ? [] : orderedAnchors(a, b)
  if (isSmall) {
    addLongestCommon(diff, a, b)
  } else if (anchors.length > 0) {
    diffAroundAnchors(diff, a, b, anchors)
  } else {
    addAll(diff, 'removed', a)
    addAll(diff, 'added', b)
  }
}

function addLongestCommon(diff: DiffLine[], a: Lines, b: Lines): void {
  const commonFrom = commonLengths(a, b)
  let i = 0
  let j = 0
  while (i < a.length && j < b.length) {
    if (a[i] === b[j]) {
      diff.push({ kind: 'context', text: a[i++] ?? '' })
      j++
    } else if (commonFrom(i + 1, j) >= commonFrom(i, j + 1)) diff.push({ kind: 'removed', text: a[i++] ?? '' })
    else diff.push({ kind: 'added', text: b[j++] ?? '' })
  }
  addAll(diff, 'removed', a.slice(i))
  addAll(diff, 'added', b.slice(j))
}

function diffAroundAnchors(diff: DiffLine[], a: Lines, b: Lines, anchors: readonly Anchor[]): void {
  let from: Anchor = { a: 0, b: 0 }
  for (const anchor of anchors) {
    addDiff(diff, a.slice(from.a, anchor.a), b.slice(from.b, anchor.b))
    diff.push({ kind: 'context', text: a[anchor.a] ?? '' })
    from = { a: anchor.a + 1, b: anchor.b + 1 }
  }
  addDiff(diff, a.slice(from.a), b.slice(from.b))
}

function addAll(diff: DiffLine[], kind: DiffLine['kind'], lines: Lines): void {
  for (const text of lines) diff.push({ kind, text })
}

/** Gives the length of the longest common subsequence of `a` from `i` on and `b` from `j` on. */
function commonLengths(a: Lines, b: Lines) {
  const width = b.length + 1
  const table = new Uint32Array((a.length + 1) * width)
  const lengthAt = (i: number, j: number) => table[i * width + j] ?? 0
  for (let i = a.length - 1; i >= 0; i--) {
    for (let j = b.length - 1; j >= 0; j--) {
      table[i * width + j] =
        a[i] === b[j] ? lengthAt(i + 1, j + 1) + 1 : Math.max(lengthAt(i + 1, j), lengthAt(i, j + 1))
    }
  }
  return lengthAt
}

/** Of the lines that occur once on each side, the longest chain that has the same order on both: patience sorting. */
function orderedAnchors(a: Lines, b: Lines): Anchor[] {
  type Link = Anchor & { readonly previous: Link | undefined }
  /** By chain length less one: the chain of that length that ends earliest in `b`. */
  const tails: Link[] = []
  for (const [indexInA, indexInB] of uniquePairs(a, b).entries()) {
    if (indexInB < 0) continue
    let low = 0
    let high = tails.length
    while (low < high) {
      const middle = (low + high) >> 1
      if ((tails[middle]?.b ?? 0) < indexInB) low = middle + 1
      else high = middle
    }
    tails[low] = { a: indexInA, b: indexInB, previous: tails[low - 1] }
  }

  const chain: Anchor[] = []
  for (let link = tails.at(-1); link; link = link.previous) chain.push(link)
  return chain.reverse()
}

const MISSING = -1
const REPEATED = -2

/**
 * For each line of `a` its index in `b`, if it occurs once on each side, or else a negative number. One map serves both
 * sides: from some thousand lines on, maps take most of the time.
 */
function uniquePairs(a: Lines, b: Lines): Int32Array {
  const indexes = new Map<string, number>()
  a.forEach((line, index) => {
    indexes.set(line, indexes.has(line) ? REPEATED : index)
  })
  const pairs = new Int32Array(a.length).fill(MISSING)
  b.forEach((line, index) => {
    const indexInA = indexes.get(line) ?? MISSING
    if (indexInA >= 0) pairs[indexInA] = pairs[indexInA] === MISSING ? index : REPEATED
  })
  return pairs
}
