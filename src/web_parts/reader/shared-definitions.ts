const DEFINITION = /^ {0,3}\[(\^?(?:[^[\]\\]|\\.)+)\]:/

/**
 * The text around a widget is rendered in pieces. Each gets the definitions of links and footnotes that it uses, but that
 * stand in another piece.
 */
export function withSharedDefinitions(pieces: readonly string[]): string[] {
  const definitions = pieces.map(definitionsIn)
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

/**
 * By label, in lower case: "[Page]" uses "[page]: …". Of two with one label, the first counts. A footnote goes on over the
 * indented lines below it.
 */
function definitionsIn(text: string): ReadonlyMap<string, string> {
  const found = new Map<string, string>()
  let open: string | null = null
  for (const line of text.split('\n')) {
    const label = DEFINITION.exec(line)?.[1]?.toLowerCase()
    if (label !== undefined) {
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
