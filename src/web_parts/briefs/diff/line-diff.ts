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
  const shorter = Math.min(a.length, b.length)
  let prefix = 0
  while (prefix < shorter && a[prefix] === b[prefix]) prefix++
  let suffix = 0
  while (prefix + suffix < shorter && a[a.length - 1 - suffix] === b[b.length - 1 - suffix]) suffix++

  const middle = diffMiddle(a.slice(prefix, a.length - suffix), b.slice(prefix, b.length - suffix))
  return [...allAs('context', a.slice(0, prefix)), ...middle, ...allAs('context', a.slice(a.length - suffix))]
}

function diffMiddle(a: Lines, b: Lines): DiffLine[] {
  if (a.length === 0 || b.length === 0) return replaced(a, b)
  if (a.length * b.length > MAX_LCS_CELLS) return diffAroundAnchors(a, b) ?? replaced(a, b)

  const commonFrom = commonLengths(a, b)
  const diff: DiffLine[] = []
  let i = 0
  let j = 0
  while (i < a.length && j < b.length) {
    if (a[i] === b[j]) {
      diff.push({ kind: 'context', text: a[i++] ?? '' })
      j++
    } else if (commonFrom(i + 1, j) >= commonFrom(i, j + 1)) diff.push({ kind: 'removed', text: a[i++] ?? '' })
    else diff.push({ kind: 'added', text: b[j++] ?? '' })
  }
  return diff.concat(replaced(a.slice(i), b.slice(j)))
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

function diffAroundAnchors(a: Lines, b: Lines): DiffLine[] | null {
  const anchors = orderedAnchors(a, b)
  if (anchors.length === 0) return null
  const diff: DiffLine[] = []
  let from: Anchor = { a: 0, b: 0 }
  for (const anchor of anchors) {
    for (const line of computeLineDiffLines(a.slice(from.a, anchor.a), b.slice(from.b, anchor.b))) diff.push(line)
    diff.push({ kind: 'context', text: a[anchor.a] ?? '' })
    from = { a: anchor.a + 1, b: anchor.b + 1 }
  }
  return diff.concat(computeLineDiffLines(a.slice(from.a), b.slice(from.b)))
}

/** Of the lines that occur once on each side, the longest chain that has the same order on both: patience sorting. */
function orderedAnchors(a: Lines, b: Lines): Anchor[] {
  type Link = Anchor & { readonly previous: Link | undefined }
  const onlyInB = uniqueIndexes(b)
  /** By chain length less one: the chain of that length that ends earliest in `b`. */
  const tails: Link[] = []
  for (const [line, indexInA] of uniqueIndexes(a)) {
    const indexInB = onlyInB.get(line)
    if (indexInB === undefined) continue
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

/** The index of each line that occurs once, in the order of the lines. */
function uniqueIndexes(lines: Lines): ReadonlyMap<string, number> {
  const indexes = new Map<string, number>()
  const repeated = new Set<string>()
  for (const [index, line] of lines.entries()) {
    if (indexes.has(line)) repeated.add(line)
    else indexes.set(line, index)
  }
  for (const line of repeated) indexes.delete(line)
  return indexes
}

const replaced = (a: Lines, b: Lines) => [...allAs('removed', a), ...allAs('added', b)]

const allAs = (kind: DiffLine['kind'], lines: Lines): DiffLine[] => lines.map((text) => ({ kind, text }))
