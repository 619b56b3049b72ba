import { useRef, useState } from 'react'
import { flushSync } from 'react-dom'

/** A button that gives way to a form, and has the focus again when the form closes. */
export function useInlineForm({ startsOpen = false } = {}) {
  const [isOpen, setIsOpen] = useState(startsOpen)
  const triggerRef = useRef<HTMLButtonElement>(null)
  function close() {
    flushSync(() => setIsOpen(false))
    if (document.activeElement === document.body) triggerRef.current?.focus()
  }
  return { isOpen, triggerRef, close, open: () => setIsOpen(true) }
}
