import { Fragment, type Mark, type Node, type Schema } from '@tiptap/pm/model'
import { MarkdownSerializer } from 'prosemirror-markdown'
import { createBlockReader, type MarkdownParser } from './read-blocks'

const BLANK_LINE = '\n\n'
const LIST_MARKER = /^\s*\d*([-+*.)])/

/** The parts of tiptap-markdown's storage that its types leave out. */
export type MarkdownTools = {
  readonly parser: MarkdownParser
  readonly serializer: Pick<MarkdownSerializer, 'nodes' | 'marks'>
}

/** A block as it was loaded. `gap` is the white space between it and `previous`. */
type Source = { readonly node: Node; readonly text: string; readonly gap: string; readonly previous: Source | null }
type Written = { readonly text: string; readonly source?: Source }

/**
 * Reads markdown into a document and writes it back. A top-level block that nobody edited is written as its source
 * text, so a save can't damage what the editor only half understands. An edit replaces the node of its block alone,
 * which makes the node a key for the block's text: a key press serialises one block, however long the document is.
 */
export function createMarkdownCodec({ parser, serializer }: MarkdownTools, schema: Schema) {
  const readBlocks = createBlockReader(parser, schema)
  const writtenBlocks = new WeakMap<Node, Written>()
  const writtenDocs = new WeakMap<Node, string>()
  let loaded: { doc: Node; markdown: string; sources: readonly Source[] } | undefined

  function read(markdown: string): Node {
    const sources: Source[] = []
    let position = 0
    for (const { node, start, end } of readBlocks(markdown)) {
      const text = markdown.slice(start, end)
      const source = { node, text, gap: markdown.slice(position, start), previous: sources.at(-1) ?? null }
      writtenBlocks.set(node, { text, source })
      sources.push(source)
      position = end
    }

    const blocks = sources.map(({ node }) => node)
    // The editor wants a paragraph at the end. It would add one at the first click, and that would count as an edit.
    if (blocks.at(-1)?.type.name !== 'paragraph') blocks.push(schema.node('paragraph'))
    const doc = schema.topNodeType.create(null, blocks)
    loaded = { doc, markdown, sources }
    return doc
  }

  function write(doc: Node): string {
    const markdown = writtenDocs.get(doc) ?? (loaded?.doc.eq(doc) ? loaded.markdown : joinBlocks(doc))
    writtenDocs.set(doc, markdown)
    return markdown
  }

  function joinBlocks(doc: Node): string {
    let markdown = ''
    let last: { node: Node; written: Written } | undefined
    for (const node of doc.children) {
      let written = writeBlock(node)
      if (written.text === '') continue
      if (last && written.source && written.source.previous === last.written.source) {
        markdown += written.source.gap
      } else if (last) {
        if (isList(last.node)) written = keepOutOfList(node, written, last.written.text)
        markdown += closingFenceFor(last.node, last.written.text) + BLANK_LINE
      }
      markdown += written.text
      last = { node, written }
    }
    return markdown
  }

  function writeBlock(node: Node): Written {
    const known = writtenBlocks.get(node)
    if (known) return known
    // Undo brings back an equal node, not the same one.
    const source = loaded?.sources.find((one) => one.node.nodeSize === node.nodeSize && one.node.eq(node))
    const written = { text: source?.text ?? serialize(node), source }
    writtenBlocks.set(node, written)
    return written
  }

  /** A list takes in what follows it if that is indented, or a list with the same marker. */
  function keepOutOfList(node: Node, written: Written, listText: string): Written {
    const marker = LIST_MARKER.exec(listText)?.[1]
    const wouldJoin = isList(node) && LIST_MARKER.exec(written.text)?.[1] === marker
    if (!wouldJoin && !/^[ \t]/.test(written.text)) return written
    const text = serialize(node)
    if (isList(node) && marker === '-') return { text: text.replace(/^- /gm, '* ') }
    if (isList(node) && marker === '.') return { text: text.replace(/^( {0,2}\d+)\. /gm, '$1) ') }
    return { text }
  }

  /** The library's own class, which loses letters: it moves marks about after a nested one has ended. */
  const writer = new MarkdownSerializer(serializer.nodes, serializer.marks, { hardBreakNodeName: 'hardBreak' })
  const serialize = (node: Node) => writer.serialize(schema.topNodeType.create(null, prepared(node)))

  return { read, write }
}

/** The same text in the form that the library writes without loss. */
function prepared(node: Node): Node {
  if (node.isLeaf || node.type.spec.code) return node
  if (!node.isTextblock) return node.copy(Fragment.from(node.children.map(prepared)))
  let startsLine = true
  const children = node.children.flatMap((child, at) => {
    const kept = withoutOuterBlanks(child, startsLine, isBreak(node.maybeChild(at + 1)))
    if (kept) startsLine = isBreak(kept)
    return kept?.mark(writtenMarks(node.children, at)) ?? []
  })
  return node.copy(Fragment.from(children))
}

/** Four blanks before a line would make it code, and emphasis can't end in the blank before a line break. */
function withoutOuterBlanks(child: Node, startsLine: boolean, endsLine: boolean): Node | null {
  const { text } = child
  if (text === undefined || child.marks.some(isCode)) return child
  const from = startsLine ? text.length - text.replace(/^[ \t]+/, '').length : 0
  const to = endsLine ? text.trimEnd().length : text.length
  return from < to ? child.cut(from, to) : null
}

/** The writer puts a blank that begins a mark inside the marks before it, and "**Costs **rise" is not bold. */
function writtenMarks(siblings: readonly Node[], at: number): readonly Mark[] {
  const marks = nestedMarks(siblings, at)
  if (siblings[at]?.text?.trim() !== '' || marks.some(isCode)) return marks
  const before = nestedMarks(siblings, at - 1)
  const beginsNone = marks.every((mark, depth) => before[depth]?.eq(mark))
  return beginsNone ? marks : marks.filter(({ type }) => type.name === 'link')
}

/**
 * The marks of a piece of text, the one that spans the most first: the writer opens them in that order. Otherwise it
 * closes and reopens the outer one of "~~**Old** `code`~~" at each change, and that is no markup beside a blank.
 */
function nestedMarks(siblings: readonly Node[], at: number): readonly Mark[] {
  const marks = siblings[at]?.marks ?? []
  if (marks.length < 2) return marks
  const endOf = (mark: Mark, step: 1 | -1) => {
    let end = at
    while (mark.isInSet(siblings[end + step]?.marks ?? [])) end += step
    return end
  }
  const spans = marks.map((mark) => ({ mark, start: endOf(mark, -1), end: endOf(mark, 1) }))
  return spans
    .sort((a, b) => Number(isCode(a.mark)) - Number(isCode(b.mark)) || a.start - b.start || b.end - a.end)
    .map(({ mark }) => mark)
}

const isCode = ({ type }: Mark) => type.spec.code === true

const isBreak = (node: Node | null) => node?.type.name === 'hardBreak'

const isList = ({ type }: Node) => type.name === 'bulletList' || type.name === 'orderedList'

/** A text may end in a fence that was never closed. Anything written after it would become code. */
function closingFenceFor(node: Node, text: string): string {
  const fence = node.type.name === 'codeBlock' && /^ {0,3}(`{3,}|~{3,})/.exec(text)?.[1]
  return fence && !new RegExp(`\\n {0,3}${fence}+[ \\t]*$`).test(text) ? `\n${fence}` : ''
}
