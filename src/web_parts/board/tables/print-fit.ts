import './print-fit.css'
import { type RefObject, useEffect, useRef } from 'react'

/** A table on paper is scaled down to the width of the page. `print-fit.css` does it, and needs the natural width. */

const PRINT_REGION_SELECTOR = '[data-print-region]'
export const PRINT_FIT_ATTRIBUTE = 'data-print-fit'
export const PRINT_NATURAL_WIDTH_PROPERTY = '--print-natural-width'
const PRINT_MEASURE_ATTRIBUTE = 'data-print-measure'
const MEASURE_SETTLE_MS = 150

type PrintFit = { readonly remeasure: () => void; readonly detach: () => void }

/** Fits a table that stands in a region to print. */
export function useTablePrintFit(tableRef: RefObject<HTMLTableElement | null>) {
  const attached = useRef<{ readonly table: HTMLElement | null; readonly fit: PrintFit | null }>(null)
  useEffect(() => {
    const table = tableRef.current
    if (attached.current?.table === table) {
      attached.current?.fit?.remeasure()
      return
    }
    attached.current?.fit?.detach()
    attached.current = { table, fit: table?.closest(PRINT_REGION_SELECTOR) ? attach(table) : null }
  })
  useEffect(
    () => () => {
      attached.current?.fit?.detach()
      attached.current = null
    },
    [],
  )
}

/** Keeps the natural width on the table up to date. */
export function attach(table: HTMLElement): PrintFit {
  const listening = new AbortController()
  const { signal } = listening
  let settling: ReturnType<typeof setTimeout> | undefined
  const remeasure = () => {
    clearTimeout(settling)
    settling = setTimeout(() => publish(table), MEASURE_SETTLE_MS)
  }
  publish(table)
  const sizes = 'ResizeObserver' in window ? new ResizeObserver(remeasure) : null
  for (const element of [table, table.parentElement]) if (element) sizes?.observe(element)
  window.addEventListener('beforeprint', () => publish(table), { signal })
  if (!supportsLengthDivision() && 'matchMedia' in window) {
    const fit = ({ matches }: Pick<MediaQueryListEvent, 'matches'>) => {
      const naturalWidth = Number.parseFloat(table.style.getPropertyValue(PRINT_NATURAL_WIDTH_PROPERTY))
      const scale = matches ? printFitScale(naturalWidth, table.parentElement?.clientWidth ?? 0) : 1
      table.style.zoom = scale < 1 ? String(scale) : ''
    }
    window.matchMedia('print').addEventListener('change', fit, { signal })
  }
  return {
    remeasure,
    detach() {
      clearTimeout(settling)
      sizes?.disconnect()
      listening.abort()
      removeMarks(table)
      table.style.zoom = ''
    },
  }
}

/** While the page is being printed, the measure from before stays. */
function publish(table: HTMLElement) {
  if (isPrinting()) return
  const width = measurePrintNaturalWidth(table)
  if (width <= 0) {
    removeMarks(table)
    return
  }
  table.setAttribute(PRINT_FIT_ATTRIBUTE, '')
  table.style.setProperty(PRINT_NATURAL_WIDTH_PROPERTY, `${width}px`)
}

/** The smallest width that the content allows. */
function measurePrintNaturalWidth(table: HTMLElement): number {
  const { width } = table.style
  table.setAttribute(PRINT_MEASURE_ATTRIBUTE, '')
  table.style.width = 'min-content'
  const drawn = table.getBoundingClientRect().width
  table.style.width = width
  table.removeAttribute(PRINT_MEASURE_ATTRIBUTE)
  return Math.ceil(drawn)
}

function removeMarks(table: HTMLElement) {
  table.removeAttribute(PRINT_FIT_ATTRIBUTE)
  table.style.removeProperty(PRINT_NATURAL_WIDTH_PROPERTY)
}

function isPrinting(): boolean {
  return 'matchMedia' in window && window.matchMedia('print').matches
}

function supportsLengthDivision(): boolean {
  return 'CSS' in window && CSS.supports('zoom', 'calc(2px / 1px)')
}

function printFitScale(naturalWidth: number, available: number): number {
  return naturalWidth > 0 && available > 0 ? Math.min(1, available / naturalWidth) : 1
}
