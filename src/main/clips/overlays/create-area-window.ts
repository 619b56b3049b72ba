/*
 * Keeps one screen-sized window and the latest wish for it: picking with input, or a frame that
 * lets clicks through. Showing stores the wish, opens a window if there is none, and applies the
 * wish at once or, while the page loads, from `ready-to-show`. Hiding forgets the window before it
 * destroys it.
 */
import type { BrowserWindow } from 'electron'
import { cardWindowOptions, followPageFailure, pinAboveOthers } from '../../backend/card-window'
import type { createAppWindow } from '../../shell/windows/create-app-window'
import type { AreaScreen, AreaWindow } from './create-clip-area'

const CLIP_AREA_HASH = 'clip-area'

type Wish = { readonly screen: AreaScreen; readonly takesInput: boolean }

/** The transparent window over a whole screen, in which a part of it is picked and then framed. */
export function createAreaWindow(
  createWindow: typeof createAppWindow,
  platform: string,
  onClosed: () => void,
): AreaWindow {
  let window: BrowserWindow | null = null
  let isReady = false
  let wish: Wish | null = null

  function open({ bounds }: AreaScreen) {
    const fixed = { enableLargerThanScreen: true, hiddenInMissionControl: true, movable: false }
    const opened = createWindow({ ...cardWindowOptions(platform), ...bounds, ...fixed }, CLIP_AREA_HASH)
    isReady = false
    pinAboveOthers(opened)
    opened.setContentProtection(true)
    followPageFailure(opened, () => opened.destroy())
    opened.once('ready-to-show', () => {
      // A window hidden before its page was ready is no longer `window`, so its late event can't
      // mark a newer one as ready.
      if (window !== opened) return
      isReady = true
      apply()
    })
    opened.on('closed', () => {
      // `hide` clears `window` first, so `onClosed` runs only when the window goes some other way,
      // such as after a page failure.
      if (window !== opened) return
      window = null
      onClosed()
    })
    return opened
  }

  function apply() {
    if (!window || !wish || !isReady) return
    window.setBounds(wish.screen.bounds)
    window.setIgnoreMouseEvents(!wish.takesInput)
    if (!wish.takesInput) return window.showInactive()
    window.show()
    window.focus() // For Escape.
  }

  function show(next: Wish) {
    wish = next
    window ??= open(next.screen)
    apply()
  }

  return {
    showPicking: (screen) => show({ screen, takesInput: true }),
    showEdge: (screen) => show({ screen, takesInput: false }),
    hide() {
      const closing = window
      window = null
      wish = null
      closing?.destroy()
    },
  }
}
