import { Node } from '@tiptap/core'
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
  addProseMirrorPlugins: () => [new Plugin({ props: { transformPastedHTML: preparePastedHtml } })],
})
