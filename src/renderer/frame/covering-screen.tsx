import { type ReactNode, useLayoutEffect, useRef } from 'react'
import { stackOverlay } from '../shared/overlays/overlay-stack'

/** Covers the whole window, overlays included. Everything under it stays mounted, but inert. */
export function CoveringScreen({ label, children }: { label: string; children: ReactNode }) {
  const ref = useRef<HTMLDialogElement>(null)
  useLayoutEffect(() => {
    const dialog = ref.current
    if (!dialog) return
    dialog.showModal()
    const unstack = stackOverlay({ panel: dialog, onEscape: (event) => event.preventDefault() })
    const allowMedia = keepMediaPaused()
    return () => {
      allowMedia()
      unstack()
      dialog.close() // Restores the focus.
    }
  }, [])
  return (
    <dialog
      ref={ref}
      aria-label={label}
      {...{ closedby: 'none' }}
      className="fixed inset-0 size-full max-h-none max-w-none bg-page text-primary outline-hidden"
    >
      {children}
    </dialog>
  )
}

/** A covered player's controls can't be reached, so it pauses now, and again if a media key or a late load starts it. */
function keepMediaPaused(): () => void {
  const pause = (element: EventTarget | null) => {
    // A live stream, such as a camera preview, has no control that would resume it.
    if (element instanceof HTMLMediaElement && !element.srcObject) element.pause()
  }
  const onPlay = (event: Event) => pause(event.target)
  document.querySelectorAll('audio, video').forEach(pause)
  document.addEventListener('play', onPlay, true)
  return () => document.removeEventListener('play', onPlay, true)
}
