import { useWindowKeyDown } from '../use-window-key-down'

/** Escape anywhere in a small window, unless something inside it has a use for the key. Null binds nothing. */
export function useEscapeCloses(onClose: (() => void) | null) {
  useWindowKeyDown((event) => {
    const { key, defaultPrevented, isComposing, target } = event
    if (!onClose || key !== 'Escape' || defaultPrevented || isComposing) return
    if (target instanceof Element && target.closest('dialog, [role=dialog], [role=alertdialog], [role=menu]')) return
    event.preventDefault()
    onClose()
  })
}
