// Only types: this file must not load the editor's code.
import type { Editor } from '@tiptap/core'
import type { Node } from '@tiptap/pm/model'

/** The editor puts itself on its own element. */
export function editorIn(root: Element, old?: Element): Editor | null {
  const element = root.querySelector<Element & { readonly editor?: Editor }>('.ProseMirror')
  return (element !== old && element?.editor) || null
}

export const markdownIn = (editor: Editor) => editor.storage.markdown.getMarkdown()

/** A row of a table's source or of code is a line, too, and so is a cell. */
export function endOfLine({ state }: Editor, position: number): number {
  const { parent, parentOffset } = state.doc.resolve(position)
  if (!parent.inlineContent) return position
  const breakOrChip = ({ type }: Node) => (type.name === 'hardBreak' ? '\n' : ' ')
  const end = parent.type.name === 'sourceBlock' ? / *(?<!\\)\||\n|$/ : /\n|$/
  return position + parent.textBetween(parentOffset, parent.content.size, '', breakOrChip).search(end)
}

/** Calls `then` once, as soon as there is an editor under the root, other than `old`. Returns what stops the waiting. */
export function whenEditor(root: Element, then: (editor: Editor) => void, old?: Element): () => void {
  const changes = new MutationObserver(look)
  function look() {
    const editor = editorIn(root, old)
    if (!editor) return
    changes.disconnect()
    then(editor)
  }
  changes.observe(root, { childList: true, subtree: true })
  look()
  return () => changes.disconnect()
}

/** Puts a restored text into the editor as if it had been typed, so that it is noted and saved. */
export function putInEditor(root: Element, text: string): () => void {
  return whenEditor(root, (editor) => editor.commands.setContent(text, { emitUpdate: true }))
}
