import { useEffect, useState } from 'react'
import { cx } from '../../shared/cx'
import { SERIES_TEXT } from '../../shared/series-colors'

const INK = 'text-primary'
const GROUND = 'text-surface'
const MATCH = 'text-accent'

/** A canvas knows no style sheet, so it is handed the theme's colours as values. */
export type GraphLook = {
  readonly tones: readonly string[]
  readonly ink: string
  readonly ground: string
  readonly match: string
  readonly font: string
}

/** Read again whenever the theme changes. */
export function useGraphLook(): GraphLook {
  const [look, setLook] = useState(() => readGraphLook(document.body))
  useEffect(() => {
    const theme = matchMedia('(prefers-color-scheme: dark)')
    const readAgain = () => setLook(readGraphLook(document.body))
    theme.addEventListener('change', readAgain)
    return () => theme.removeEventListener('change', readAgain)
  }, [])
  return look
}

/** A node's colour outside the canvas. The workspace has no tone, and takes the ink. */
export function Dot({ tone, faded = false }: { tone: number | null; faded?: boolean }) {
  const colour = (tone === null ? undefined : SERIES_TEXT[tone]) ?? INK
  return <span aria-hidden className={cx('size-2 shrink-0 rounded-full bg-current', colour, faded && 'opacity-30')} />
}

function readGraphLook(root: HTMLElement): GraphLook {
  function colourOf(className: string): string {
    const probe = Object.assign(document.createElement('span'), { className, hidden: true })
    root.append(probe)
    const { color } = getComputedStyle(probe)
    probe.remove()
    return color
  }
  return {
    tones: SERIES_TEXT.map(colourOf),
    ink: colourOf(INK),
    ground: colourOf(GROUND),
    match: colourOf(MATCH),
    font: getComputedStyle(root).fontFamily,
  }
}
