import { type Node, type Schema, DOMParser as SchemaParser } from '@tiptap/pm/model'
import type { MarkdownNodeSpec } from 'tiptap-markdown'
import { definesLink, type LabelUses, labelUses } from '../../../renderer/shared/markdown/defines-link'
import { isAddress } from '../../../renderer/shared/markdown/remark-definitions'
import { widgetEnvelopeBlockRule } from '../dialect/document-parser'
import { SOURCE_BLOCK_ATTRIBUTE } from './pasted-html'
import { SourceBlock } from './source-block'

export const SOFT_BREAK_ATTRIBUTE = 'data-soft-break'

/** What is no markup in pasted text, though markdown would read it as such. */
const PASTED_LITERALS = [
  /(?<=\d)\*(?=\d)/u, // 2*4
  /(?<=\/)\*+(?![\p{L}\p{N}*])/u, // src/*, /*.ts, /* comment
  /(?<![\p{L}\p{N}])\*+(?=\/(?![\p{L}\p{N}]))/u, // comment */, **/*.ts
  /(?<=[^\s\p{L}\p{N}])\*+(?=\/)/u, // "**/build"
  /(?<=(?<mark>[^\s\p{L}\p{N}*]))\*+(?=\k<mark>)/u, // "*", |*|
  /(?<=[([{<|=])\*+(?=[)\]}>|,;:.?!])/u, // (*)
  /(?<!\w)__[a-z]\w*__(?=[./]\w|\(| ?[!=]=)/u, // __init__.py, __tests__/a.ts, __name__ ==
  /(?<=\w[./]|(?<quote>["']))__[a-z]\w*__(?!\w)(?=\k<quote>)/u, // self.__dict__, "__main__"
  /(?<=^|[\s"'(])\\\\(?=\w)\S*/u, // \\server\_new
  /(?<=(?:^|[\s"'(])[A-Za-z]:)\\\S*/u, // C:\_old
]
const PASTED_LITERAL = new RegExp(PASTED_LITERALS.map(({ source }) => source).join('|'), 'uy')
/** Stars before a word, which the same stars close wherever they come next: "**src/** holds the code". */
const OPENING_STARS = /(?<![\p{L}\p{N}*/])\*+(?=[\p{L}\p{N}])/uy
/** As notes and skills for agents begin. Markdown would read it as a rule and a heading. */
const FRONT_MATTER =
  /^---[ \t]*\n(?:#.*\n)*[^\s:#][^\s:]*:(?=\s).*\n(?:[ \t]*\S.*\n|\n(?=[^\s:]+:\s))*?---[ \t]*(?=\n|$)/

export type MarkdownIt = Parameters<NonNullable<NonNullable<MarkdownNodeSpec['parse']>['setup']>>[0]
type CoreState = Parameters<MarkdownIt['core']['process']>[0]
type Token = CoreState['tokens'][number]

/** tiptap-markdown's parser, which its types leave out. `parse` gives HTML. */
export type MarkdownParser = { readonly md: MarkdownIt; parse(markdown: string): string }

/** A top-level block, and where it stands in the text. `end` lies before its last line feed. */
export type ReadBlock = { readonly node: Node; readonly start: number; readonly end: number }

/** From a line up to, and without, another. */
type Lines = readonly [from: number, to: number]

/** Teaches the parser our rules, and gives a function that reads a text into its top-level blocks. */
export function createBlockReader(parser: MarkdownParser, schema: Schema) {
  const { md } = parser
  /** Collects the blocks' lines while a whole text is read. Null during a paste. */
  let collected: Lines[] | null = null

  // The reader shows a single line feed as a break, and a widget even right under a line of text.
  md.renderer.rules.softbreak = () => `<br ${SOFT_BREAK_ATTRIBUTE}>`
  md.block.ruler.before(
    'paragraph',
    'envelope_ends_block',
    (state, from, to, silent) => silent && widgetEnvelopeBlockRule(state, from, to, true),
    { alt: ['paragraph', 'blockquote'] },
  )

  // Without a token, its lines stay as their source.
  md.block.ruler.before('hr', 'front_matter', (state, from) => {
    const lines = from === 0 && FRONT_MATTER.exec(state.src)?.[0].split('\n')
    if (lines) state.line = lines.length
    return Boolean(lines)
  })

  keepTextThatLooksLikeDefinitions(md, () => collected !== null)

  md.inline.ruler.before('escape', 'pasted_literals', (state, silent) => {
    if (collected) return false
    PASTED_LITERAL.lastIndex = state.pos
    const [literal] = PASTED_LITERAL.exec(state.src) ?? []
    if (!literal) return false
    // "/* why */" ends nothing.
    const isComment = /(?:^|\s)\/$/.test(state.src.slice(Math.max(0, state.pos - 2), state.pos))
    OPENING_STARS.lastIndex = state.src.lastIndexOf(literal, state.pos - literal.length)
    if (!isComment && OPENING_STARS.exec(state.src)?.[0] === literal) return false
    if (!silent) state.pending += literal
    state.pos += literal.length
    return true
  })

  /** The parser reads nothing below this depth, which would show, and be saved, as nothing. */
  const deepestLevel = Number(Reflect.get(md.options, 'maxNesting')) - 1
  /** Pasted links bring their address, so a list that defines it can stay a list. */
  const isReadable = ({ type, level }: Token) =>
    type !== 'table_open' && !(collected && type === 'definition') && level < deepestLevel

  md.core.ruler.push('top_level_blocks', (state) => {
    const source = state.src.split('\n')
    const html = (content: string) => Object.assign(new state.Token('html_block', '', 0), { content })
    state.tokens = topLevelBlocks(state.tokens, source).flatMap(({ tokens, lines }) => {
      // The editor would write an underlined heading of several lines in one.
      const isLongHeading = tokens[0]?.type === 'heading_open' && lines[1] - lines[0] > 2
      const isHeld = tokens.length > 0 && !isLongHeading && tokens.every(isReadable)
      const text = source.slice(...lines).join('\n')
      // The parser writes a line feed behind a hidden paragraph, which would show above a list in a list.
      const shown = tokens.filter(({ hidden }) => !hidden)
      const content = isHeld ? shown : [html(`<pre ${SOURCE_BLOCK_ATTRIBUTE}>${md.utils.escapeHtml(text)}</pre>`)]
      collected?.push(lines)
      return collected ? [html('<section>'), ...content, html('</section>')] : content
    })
  })

  return function readBlocks(markdown: string): ReadBlock[] {
    const blockLines: Lines[] = []
    collected = blockLines
    const html = parser.parse(markdown.replace(/^\uFEFF/, '')) // A heading behind a byte order mark would be text.
    collected = null

    const schemaParser = SchemaParser.fromSchema(schema)
    const sections = [...new DOMParser().parseFromString(html, 'text/html').body.children]
    const lineBreaks = [...markdown.matchAll(/\r\n?|\n/g)]
    return blockLines.map(([from, to], at) => {
      const breakBefore = lineBreaks[from - 1]
      const start = breakBefore ? breakBefore.index + breakBefore[0].length : 0
      const end = lineBreaks[to - 1]?.index ?? markdown.length
      const section = sections[at]
      const [node, ...more] = section ? schemaParser.parse(section, { preserveWhitespace: true }).children : []
      // What falls apart into several nodes couldn't be written back as one block.
      if (node && more.length === 0) return { node, start, end }
      return { node: schema.node(SourceBlock.name, null, schema.text(markdown.slice(start, end))), start, end }
    })
  }
}

/** Groups the tokens by block. Lines that gave no token, which are link definitions, are blocks without any. */
function topLevelBlocks(tokens: readonly Token[], source: readonly string[]) {
  const blocks: { tokens: Token[]; lines: Lines }[] = []
  const isBlank = (line: number) => /^[ \t]*$/.test(source[line] ?? '')
  let covered = 0

  function add(own: Token[], [first, last]: Lines) {
    let [from, to] = [first, last]
    while (from < to && isBlank(from)) from++
    while (to > from && isBlank(to - 1)) to--
    if (from < to) blocks.push({ tokens: own, lines: [from, to] })
    covered = last
  }

  for (const token of tokens) {
    if (token.level === 0 && token.map) {
      add([], [covered, token.map[0]])
      add([token], token.map)
    } else {
      blocks.at(-1)?.tokens.push(token)
    }
  }
  add([], [covered, source.length])
  return blocks
}

type BlockRule = Parameters<MarkdownIt['block']['ruler']['push']>[1]

/** What a parsed text's definitions are kept in, by their label. */
type Definitions = { references?: Record<string, { readonly href: string }> }

/**
 * "- [4:05]: Budget" isn't the definition of a link, as `definesLink` has it, and "- [Noor]: https://a.test" is one only
 * if a link uses it: they would show and be saved as nothing. Outside lists and quotes, such lines end where a
 * definition that is used begins.
 */
function keepTextThatLooksLikeDefinitions(md: MarkdownIt, isStored: () => boolean) {
  // The parser names no way to wrap a rule of its own.
  const rules: readonly { readonly name: string; readonly fn: BlockRule }[] = Reflect.get(md.block.ruler, '__rules__')
  const readDefinition = rules.find(({ name }) => name === 'reference')?.fn
  if (!readDefinition) throw new Error('The markdown parser has no rule for definitions')
  const texts = new WeakMap<object, { readonly uses: LabelUses; readonly belowRefused: Set<number> }>()

  const rule: BlockRule = (state, from, to, endsParagraph) => {
    const env: Definitions = state.env
    const text = texts.get(env) ?? { uses: labelUses(state.src), belowRefused: new Set() }
    texts.set(env, text)
    if (endsParagraph && (state.level > 0 || !text.belowRefused.has(from))) return false

    const known = env.references ?? {}
    const { line } = state
    env.references = {}
    readDefinition(state, from, to, false)
    const [definition] = Object.entries(env.references)
    env.references = known
    if (!definition) return false

    const [label, { href }] = definition
    // An edit writes links out, and may have left an address behind in a stored text.
    const isLeftBehind = isStored() && !endsParagraph && state.level === 0 && isAddress(href)
    const isUsed = text.uses.used.has(label) || isLeftBehind
    // A definition turns the list or quote around it into a source block, so there only an address makes one.
    const linked = state.level === 0 ? text.uses.linked : new Set<string>()
    const isDefinition = isUsed && definesLink(label, href, linked)
    if (!isDefinition) text.belowRefused.add(state.line)
    if (isDefinition && !endsParagraph) {
      known[label] ??= definition[1]
      if (state.level > 0) state.push('definition', '', 0).hidden = true
    } else {
      state.line = line
    }
    return isDefinition
  }
  md.block.ruler.at('reference', rule, { alt: ['paragraph'] })
}
