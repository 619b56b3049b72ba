/** The name of a moment in a call, or of a stretch: "4:05", "1:02:09", "0:45–1:10". */
const MOMENT = /^\s*\d+:\d\d/
const SCHEME = /^[a-z][a-z\d+.-]*:\S/
const FILE_OR_HOST = /[^.]\.[a-z][a-z\d]+$/
/** Between two runs of as many backticks. */
const CODE = /(?<!`)(`+)(?!`).*?(?<!`)\1(?!`)/gs
const BRACKETS = /(?<!\\)\[((?:[^[\]\\]|\\.)+)\](?!\()/g

/** Outside lists and quotes. */
const DEFINITION = /^ {0,3}\[((?:[^[\]\\]|\\.)+)\]:[ \t]*<?([^\s>]*)/gm
const LINK_TARGET = /\]\(<?([^\s<>()]+)/g

/** Which labels a text uses. Those in "[the page][2]" and "[2][]" can only mean links. */
export type LabelUses = { readonly used: ReadonlySet<string>; readonly linked: ReadonlySet<string> }

/**
 * Whether the line "[label]: target" defines a link. Agents write points such as "[4:05]: Budget" and "[Noor]: Drawings",
 * which markdown reads as definitions and hides. Unless the target looks like an address, such a line is text, also if
 * "[4:05]" stands elsewhere. After a moment only a scheme counts, since "[4:05]: Intro/Budget" is text.
 */
export function definesLink(label: string, target: string, linked: LabelUses['linked']): boolean {
  if (label.startsWith('^')) return false // A footnote.
  if (SCHEME.test(target)) return true
  if (MOMENT.test(label)) return false
  return linked.has(normalLabel(label)) || /[/#]/.test(target) || FILE_OR_HOST.test(target)
}

export function labelUses(text: string): LabelUses {
  const withoutCode = text.replace(CODE, ({ length }) => ' '.repeat(length)) // Such as `rows[i][j]`.
  const used = new Set<string>()
  const linked = new Set<string>()
  const targets = new Set(Array.from(withoutCode.matchAll(LINK_TARGET), ([, target]) => target))
  const definitions = new Map(
    Array.from(text.matchAll(DEFINITION), ([, name = '', target = '']) => [normalLabel(name), target]),
  )

  /** "[1][2]" cites two sources if "[1]: Noor" stands below. */
  function isBehindLinkText(label: string, index: number): boolean {
    if (withoutCode[index - 1] !== ']') return false
    const before = normalLabel(text.slice(text.lastIndexOf('[', index - 1) + 1, index - 1))
    return before === label || !definitions.has(before)
  }

  for (const { 0: brackets, 1: name = '', index } of text.matchAll(BRACKETS)) {
    const label = normalLabel(name)
    const end = index + brackets.length
    const target = definitions.get(label) ?? ''
    // The editor writes "[MIT][license]" as "[MIT](license)", and leaves the definition behind.
    const isWrittenOut = targets.has(target) && !SCHEME.test(target)
    const isLinked = isBehindLinkText(label, index) || withoutCode.startsWith('[]', end) || isWrittenOut
    if (isLinked) linked.add(label)
    if (isLinked || text[end] !== ':') used.add(label)
  }
  return { used, linked }
}

/** As the markdown parsers compare labels. */
export const normalLabel = (label: string) => label.trim().replace(/\s+/g, ' ').toLowerCase().toUpperCase()
