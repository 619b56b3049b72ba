import type { Editor } from '@tiptap/core'
import { history } from '@tiptap/pm/history'
import { Markdown, type MarkdownStorage } from 'tiptap-markdown'
import { createMarkdownCodec, type MarkdownTools } from './create-markdown-codec'
import { SOFT_BREAK_ATTRIBUTE } from './read-blocks'
import { SourceBlock } from './source-block'

declare module '@tiptap/core' {
  interface Storage {
    markdown: MarkdownStorage & MarkdownTools & Pick<ReturnType<typeof createMarkdownCodec>, 'read'>
  }
}

/**
 * tiptap-markdown, reading and writing whole texts through `createMarkdownCodec`. Nodes still bring their own markdown
 * in `storage.markdown`.
 */
export const LosslessMarkdown = Markdown.extend({
  addExtensions() {
    return [...(this.parent?.() ?? []), SourceBlock]
  },

  addGlobalAttributes: () => [
    {
      types: ['hardBreak'],
      attributes: {
        /** A single line feed in the source, and written back as one. */
        soft: {
          default: false,
          parseHTML: (element) => element.hasAttribute(SOFT_BREAK_ATTRIBUTE),
          renderHTML: ({ soft }) => (soft ? { [SOFT_BREAK_ATTRIBUTE]: '' } : null),
        },
      },
    },
  ],

  onBeforeCreate(event) {
    const { editor } = this
    const { content } = editor.options
    editor.options.content = '' // Or the library would parse it too.
    this.parent?.(event)

    const { read, write } = createMarkdownCodec(editor.storage.markdown, editor.schema)
    Object.assign(editor.storage.markdown, { read, getMarkdown: () => write(editor.state.doc) })
    // Tiptap takes a ready document as it is, though its type doesn't say so.
    Object.assign(editor.options, { content: typeof content === 'string' ? read(content) : content })
  },

  addCommands() {
    const inherited = this.parent?.()
    return {
      ...inherited,
      setContent: (content, options) => (props) => {
        if (typeof content !== 'string') return inherited?.setContent?.(content, options)(props) ?? false
        const { editor, tr, dispatch } = props
        if (dispatch) {
          tr.replaceWith(0, tr.doc.content.size, editor.storage.markdown.read(content).content)
          tr.setMeta('preventUpdate', options?.emitUpdate === false).setMeta('preventAutolink', true)
          tr.setMeta('addToHistory', false) // Undo must not take out a whole text that came back.
        }
        return true
      },
    }
  },
})

/** Cheap enough to call at every key. A text that was only loaded comes back byte for byte. */
export const markdownOf = (editor: Editor) => editor.storage.markdown.getMarkdown()

/** Shows a stored text without raising an edit. Undo can't bring back the older one, which would be saved over it. */
export function loadMarkdown(editor: Editor, markdown: string): void {
  editor.commands.setContent(markdown, { emitUpdate: false })
  editor.unregisterPlugin('history')
  editor.registerPlugin(history())
}
