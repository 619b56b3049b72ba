import { act, screen } from '@testing-library/react'
import { Editor, type Extensions } from '@tiptap/core'
import { onTestFinished } from 'vitest'
import { documentEditorExtensions } from '../src/web_parts/editor/extensions/document-editor-extensions'

// jsdom has no layout, and the editor measures the caret.
Object.assign(Range.prototype, { getClientRects: () => [], getBoundingClientRect: () => new DOMRect() })
Object.assign(Element.prototype, { scrollIntoView: () => {} })
Object.assign(window, { scrollBy: () => {} })

/** A mounted editor with the caret at its end. It is destroyed after the test. */
export function testEditor(markdown = '', extensions: Extensions = documentEditorExtensions({ placeholder: '' })) {
  const element = document.body.appendChild(document.createElement('div'))
  const editor = new Editor({ element, extensions, content: markdown, injectCSS: false })
  editor.commands.setTextSelection(editor.state.doc.content.size)
  onTestFinished(async () => {
    await act(async () => editor.destroy())
    element.remove()
  })
  return editor
}

/** The editor that a rendered component shows. */
export async function shownEditor(): Promise<Editor> {
  const element: HTMLElement & { editor?: Editor } = await screen.findByRole('textbox')
  if (!element.editor) throw new Error('The text box is no editor')
  return element.editor
}

/** Types at the caret, key by key, so that input rules and menus respond. */
export async function typeInto({ view }: Editor, text: string) {
  for (const key of text) {
    await act(async () => {
      const { from, to } = view.state.selection
      const insert = () => view.state.tr.insertText(key, from, to)
      if (!view.someProp('handleTextInput', (handle) => handle(view, from, to, key, insert))) view.dispatch(insert())
    })
  }
}

/** Gives whether the editor or one of its menus took the key. */
export async function pressIn(editor: Editor, key: string, modifiers: KeyboardEventInit = {}): Promise<boolean> {
  const event = new KeyboardEvent('keydown', { key, bubbles: true, cancelable: true, ...modifiers })
  await act(async () => editor.view.dom.dispatchEvent(event))
  return event.defaultPrevented
}

export async function pasteInto(editor: Editor, clipboard: { plain?: string; html?: string; files?: File[] }) {
  const { plain = '', html = '', files = [] } = clipboard
  const texts: Record<string, string> = { 'text/plain': plain, 'text/html': html }
  const event = Object.assign(new Event('paste', { bubbles: true, cancelable: true }), {
    clipboardData: { files, getData: (type: string) => texts[type] ?? '' },
  })
  await act(async () => editor.view.dom.dispatchEvent(event))
}
