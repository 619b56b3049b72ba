import { definesLink, type LabelUses, labelUses } from '../../renderer/shared/markdown/defines-link'

const DEFINITION = /^ {0,3}\[(\^?(?:[^[\]\\]|\\.)+)\]:[ \t]*<?([^\s>]*)/
const FOOTNOTE_USE = /\[(\^[^[\]\s]+)\]/g

/**
 * The text around a widget is rendered in pieces. Each gets the definitions of links and footnotes that it uses, but that
 * stand in another piece.
 */
export function withSharedDefinitions(pieces: readonly string[]): string[] {
  const { linked } = labelUses(pieces.join('\n\n'))
  const definitions = pieces.map((piece) => definitionsIn(piece, linked))
  return pieces.map((piece, at) => {
    const missing = new Map<string, string>()
    const used = piece.toLowerCase()
    for (const [label, text] of definitions.flatMap((own) => [...own])) {
      const isMissing = !definitions[at]?.has(label) && !missing.has(label)
      if (isMissing && used.includes(`[${label}]`)) missing.set(label, text)
    }
    return [piece, ...missing.values()].join('\n\n')
  })
}

/** Footnotes count through the whole text: the number of each, by its label, in the order of their first use. */
export function footnoteNumbers(pieces: readonly string[]): ReadonlyMap<string, number> {
  const defined = definitionsIn(pieces.join('\n\n'), new Set())
  const numbers = new Map<string, number>()
  for (const line of pieces.flatMap((piece) => piece.split('\n'))) {
    for (const [, use = ''] of line.replace(DEFINITION, '').matchAll(FOOTNOTE_USE)) {
      const label = use.toLowerCase()
      if (defined.has(label) && !numbers.has(label)) numbers.set(label, numbers.size + 1)
    }
  }
  return numbers
}

/**
 * By label, in lower case: "[Page]" uses "[page]: …". Of two with one label, the first counts. A footnote goes on over the
 * indented lines below it.
 */
function definitionsIn(text: string, linked: LabelUses['linked']): ReadonlyMap<string, string> {
  const found = new Map<string, string>()
  let open: string | null = null
  for (const line of text.split('\n')) {
    const [, name = '', target = ''] = DEFINITION.exec(line) ?? []
    const label = name.toLowerCase()
    if (label.startsWith('^') || definesLink(label, target, linked)) {
      open = found.has(label) ? null : label
      if (open) found.set(label, line)
    } else if (open?.startsWith('^') && /^(?: {4}|\t)/.test(line)) {
      found.set(open, `${found.get(open)}\n${line}`)
    } else {
      open = null
    }
  }
  return found
}
