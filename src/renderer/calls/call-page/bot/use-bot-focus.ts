import { type RefObject, useEffectEvent, useLayoutEffect, useRef } from 'react'

const LINES = ['status', 'notice'] as const

/** Moves focus on when a focused notetaker control is unmounted. */
export function useBotFocus() {
  const heading = useRef<HTMLHeadingElement>(null)
  const status = useRef<HTMLParagraphElement>(null)
  const notice = useRef<HTMLParagraphElement>(null)
  const lines = { status, notice }
  const texts = useRef({ status: '', notice: '' })
  const isSteady = useRef({ status: false, notice: false })

  useLayoutEffect(() => {
    for (const line of LINES) {
      const text = lines[line].current?.textContent ?? ''
      isSteady.current[line] = text !== '' && text === texts.current[line]
      texts.current[line] = text
    }
  })

  return {
    focusTargets: { heading, status, notice },
    /** Text that has just changed is announced by its live region; focusing it would announce it twice. */
    focusAfterStop() {
      queueMicrotask(() => {
        const line = LINES.find((name) => isSteady.current[name])
        const target = line ? lines[line] : heading
        target.current?.focus()
      })
    },
  }
}

/** Calls back when the element is unmounted while it contains the focus. */
export function useFocusLost(element: RefObject<HTMLElement | null>, onLost: () => void) {
  const lost = useEffectEvent(onLost)
  useLayoutEffect(() => {
    const watched = element.current
    return () => {
      if (watched?.contains(document.activeElement)) lost()
    }
  }, [element])
}
