import { useEffect, useEffectEvent, useLayoutEffect, useRef, useState } from 'react'
import { type AreaId, areaOf } from '../../shared/navigation/areas'
import { topmostContainer } from '../../shared/overlays/overlay-stack'
import { readPreference, writePreference } from '../../shared/page-preference'
import { isTypingTarget } from '../../shared/undo-key'

/** `bar`: the column is hidden, and a bar across the top of the page replaces it. */
export type ColumnForm = 'column' | 'strip' | 'bar' | 'none'

const COLUMN_STRIP_STORAGE_KEY = 'vemra.column.strip.v1'

/** Which form the area's column has, and the ways to change it. */
export function useColumnForm(area: AreaId) {
  const { column, strip } = areaOf(area)
  const [hiddenIn, setHiddenIn] = useState<ReadonlySet<AreaId>>(new Set())
  const [narrow, chooseNarrow] = useColumnStrip()
  const toggleRef = useRef<HTMLButtonElement>(null)
  const toggledIn = useRef<AreaId | null>(null)

  const open = !hiddenIn.has(area)
  const shown = open ? (strip && narrow ? 'strip' : 'column') : 'bar'
  const form: ColumnForm = column ? shown : 'none'

  // Each form renders its own toggle, so the focus moves to the new one, but not from a text that somebody is writing.
  useLayoutEffect(() => {
    const isToggled = toggledIn.current === area && form !== 'none'
    if (isToggled && !isTypingTarget(document.activeElement)) toggleRef.current?.focus()
    toggledIn.current = null
  }, [area, form])

  function chooseOpen(next: boolean) {
    toggledIn.current = area
    setHiddenIn((areas) => new Set(next ? [...areas].filter((other) => other !== area) : [...areas, area]))
  }
  function toggle() {
    if (form !== 'strip') return chooseOpen(!open)
    toggledIn.current = area
    chooseNarrow(false)
  }

  const onShortcut = useEffectEvent((event: KeyboardEvent) => {
    if (!isColumnShortcut(event) || topmostContainer() !== document.body) return
    event.preventDefault()
    if (!event.repeat) toggle()
  })
  useEffect(() => {
    if (!column) return
    const listen = (event: KeyboardEvent) => onShortcut(event)
    window.addEventListener('keydown', listen, { capture: true })
    return () => window.removeEventListener('keydown', listen, { capture: true })
  }, [column])

  return {
    form,
    toggleRef,
    toggle,
    /** For the resizer: collapses to the narrow strip if the area has one, else hides the column. */
    collapse: (closed: boolean) => (strip ? chooseNarrow(closed) : chooseOpen(!closed)),
  }
}

/**
 * The physical key counts too: some layouts need an extra modifier to type a backslash. Where it types "," or "+", it
 * belongs to the menu's "Settings" or "Zoom In".
 */
function isColumnShortcut({ key, code, metaKey, ctrlKey, altKey, shiftKey }: KeyboardEvent): boolean {
  const isBackslash = key === '\\' || (code === 'Backslash' && key !== ',' && key !== '+')
  return isBackslash && metaKey !== ctrlKey && !altKey && !shiftKey
}

/** Whether a column that has a narrow form shows it. One choice for the whole app, kept across restarts. */
function useColumnStrip() {
  const [narrow, setNarrow] = useState(storedColumnStrip)
  function chooseNarrow(next: boolean) {
    writePreference(COLUMN_STRIP_STORAGE_KEY, next ? '1' : null, 'column.strip_not_kept')
    setNarrow(next)
  }
  return [narrow, chooseNarrow] as const
}

function storedColumnStrip(): boolean {
  return readPreference(COLUMN_STRIP_STORAGE_KEY, 'column.strip_unreadable') === '1'
}
