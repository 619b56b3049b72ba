import { useCallback, useState, useSyncExternalStore } from 'react'

/** Each of these window widths adds a column of cards. */
const COLUMN_WIDTHS = [640, 1024, 1280]
const UNKNOWN_WIDTH_COLUMNS = COLUMN_WIDTHS.length + 1
const NARROWEST_CARD_REM = 11

/** The column count by window width, limited to what fits enlarged text. Put `containerRef` on the cards' container. */
export function useGridColumns() {
  const wanted = useSyncExternalStore(subscribeWidths, columnsNow)
  const [width, setWidth] = useState(() => window.innerWidth)
  const containerRef = useCallback((container: HTMLElement | null) => {
    if (!container) return
    const follow = () => {
      if (container.clientWidth > 0) setWidth(container.clientWidth) // A hidden container has no width.
    }
    follow() // Measured before the first paint, which would otherwise show the cards at the wrong size.
    if (!('ResizeObserver' in window)) return
    const observer = new ResizeObserver(follow)
    observer.observe(container)
    return () => observer.disconnect()
  }, [])
  const fitting = Math.max(1, Math.floor(width / narrowestCard()))
  return { columns: Math.min(wanted, fitting), width, containerRef }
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
