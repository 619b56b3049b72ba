import { definesLink, type LabelUses, labelUses, normalLabel } from './defines-link'

/** What this plugin reads and writes of a markdown tree. */
type MarkdownNode = {
  type: string
  value?: string
  identifier?: string
  url?: string
  children?: MarkdownNode[]
  position?: { readonly start: Point; readonly end: Point }
}
type Point = { readonly offset?: number }

/** What it uses of the parser below remark, which reads character by character: each state returns the next one. */
type Construct = {
  readonly name?: string
  readonly tokenize: (this: Tokenizer, effects: unknown, ok: State, nok: State) => State
}
type State = (code: number | null) => unknown
type Token = { readonly type: string }
type Tokenizer = {
  /** Whether this looks if a line ends the paragraph above it. */
  readonly interrupt?: boolean
  readonly now: () => { readonly line: number; readonly column: number; readonly offset: number }
  readonly events: readonly (readonly ['enter' | 'exit', Token, unknown])[]
  readonly parser: {
    readonly constructs: { readonly contentInitial: Readonly<Record<number, readonly Construct[]>> }
    /** The names of all definitions so far. */
    readonly defined: string[]
  }
  readonly sliceSerialize: (token: Token) => string
}
type Parser = (text: string, file: never) => { type: string }
type Processor = { readonly data: () => object; parser?: Parser }

const OPENING_BRACKET = 91
/** Outside lists and quotes, on one line. */
const DEFINITION = /^\[((?:[^[\]\\]|\\.)+)\]:[ \t]*<?([^\s>]+)>?[ \t]*(?:["'(].*)?$/my

/**
 * Definitions of links, as `definesLink` has them: every other line is text. So is a definition that no link uses, but
 * one of an address, or of another link's target, that stands by itself: the editor writes such links out, and leaves the
 * definition behind.
 */
export function remarkDefinitions(this: Processor) {
  const { parser } = this
  if (!parser) throw new Error('remarkDefinitions needs a parser before it')
  const data: { micromarkExtensions?: unknown[] } = this.data()
  data.micromarkExtensions ??= []
  const extensions = data.micromarkExtensions
  this.parser = (text, file) => {
    const uses = labelUses(text)
    const rules = {
      disable: { null: ['definition'] },
      flow: { [OPENING_BRACKET]: definitionBelowText(text, uses) },
      contentInitial: { [OPENING_BRACKET]: linkDefinition(uses.linked) },
    }
    data.micromarkExtensions = [...extensions, rules]
    return parser(text, file)
  }
  return showUnusedDefinitions
}

/** Reads nothing. It only ends lines that `definesLink` refuses where a definition that is used begins. */
function definitionBelowText(text: string, uses: LabelUses): Construct {
  const belowDefinitions = new Set<number>()
  return {
    tokenize(_effects, ok, nok) {
      const { line, offset } = this.now()
      DEFINITION.lastIndex = offset
      const [, label = '', target = ''] = DEFINITION.exec(text) ?? []
      if (!label || (this.interrupt && !belowDefinitions.has(line))) return nok
      belowDefinitions.add(line + 1)
      return this.interrupt && uses.used.has(normalLabel(label)) && definesLink(label, target, uses.linked) ? ok : nok
    },
  }
}

/** The parser's own rule for definitions, which then takes back what `definesLink` refuses. */
const linkDefinition = (linked: LabelUses['linked']): Construct => ({
  name: 'linkDefinition',
  tokenize(effects, ok, nok) {
    const rules = this.parser.constructs.contentInitial[OPENING_BRACKET]
    const definition = rules?.find(({ name }) => name === 'definition')
    if (!definition) throw new Error('The markdown parser has no rule for definitions')

    // In a list or a quote, only an address makes one: the editor reads it so, and the line would show as nothing.
    const links = this.now().column === 1 ? linked : new Set<string>()
    const firstEvent = this.events.length
    const textOf = (type: string) => {
      const event = this.events.slice(firstEvent).find(([, token]) => token.type === type)
      return event ? this.sliceSerialize(event[1]) : ''
    }
    const check: State = (code) => {
      if (definesLink(textOf('definitionLabelString'), textOf('definitionDestinationString'), links)) return ok(code)
      this.parser.defined.pop()
      return nok(code)
    }
    return definition.tokenize.call(this, effects, check, nok)
  },
})

function showUnusedDefinitions(tree: MarkdownNode, file: { readonly value: unknown }) {
  const definitions: { readonly parent: MarkdownNode; readonly definition: MarkdownNode }[] = []
  const used = new Set<string | undefined>()
  const targets = new Set<string | undefined>()
  const waiting = [tree] // Not recursive: nesting has no bound.
  for (let node = waiting.pop(); node; node = waiting.pop()) {
    if (node.type === 'linkReference' || node.type === 'imageReference') used.add(node.identifier)
    if (node.type === 'link' || node.type === 'image') targets.add(node.url)
    for (const child of node.children ?? []) {
      if (child.type === 'definition') definitions.push({ parent: node, definition: child })
      waiting.push(child)
    }
  }
  const text = String(file.value).replace(/^\uFEFF/, '') // Positions don't count a byte order mark.
  for (const { parent, definition } of definitions) {
    const { identifier, url = '', position } = definition
    if (used.has(identifier) || (parent === tree && (isAddress(url) || targets.has(url)))) continue
    const value = text.slice(position?.start.offset, position?.end.offset)
    const paragraph = { type: 'paragraph', children: [{ type: 'text', value }] }
    parent.children = parent.children?.map((child) => (child === definition ? paragraph : child))
  }
}

export const isAddress = (destination: string) => /^(?:[a-z][a-z\d+.-]*:|[./#])/i.test(destination)
