/** As much of a rich text editor as kept text needs. This file must not load the editor's code. */
export type TextEditor = {
  readonly storage: { readonly markdown: { readonly getMarkdown: () => string } }
  readonly commands: {
    readonly setContent: (markdown: string, options: { emitUpdate: boolean }) => unknown
    readonly setTextSelection: (position: number) => unknown
  }
  readonly view: {
    readonly focus: () => void
    readonly posAtDOM: (node: Node, offset: number, bias?: number) => number
  }
  readonly on: (event: 'update', listener: () => void) => unknown
  readonly off: (event: 'update', listener: () => void) => unknown
}

/** The editor puts itself on its own element. */
export function editorIn(root: Element): TextEditor | null {
  return root.querySelector<Element & { readonly editor?: TextEditor }>('.ProseMirror')?.editor ?? null
}

export const markdownIn = (editor: TextEditor) => editor.storage.markdown.getMarkdown()

/** Calls `then` once, as soon as there is an editor under the root. Returns what stops the waiting. */
export function whenEditor(root: Element, then: (editor: TextEditor) => void): () => void {
  const changes = new MutationObserver(look)
  function look() {
    const editor = editorIn(root)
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
