import { Node } from '@tiptap/core'
import type { MarkdownNodeSpec } from 'tiptap-markdown'

export const SOURCE_BLOCK_ATTRIBUTE = 'data-source-block'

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
})
