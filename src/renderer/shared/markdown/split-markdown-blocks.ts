const LIST_MARKER = /^ {0,3}(?:[-*+]|\d{1,9}[.)])(?:\s|$)/
const FENCE_OPENING = /^\s*(?:(?:[-*+]|\d{1,9}[.)])\s+)*(`{3,}(?!.*`)|~{3,})/
/** `[name]: address` and footnotes give meaning to text in other blocks. */
const DEFINITION = /^ {0,3}\[[^\]\n]+\]:/m

/**
 * Cuts markdown into parts that render, one after the other, as the whole does. A cut is made only where that is
 * certain: at a blank line outside code, before a line that isn't indented and doesn't continue a list.
 */
export function splitMarkdownBlocks(markdown: string): string[] {
  if (DEFINITION.test(markdown)) return [markdown]
  const blocks: string[] = []
  let lines: string[] = []
  let openFence: string | null = null
  let hasList = false

  for (const line of markdown.split('\n')) {
    if (openFence === null) {
      const isListItem = LIST_MARKER.test(line)
      const startsBlock = /^\S/.test(line) && lines.at(-1)?.trim() === '' && !(isListItem && hasList)
      if (startsBlock) {
        blocks.push(lines.join('\n').trimEnd())
        lines = []
        hasList = false
      }
      hasList ||= isListItem
      openFence = FENCE_OPENING.exec(line)?.[1] ?? null
    } else if (closesFence(line, openFence)) {
      openFence = null
    }
    lines.push(line)
  }
  return [...blocks, lines.join('\n').trimEnd()]
}

function closesFence(line: string, fence: string): boolean {
  const text = line.trim()
  return text.startsWith(fence) && /^(`+|~+)$/.test(text)
}
