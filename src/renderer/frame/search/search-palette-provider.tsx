import { createContext, type ReactNode, type RefObject, useContext, useEffect, useRef, useState } from 'react'
import { flushSync } from 'react-dom'
import { frameKind } from '../../shared/frame-kind'
import { closePanels, topmostContainer } from '../../shared/overlays/overlay-stack'
import { useWindowKeyDown } from '../../shared/use-window-key-down'
import { isSearchShortcut } from './search-shortcut'

type SearchPaletteControl = {
  readonly isOpen: boolean
  readonly open: () => void
  readonly close: () => void
  readonly dialogRef: RefObject<HTMLDialogElement | null>
}

const SearchPaletteContext = createContext<SearchPaletteControl>({
  isOpen: false,
  open() {},
  close() {},
  dialogRef: { current: null },
})

export const useSearchPalette = () => useContext(SearchPaletteContext)

export function SearchPaletteProvider({ children }: { children: ReactNode }) {
  const [isOpen, setOpen] = useState(false)
  const dialogRef = useRef<HTMLDialogElement>(null)

  // Main shows something in the window, which the palette and open menus would cover.
  useEffect(() => {
    // At once, so that a half-typed name behind it has the focus again, and is saved.
    const close = () => flushSync(() => setOpen(false))
    const clear = () => {
      close()
      closePanels()
    }
    const { app, clips } = vemra
    const stops = [
      app.onLiveCallRequest(clear),
      app.onSettingsRequest(clear),
      clips.onClipToShow(clear),
      app.onSaveAsked(close),
    ]
    return () => {
      for (const stop of stops) stop()
    }
  }, [])

  useWindowKeyDown((event) => {
    if (event.defaultPrevented || !isSearchShortcut(event, frameKind())) return
    const container = topmostContainer()
    if (container !== document.body && container !== dialogRef.current) return // Another dialog is open.
    event.preventDefault()
    if (!event.repeat) setOpen(!isOpen)
  })

  return (
    <SearchPaletteContext value={{ isOpen, open: () => setOpen(true), close: () => setOpen(false), dialogRef }}>
      {children}
    </SearchPaletteContext>
  )
}
