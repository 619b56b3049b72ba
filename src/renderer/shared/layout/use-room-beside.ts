import { useLayoutEffect } from 'react'

/** What stands beside the page: at the window's end, or over the column at its start. */
type Neighbour = 'chats' | 'update' | 'chats-over-column'

/** Makes the page leave room for something that would otherwise lie over its buttons. The frame adds the widths up. */
export function useRoomBeside(neighbour: Neighbour, widthPx: number) {
  useLayoutEffect(() => {
    const { style } = document.documentElement
    const name = `--${neighbour}-beside`
    if (widthPx > 0) style.setProperty(name, `${widthPx}px`)
    return () => void style.removeProperty(name)
  }, [neighbour, widthPx])
}
