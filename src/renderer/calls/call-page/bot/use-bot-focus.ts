import { type RefObject, useEffectEvent, useLayoutEffect, useRef } from 'react'

const LINES = ['status', 'notice'] as const

/** Where the keyboard goes on when a control of the notetaker leaves the page under it. */
export function useBotFocus() {
  const heading = useRef<HTMLHeadingElement>(null)
  const status = useRef<HTMLParagraphElement>(null)
  const notice = useRef<HTMLParagraphElement>(null)
  const lines = { status, notice }
  const words = useRef({ status: '', notice: '' })
  const isSteady = useRef({ status: false, notice: false })

  useLayoutEffect(() => {
    for (const line of LINES) {
      const text = lines[line].current?.textContent ?? ''
      isSteady.current[line] = text !== '' && text === words.current[line]
      words.current[line] = text
    }
  })

  return {
    focusTargets: { heading, status, notice },
    /** Words that have just changed are announced by themselves: focused too, they would be heard twice. */
    focusAfterStop() {
      queueMicrotask(() => {
        const line = LINES.find((name) => isSteady.current[name])
        const target = line ? lines[line] : heading
        target.current?.focus()
      })
    },
  }
}

/** Calls back when the element leaves the page with the focus in it. */
export function useFocusLost(element: RefObject<HTMLElement | null>, onLost: () => void) {
  const lost = useEffectEvent(onLost)
  useLayoutEffect(() => {
    const watched = element.current
    return () => {
      if (watched?.contains(document.activeElement)) lost()
    }
  }, [element])
}
