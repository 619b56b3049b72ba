import { Node } from '@tiptap/core'
import { DOMParser, type ParseOptions, type Node as ProseMirrorNode, Slice } from '@tiptap/pm/model'
import { type EditorState, Plugin, Selection, TextSelection } from '@tiptap/pm/state'
import type { EditorView } from '@tiptap/pm/view'
import type { MarkdownNodeSpec } from 'tiptap-markdown'
import { withoutStyles } from '../pictures/read-clipboard'
import { preparePastedHtml, SOURCE_BLOCK_ATTRIBUTE } from './pasted-html'

const markdown: MarkdownNodeSpec = {
  serialize(state, node) {
    state.text(node.textContent, false)
    state.closeBlock(node)
  },
}

/** Markdown that the editor has no node for, such as a table. It is shown, edited and saved as its source text. */
export const SourceBlock = Node.create({
  name: 'sourceBlock',
  group: 'block',
  content: 'text*',
  marks: '',
  code: true,
  defining: true,

  // Ahead of the code block, which takes every `pre`.
  parseHTML: () => [{ tag: `pre[${SOURCE_BLOCK_ATTRIBUTE}]`, preserveWhitespace: 'full', priority: 60 }],
  renderHTML: () => ['pre', { [SOURCE_BLOCK_ATTRIBUTE]: '', spellcheck: 'false' }, 0],
  addStorage: () => ({ markdown }),
  addProseMirrorPlugins() {
    const { editor } = this
    const { schema } = editor
    return [
      new Plugin({
        props: {
          // Backspace still takes back a "# " that was just typed.
          handleKeyDown: ({ state }, { key }) =>
            joinsSource(state, key) && !(key === 'Backspace' && editor.can().undoInputRule()),
          transformPastedHTML: (html) => preparePastedHtml(withoutStyles(html)),
          clipboardParser: new StyledParser(schema, DOMParser.fromSchema(schema).rules),
          transformPastedText: withinTableRow,
          transformPasted: withWholeLines,
          clipboardTextSerializer: plainText,
        },
      }),
    ]
  },
})

/** Whether the key would put a table's source and the text beside it into one line. */
function joinsSource({ doc, selection }: EditorState, key: string): boolean {
  if (!(selection instanceof TextSelection) || !selection.empty) return false
  const { $from } = selection
  const { parent, parentOffset } = $from
  const isEmptyCode = parent.type.spec.code && parent.content.size === 0 // Backspace takes it out.
  const joinsBack = key === 'Backspace' && parentOffset === 0 && !isEmptyCode
  const joinsNext = key === 'Delete' && parentOffset === parent.content.size
  if (!joinsBack && !joinsNext) return false

  const upper = joinsNext ? parent : doc.resolve($from.before()).nodeBefore
  const lower = joinsNext ? Selection.findFrom(doc.resolve($from.after()), 1)?.$from.parent : parent
  const isSource = (block?: ProseMirrorNode | null) => block?.type.name === 'sourceBlock' && block.content.size > 0
  return upper != null && upper.content.size > 0 && (isSource(upper) || isSource(lower))
}

/**
 * Gives pasted elements the styles that `withoutStyles` took from their markup: they say what is bold. A heading is so
 * anyway, and would get stars in it. Some pages set all their text in a medium weight, which the library takes for bold.
 */
class StyledParser extends DOMParser {
  override parseSlice(dom: HTMLElement, options?: ParseOptions) {
    for (const element of dom.querySelectorAll<HTMLElement>('[data-style]:not(h1, h2, h3, h4, h5, h6)')) {
      element.style.cssText = element.dataset.style ?? ''
      if (element.style.fontWeight === '500') element.style.fontWeight = ''
    }
    return super.parseSlice(dom, options)
  }
}

/** Spreadsheets end each copy with a line break, which would split the row. An empty cell has nothing else. */
function withinTableRow(text: string, _isPlain: boolean, { state }: EditorView): string {
  const { parent, parentOffset } = state.selection.$from
  const line = parent.textContent.slice(0, parentOffset).split('\n').at(-1)
  return parent.type.name === 'sourceBlock' && line?.includes('|') ? text.replace(/(?:\r\n?|\n)$/, '') || ' ' : text
}

/**
 * The first line of a table or front matter that is pasted behind text would otherwise become a part of that text, and
 * what stands or is typed behind a pasted table or definition a part of its last line. What is typed behind a pasted
 * widget or divider would join the text below.
 */
function withWholeLines({ content, openStart, openEnd }: Slice, { state, dragging }: EditorView): Slice {
  const { firstChild, lastChild, childCount } = content
  const start = hasLines(firstChild) ? 0 : openStart
  const endsInSource =
    lastChild?.type.name === 'sourceBlock' && (childCount > 1 || lastChild.textContent.includes('\n'))
  const endsInAtom = lastChild?.isBlock && lastChild.isAtom
  if (!endsInSource && !endsInAtom) return new Slice(content, start, openEnd)
  // What is typed next gets a paragraph, but not with text behind it, which may be a heading. A drop may go anywhere.
  const { $to } = state.selection
  if (dragging || $to.parentOffset < $to.parent.content.size) return new Slice(content, start, 0)
  return new Slice(content.addToEnd(state.schema.node('paragraph')), start, 1)
}

/** Lines such as "[1]: https://a.test" don't count: by themselves, no reader would see them. */
const hasLines = (node: ProseMirrorNode | null) => node?.type.name === 'sourceBlock' && /\n[^[]/.test(node.textContent)

/** Each item of a list in a line of its own, and an empty line between other blocks. */
function plainText({ content }: Slice): string {
  let text = ''
  content.nodesBetween(0, content.size, (node, _position, parent) => {
    if (node.isTextblock && text) text += parent?.type.name === 'listItem' ? '\n' : '\n\n'
    text += node.text ?? node.type.spec.toText?.({ node }) ?? ''
  })
  return text
}
