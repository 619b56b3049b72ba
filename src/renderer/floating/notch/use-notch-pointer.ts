import { useEffect, useRef, useState } from 'react'
import { useLatest } from '../../shared/use-latest'
import type { useNotchView } from './use-notch-view'

const HOVER_OPEN_MS = 350
const LEAVE_CLOSE_MS = 400

type Notch = Pick<ReturnType<typeof useNotchView>, 'view' | 'openedBy' | 'open' | 'shrink'>

/** Resting on the compact view opens it, and leaving shrinks it again. A timer acts on the view at the moment it ends. */
export function useNotchHover(notch: Notch) {
  const latest = useLatest(notch)
  const [isOver, setOver] = useState(false)
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined)
  useEffect(() => () => clearTimeout(timer.current), [])

  return {
    puffed: isOver && notch.view === 'compact',
    onEnter() {
      clearTimeout(timer.current)
      setOver(true)
      if (notch.view !== 'compact') return
      timer.current = setTimeout(
        () => latest.current.view === 'compact' && latest.current.open('pointer'),
        HOVER_OPEN_MS,
      )
    },
    onLeave() {
      clearTimeout(timer.current)
      setOver(false)
      if (notch.view !== 'open' || notch.openedBy === 'keyboard') return
      timer.current = setTimeout(() => latest.current.view === 'open' && latest.current.shrink(), LEAVE_CLOSE_MS)
    },
  }
}

/** The window takes clicks only while the pointer is on a shape that shows something. */
export function useNotchPointer(active: boolean) {
  const isInteractive = useRef(false)

  function setInteractive(interactive: boolean) {
    if (isInteractive.current === interactive) return
    isInteractive.current = interactive
    vemra.floating
      .setNotchInteractive(interactive)
      .catch((error) => console.error('floating.notch_interactive_failed', error))
  }

  useEffect(() => {
    if (!active) setInteractive(false)
  })
  return { onEnter: () => setInteractive(active), onLeave: () => setInteractive(false) }
}
