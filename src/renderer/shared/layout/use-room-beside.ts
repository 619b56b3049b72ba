import { useLayoutEffect, useSyncExternalStore } from 'react'
import { createListeners } from '../../../bridge/create-listeners'

/** What stands beside the page: at the window's end, or over the column at its start. Or the room that a hidden column leaves. */
type Neighbour = 'chats' | 'update' | 'chats-over-column' | 'hidden-column'

const listeners = createListeners()
const variableOf = (neighbour: Neighbour) => `--${neighbour}-beside`

/** Makes the page leave room for something that would otherwise lie over its buttons. The frame adds the widths up. */
export function useRoomBeside(neighbour: Neighbour, widthPx: number) {
  useLayoutEffect(() => {
    const { style } = document.documentElement
    if (widthPx > 0) style.setProperty(variableOf(neighbour), `${widthPx}px`)
    listeners.notify()
    return () => {
      style.removeProperty(variableOf(neighbour))
      listeners.notify()
    }
  }, [neighbour, widthPx])
}

/** In pixels. For a neighbour that gives way to another. */
export const useRoomTakenBy = (neighbour: Neighbour) =>
  useSyncExternalStore(
    listeners.add,
    () => Number.parseFloat(document.documentElement.style.getPropertyValue(variableOf(neighbour))) || 0,
  )
