import { createRoot } from 'react-dom/client'

export type FloatingRoot = ReturnType<typeof createFloatingRoot>

/** A React root for a menu or picker of the editor, outside the editable text. */
export function createFloatingRoot(editorElement: Element) {
  // Everything outside an open dialog is inert.
  const parent = editorElement.closest('dialog') ?? document.body
  const container = parent.appendChild(document.createElement('div'))
  const root = createRoot(container)
  return {
    container,
    root,
    /** Deferred: the editor may close its menu while React renders, and then no root can be unmounted. */
    remove() {
      queueMicrotask(() => {
        root.unmount()
        container.remove()
      })
    },
  }
}
