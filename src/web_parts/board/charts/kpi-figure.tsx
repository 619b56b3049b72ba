import { type CSSProperties, type ReactNode, type RefObject, useLayoutEffect, useRef, useState } from 'react'
import { useTileRowCell } from '../contract/card-surroundings'
import { estimateChartTextWidth } from './plot/chart-text'

/** The font size of the large figure, in px. */
const DISPLAY_FIGURE_PX = 32

type FigureMode = 'display' | 'fitted'

interface KpiFigureProps {
  /** The whole figure as text. Without it, the figure can't shrink. */
  readonly text: string | null
  /** The same, large. */
  readonly children: ReactNode
  /** In place of the figure's own text. */
  readonly tooltip?: string | undefined
}

/** A headline figure. It shrinks rather than being cut, in a row of tiles and wherever it is too wide. */
export function KpiFigure({ text, children, tooltip }: KpiFigureProps) {
  const isInTileRow = useTileRowCell()
  const { box, mode } = useFigureMode(text, !isInTileRow)
  const isFitted = text !== null && (isInTileRow || mode === 'fitted')
  return (
    <div
      ref={box}
      data-tip={tooltip ?? (isFitted ? text : undefined)}
      className="@container w-full min-w-0 text-primary"
    >
      {isFitted ? (
        <span
          className="wrap-anywhere block font-medium text-[min(32px,max(12px,calc(100cqi/var(--figure-em))))] tabular-nums leading-10"
          style={{ '--figure-em': figureWidthEm(text).toFixed(3) } as CSSProperties} // React's type has no variables.
        >
          {breakable(text)}
        </span>
      ) : (
        <span className="whitespace-nowrap type-display tabular-nums">{children}</span>
      )}
    </div>
  )
}

/** Shows the figure large until it is seen to overflow its box, and again when the box is wide enough. */
function useFigureMode(
  text: string | null,
  watches: boolean,
): { readonly box: RefObject<HTMLDivElement | null>; readonly mode: FigureMode } {
  const box = useRef<HTMLDivElement>(null)
  const overflow = useRef({ text, px: 0 })
  const [mode, setMode] = useState<FigureMode>('display')

  useLayoutEffect(() => {
    const element = box.current
    if (!watches || text === null || !element || !('ResizeObserver' in window)) return
    const settle = () => {
      const { clientWidth, scrollWidth } = element
      if (overflow.current.text !== text) overflow.current = { text, px: 0 }
      if (mode === 'display' && clientWidth > 0 && scrollWidth > clientWidth) {
        overflow.current.px = Math.max(overflow.current.px, scrollWidth)
      }
      const fitsAt = overflow.current.px || figureWidthEm(text) * DISPLAY_FIGURE_PX
      setMode(nextFigureMode(mode, clientWidth, scrollWidth, fitsAt))
    }
    const sizes = new ResizeObserver(settle)
    const watchSizes = () => {
      for (const part of [element, ...element.querySelectorAll('*')]) sizes.observe(part)
    }
    // An animated figure replaces its digits.
    const parts = new MutationObserver(() => {
      watchSizes()
      settle()
    })
    parts.observe(element, { childList: true, subtree: true })
    watchSizes()
    document.fonts?.addEventListener('loadingdone', settle)
    settle()
    return () => {
      sizes.disconnect()
      parts.disconnect()
      document.fonts?.removeEventListener('loadingdone', settle)
    }
  }, [text, watches, mode])

  return { box, mode }
}

function nextFigureMode(mode: FigureMode, clientWidth: number, scrollWidth: number, fitsAt: number): FigureMode {
  if (clientWidth === 0) return mode
  if (mode === 'display') return scrollWidth > clientWidth ? 'fitted' : 'display'
  return clientWidth >= fitsAt ? 'display' : 'fitted'
}

/** The estimate can be a little short, and the figure would then break. */
function figureWidthEm(text: string): number {
  return Math.max(1, estimateChartTextWidth(text, 1) * 1.04)
}

/** A figure that is too long at its smallest breaks between its groups of digits. */
function breakable(text: string): ReactNode {
  // biome-ignore lint/suspicious/noArrayIndexKey: the parts of one text.
  return text.split(/(?<=[,\s])/).map((part, index) => [index > 0 && <wbr key={index} />, part])
}
