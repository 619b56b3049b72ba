import { useCallback, useState, useSyncExternalStore } from 'react'

/** From each of these window widths on, one column of cards more. */
const COLUMN_WIDTHS = [640, 1024, 1280]
const UNKNOWN_WIDTH_COLUMNS = COLUMN_WIDTHS.length + 1
const NARROWEST_CARD_REM = 11

/** By the window's width, but never more than fit: text can be twice its size. `groundRef` goes on the cards' ground. */
export function useGridColumns() {
  const wanted = useSyncExternalStore(subscribeWidths, columnsNow)
  const [width, setWidth] = useState(() => window.innerWidth)
  const groundRef = useCallback((ground: HTMLElement | null) => {
    if (!ground) return
    const follow = () => {
      if (ground.clientWidth > 0) setWidth(ground.clientWidth) // Else it is hidden.
    }
    follow() // Before the first paint, which else would show the cards at another size.
    if (!('ResizeObserver' in window)) return
    const observer = new ResizeObserver(follow)
    observer.observe(ground)
    return () => observer.disconnect()
  }, [])
  const fitting = Math.max(1, Math.floor(width / narrowestCard()))
  return { columns: Math.min(wanted, fitting), width, groundRef }
}

function narrowestCard(): number {
  return NARROWEST_CARD_REM * Number.parseFloat(getComputedStyle(document.documentElement).fontSize)
}

function columnsNow(): number {
  return 'matchMedia' in window ? 1 + widthQueries().filter(({ matches }) => matches).length : UNKNOWN_WIDTH_COLUMNS
}

function subscribeWidths(listener: () => void): () => void {
  const queries = 'matchMedia' in window ? widthQueries() : []
  for (const query of queries) query.addEventListener('change', listener)
  return () => {
    for (const query of queries) query.removeEventListener('change', listener)
  }
}

const widthQueries = () => COLUMN_WIDTHS.map((width) => window.matchMedia(`(min-width: ${width}px)`))
