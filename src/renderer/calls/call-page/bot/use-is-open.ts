import { useEffect, useRef } from 'react'

/** Guards against responses that arrive after the call page has closed. */
export function useIsOpen() {
  const isOpen = useRef(true)
  useEffect(() => {
    isOpen.current = true
    return () => {
      isOpen.current = false
    }
  }, [])
  return isOpen
}
