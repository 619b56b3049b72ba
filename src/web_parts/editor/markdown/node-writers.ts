import type { Node } from '@tiptap/pm/model'
import type { MarkdownNodeSpec } from 'tiptap-markdown'
import { parseWidgetEnvelopeLine } from '../../../bridge/markdown/widget-envelopes'

export type MarkdownWriter = Parameters<MarkdownNodeSpec['serialize']>[0] & { readonly inAutolink?: boolean }
type NodeWriter = (state: MarkdownWriter, node: Node, parent: Node, index: number) => void

/** The reader makes links of bare addresses and footnotes of "[^1]". A backslash would break either. */
const VERBATIM = /(https?:\/\/[^\s<>[\]`*\\]*[^\s<>[\]`*\\_~]|\[\^[^\s[\]\\*`<&~]+\])/
const BARE_ADDRESS = /(?:https?:\/\/|www\.)\S+/g
const BARE_ADDRESS_AT_END = /(?:https?:\/\/|www\.)\S+$/
const TASK_MARKER = /^\\\[([ xX])\\\](?= |$)/
/** Block syntax that the library's escaping lets through at the start of a line. */
const BLOCK_START = /^(?:\d+(?=\)(?: |$)|\.$)|(?==+ *$|\+$|\|? *:?-+:? *\|))/
/** At a heading's end it counts as markup, and would be dropped. */
const CLOSING_HASHES = /(?<=^|\s)#+\s*$/
const EMPHASIS_MARKS = ['bold', 'italic', 'strike']
const WORD_CHARACTER = /[\p{L}\p{N}]/u

/** They replace the library's writers, where what those write would read back as something else. */
export const NODE_WRITERS: Readonly<Record<string, NodeWriter>> = {
  text: writeText,

  paragraph(state, node) {
    if (node.childCount > 0) writeLinePrefix(state)
    state.renderInline(node)
    state.closeBlock(node)
  },

  hardBreak(state, node, parent, index) {
    const following = parent.children.slice(index + 1)
    if (following.every(isBreak)) return
    if (parent.type.name === 'heading') return state.write(' ')
    // A line feed next to another break would make a blank line, which ends the paragraph.
    const isBetweenLines = index > 0 && !isBreak(parent.maybeChild(index - 1)) && !isBreak(following[0])
    // The reader takes a backslash into the address before it.
    const hardBreak = BARE_ADDRESS_AT_END.test(parent.maybeChild(index - 1)?.text ?? '') ? '  \n' : '\\\n'
    state.write(node.attrs.soft && isBetweenLines ? '\n' : hardBreak)
    writeLinePrefix(state)
  },

  codeBlock(state, node) {
    const runs: readonly string[] = node.textContent.match(/`+/g) ?? []
    const fence = '`'.repeat(runs.reduce((length, run) => Math.max(length, run.length + 1), 3))
    state.text(`${fence}${node.attrs.language ?? ''}\n${node.textContent}\n${fence}`, false)
    state.closeBlock(node)
  },

  /** As the library writes it, but for a list that counts from 0. */
  orderedList(state, list, parent, index) {
    const start = list.attrs.start ?? 1
    const width = String(start + list.childCount - 1).length
    const listsAbove = index - 1 - parent.children.slice(0, index).findLastIndex(({ type }) => type !== list.type)
    const end = listsAbove % 2 === 1 ? ') ' : '. '
    state.renderList(list, ' '.repeat(width + 2), (item) => String(start + item).padStart(width) + end)
  },

  listItem(state, item) {
    item.forEach((child, _offset, index) => {
      // An item must begin with a paragraph, so an empty one stands before any other first block.
      if (index === 0 && child.childCount === 0 && item.childCount > 1) return
      if (index > 0 && needsBlankLineAbove(child)) state.write()
      state.render(child, item, index)
    })
  },
}

/** A quote's ">" goes before a mark notes where it begins. Written later, it would end up inside the mark. */
const writeLinePrefix = (state: MarkdownWriter) => state.write()

function writeText(state: MarkdownWriter, node: Node, parent: Node, index: number) {
  const text = node.textContent
  if (state.inAutolink) return state.text(text, false)

  const [before, after] = [parent.maybeChild(index - 1), parent.maybeChild(index + 1)]
  // A mark that goes on over a line break puts nothing before the text of the next line.
  const opensMark = node.marks.some((mark) => !mark.isInSet(before?.marks ?? []))
  const startsLine = parent.type.name === 'paragraph' && !opensMark && (!before || isBreak(before))
  if (startsLine && (!after || isBreak(after)) && parseWidgetEnvelopeLine(text)) return state.write(text.trim())

  let written = text
    .split(VERBATIM)
    .map((part, at) => (at % 2 === 1 ? part : escapeText(state, part, startsLine && at === 0)))
    .join('')
  // The reader takes a backslash into the address before it. In the words of a link, "]" needs it.
  if (!node.marks.some(({ type }) => type.name === 'link')) {
    written = written.replace(BARE_ADDRESS, (address) => address.replace(/\\(?=[\]<])/g, ''))
  }
  if (startsLine && !before) written = written.replace(TASK_MARKER, '[$1]')
  if (parent.type.name === 'heading' && !after) written = written.replace(CLOSING_HASHES, '\\$&')

  // "**Note:**text" is not bold: emphasis can't end between punctuation and a letter. An entity counts as punctuation.
  if (before && hasPunctuatedEmphasis(before, -1, node)) written = written.replace(/^[\p{L}\p{N}]/u, asEntity)
  if (after && hasPunctuatedEmphasis(after, 0, node)) written = written.replace(/[\p{L}\p{N}]$/u, asEntity)
  state.write(written)
}

function escapeText(state: MarkdownWriter, text: string, startsLine: boolean): string {
  const escaped = state
    .esc(text, startsLine)
    .replace(/<(?=\S)|&(?=#?\w+;)/g, '\\$&')
    .replace(/(?:\\?_){2,}/g, (run) => run.replace(/\\?_/g, '\\_')) // "Name: ____" would read back as emphasis.
  return startsLine ? escaped.replace(BLOCK_START, '$&\\') : escaped
}

/** Whether `neighbour` has an emphasis that `node` lacks, and is written with punctuation at the edge they share. */
function hasPunctuatedEmphasis(neighbour: Node, edge: 0 | -1, node: Node): boolean {
  const own = neighbour.marks.filter((mark) => !mark.isInSet(node.marks)).map(({ type }) => type.name)
  if (isBreak(neighbour) || !EMPHASIS_MARKS.includes(own[0] ?? '')) return false // The outermost is the one beside it.
  const character = [...neighbour.textContent].at(edge) ?? ''
  if (/\s/.test(character)) return false
  return !WORD_CHARACTER.test(character) || own.includes('link') || own.includes('code') || own.indexOf('strike') > 0
}

const asEntity = (character: string) => `&#${character.codePointAt(0)};`

const isBreak = (node: Node | null | undefined) => node?.type.name === 'hardBreak'

/** Right under a line of text, a lone "-" makes that line a heading, and "2." continues it. */
function needsBlankLineAbove(block: Node): boolean {
  if (block.type.name !== 'bulletList' && block.type.name !== 'orderedList') return false
  const isEmpty = block.firstChild?.childCount === 1 && block.firstChild.firstChild?.childCount === 0
  return isEmpty || (block.attrs.start ?? 1) !== 1
}
