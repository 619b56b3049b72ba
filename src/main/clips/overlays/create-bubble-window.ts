/*
 * Opens a window for the camera whose id it puts in the page's hash, and reports the bounds
 * whenever that window is moved. A second `show` does nothing until `hide` or the window's own
 * closing has cleared `window`.
 */
import type { BrowserWindow } from 'electron'
import { BUBBLE_WINDOW_ARGUMENT } from '../../../bridge/bridge-for'
import { cardWindowOptions, pinAboveOthers } from '../../backend/card-window'
import type { createAppWindow } from '../../shell/windows/create-app-window'
import type { BubbleSurface } from './follow-bubble'

const CLIP_BUBBLE_HASH = 'clip-bubble'

/** The camera bubble as a window. It isn't protected from capture: a recording of the screen is meant to show it. */
export function createBubbleWindow(
  createWindow: typeof createAppWindow,
  partition: string,
  platform: string,
): BubbleSurface {
  let window: BrowserWindow | null = null

  return {
    show(cameraId, bounds, moved) {
      if (window) return
      const opened = createWindow(
        { ...cardWindowOptions(platform), ...bounds, focusable: false, movable: true, hiddenInMissionControl: true },
        `${CLIP_BUBBLE_HASH}/${encodeURIComponent(cameraId)}`,
        true,
        { partition, additionalArguments: [BUBBLE_WINDOW_ARGUMENT], backgroundThrottling: false },
      )
      window = opened
      pinAboveOthers(opened)
      // Shown without taking focus, and only if `hide` hasn't dropped this window while its page
      // loaded.
      opened.once('ready-to-show', () => window === opened && opened.showInactive())
      opened.on('moved', () => moved(opened.getBounds()))
      opened.on('closed', () => {
        if (window === opened) window = null
      })
    },
    hide() {
      const closing = window
      window = null
      closing?.destroy()
    },
    // Without a window the left side is undefined, which equals no sender's id.
    isSender: (senderId) => window?.webContents.id === senderId,
  }
}
