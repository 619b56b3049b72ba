import { Node } from '@tiptap/core'
import { type Node as ProseMirrorNode, Slice } from '@tiptap/pm/model'
import { Plugin } from '@tiptap/pm/state'
import type { MarkdownNodeSpec } from 'tiptap-markdown'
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
  addProseMirrorPlugins: () => [
    new Plugin({ props: { transformPastedHTML: preparePastedHtml, transformPasted: withWholeTables } }),
  ],
})

/** The first row of a table that is pasted into a line of text would otherwise become a part of that line. */
function withWholeTables({ content, openStart, openEnd }: Slice): Slice {
  return new Slice(content, isTable(content.firstChild) ? 0 : openStart, isTable(content.lastChild) ? 0 : openEnd)
}

const isTable = (node: ProseMirrorNode | null) =>
  node?.type.name === 'sourceBlock' && /^\|.*\|\n\|.*\|$/s.test(node.textContent)
