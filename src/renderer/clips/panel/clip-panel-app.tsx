/*
 * Chooses which part of the clip panel is up and fits the window to it. The recorder's state
 * decides first, and only an idle recorder leaves the choice to the panel's view. The chosen part
 * then steers two hooks: one reports its size over the bridge, and the other closes the panel on
 * Escape, except while a clip is under way or nothing is shown.
 */
import { useLayoutEffect, useRef } from 'react'
import { CLIP_PANEL_COPY } from '../../../bridge/clips/clip-panel-copy'
import { type ClipOutcome, type ClipUnderWay, isClipOutcome } from '../../../bridge/clips/clip-recording'
import { useEscapeCloses } from '../../shared/layout/use-escape-closes'
import { NotchError } from '../../shared/notch/notch-pieces'
import { useClipRecorder, usePanelView } from '../use-clip-states'
import { useShortcutLabel } from '../use-shortcut-label'
import { ClipControls } from './clip-controls'
import { ClipReady } from './clip-ready'
import { ClipSetup } from './clip-setup'

/**
 * The state travels with its part, so a check of `part` also narrows the state to the type that
 * part takes.
 */
type Shown =
  | { readonly part: 'none' | 'failed' | 'setup' }
  | { readonly part: 'controls'; readonly state: ClipUnderWay }
  | { readonly part: 'ready'; readonly state: ClipOutcome }

/** The page of the clip panel's window, which takes the size of whatever part it shows. */
export function ClipPanelApp() {
  const shown = useClipPanel()
  const shortcutLabel = useShortcutLabel()
  const shape = useFitPanel(shown.part)
  useEscapeCloses(shown.part === 'none' || shown.part === 'controls' ? null : closePanel)

  return (
    // It scrolls on a screen that is lower than the setup with its windows.
    <div className="flex h-screen scroll-pb-14 items-start justify-center overflow-y-auto overflow-x-hidden [scrollbar-width:none]">
      <main
        ref={shape}
        hidden={shown.part === 'none'}
        className="clip-panel-colors w-max min-w-55 shrink-0 select-none rounded-[22px] bg-notch text-notch-text ring-1 ring-notch-button ring-inset"
      >
        {shown.part === 'failed' && (
          <div className="p-4 text-center">
            <NotchError>{CLIP_PANEL_COPY.recorderUnreachable}</NotchError>
          </div>
        )}
        {shown.part === 'setup' && <ClipSetup shortcutLabel={shortcutLabel} onClose={closePanel} />}
        {shown.part === 'controls' && <ClipControls state={shown.state} />}
        {shown.part === 'ready' && <ClipReady state={shown.state} />}
      </main>
    </div>
  )
}

/**
 * A failure is only logged here. `ClipReady` closes the panel through its own action, which also
 * shows the failure.
 */
function closePanel() {
  vemra.clips.closePanel().catch((error) => console.error('clip panel: it did not close', error))
}

/**
 * The order of the checks matters. An outcome has to be caught before the test for `idle`, or it
 * would be taken for a clip under way. A view that could not be read shows as a failure only when
 * the recorder is idle, so it never covers a running clip.
 */
function useClipPanel(): Shown {
  const state = useClipRecorder()
  const view = usePanelView()
  if (state.status === 'error') return { part: 'failed' }
  if (state.status === 'loading') return { part: 'none' }
  if (isClipOutcome(state)) return { part: 'ready', state }
  if (state.status !== 'idle') return { part: 'controls', state }
  if (typeof view === 'object' && view.status === 'error') return { part: 'failed' }
  return { part: view === 'setup' ? 'setup' : 'none' }
}

/** A new part is measured at once, since a hidden window's observers don't run. */
function useFitPanel(part: Shown['part']) {
  const shape = useRef<HTMLElement>(null)
  useLayoutEffect(() => {
    const element = shape.current
    // A hidden element measures 0 by 0, so no size is sent for `none`.
    if (!element || part === 'none') return
    // Sizes are rounded up so that no edge is cut off: a width of 420.3 is sent as 421.
    const sendSize = () => {
      const { width, height } = element.getBoundingClientRect()
      vemra.clips
        .fitPanel({ width: Math.ceil(width), height: Math.ceil(height) })
        .catch((error) => console.error('clip panel: the window did not take the panel’s size', error))
    }
    // This sends the new part's first size; the observer then reports later changes, such as a
    // list that fills or an error line.
    sendSize()
    if (typeof ResizeObserver === 'undefined') return // Unit tests run without layout.
    const observer = new ResizeObserver(sendSize)
    observer.observe(element)
    return () => observer.disconnect()
  }, [part])
  return shape
}
