import { useEffect, useState } from 'react'

/** They step through the options of a closed select. */
const WALKING_KEYS: ReadonlySet<string> = new Set([
  'ArrowUp',
  'ArrowDown',
  'ArrowLeft',
  'ArrowRight',
  'PageUp',
  'PageDown',
  'Home',
  'End',
])

/**
 * Tells a walk through a select's options from a pick. The browser reports a change for every step, before the key press
 * is over.
 */
export function useKeyWalk() {
  const [walk] = useState(createKeyWalk)
  useEffect(() => walk.clear, [walk])
  return walk
}

function createKeyWalk() {
  let timer: ReturnType<typeof setTimeout> | undefined
  let isWalking = false
  const clear = () => {
    clearTimeout(timer)
    isWalking = false
  }
  return {
    noteKey(key: string) {
      const isTyped = [...key].length === 1 // Letters jump to an option.
      if (!isTyped && !WALKING_KEYS.has(key)) return
      clear()
      isWalking = true
      timer = setTimeout(clear)
    },
    clear,
    isWalk: () => isWalking,
  }
}
