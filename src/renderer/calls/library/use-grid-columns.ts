import { useEffect, useState, useSyncExternalStore } from 'react'

/** From each of these window widths on, one column of cards more. */
const COLUMN_WIDTHS = [640, 1024, 1280]
const UNKNOWN_WIDTH_COLUMNS = COLUMN_WIDTHS.length + 1
const NARROWEST_CARD_REM = 11

/** By the window's width, but never more than fit: text can be twice its size. `fitRef` goes on the cards' ground. */
export function useGridColumns() {
  const wanted = useSyncExternalStore(subscribeWidths, columnsNow)
  const [ground, setGround] = useState<HTMLElement | null>(null)
  const [fitting, setFitting] = useState(UNKNOWN_WIDTH_COLUMNS)
  useEffect(() => {
    if (!ground || !('ResizeObserver' in window)) return
    const observer = new ResizeObserver(() => {
      const { clientWidth } = ground
      if (clientWidth > 0) setFitting(Math.max(1, Math.floor(clientWidth / narrowestCard()))) // Else it is hidden.
    })
    observer.observe(ground)
    return () => observer.disconnect()
  }, [ground])
  return { columns: Math.min(wanted, fitting), fitRef: setGround }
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
