import { type FocusEvent, useEffect, useEffectEvent, useLayoutEffect, useRef, useState } from 'react'
import { createPortal } from 'react-dom'
import { stopPropagationProps } from './overlay-layer'
import { restoreFocus } from './restore-focus'
import { toastRegion } from './toast-region'
import { useOverlayMotion } from './use-overlay-motion'

const READ_MS = 5_000
/** There is something to decide, or something went wrong. */
const ACT_MS = 8_000

interface ToastProps {
  readonly text: string
  readonly action?: { readonly label: string; readonly run: () => void } | null
  readonly isError?: boolean
  /** Its time is up, or its action has run. Take it off the page here. */
  readonly onClose: () => void
}

/** A note that something has happened. Draw it wherever the news is kept; it appears at the foot of the window. */
export function Toast(props: ToastProps) {
  return createPortal(<ToastSlab {...props} />, toastRegion())
}

/** The note alone, wherever it is drawn. */
export function ToastSlab({ text, action, isError, onClose }: ToastProps) {
  const ref = useRef<HTMLDivElement>(null)
  const cameFrom = useRef<Element | null>(null)
  const [held, setHeld] = useState({ byPointer: false, byFocus: false })
  const isHeld = held.byPointer || held.byFocus
  const lastsMs = action || isError ? ACT_MS : READ_MS
  const close = useEffectEvent(onClose)

  useOverlayMotion(ref, 'dialog')
  useEffect(() => {
    if (isHeld || !text) return
    const timer = setTimeout(close, lastsMs)
    return () => clearTimeout(timer)
  }, [isHeld, lastsMs, text])
  useLayoutEffect(() => {
    const slab = ref.current
    return () => {
      if (slab?.contains(document.activeElement)) {
        restoreFocus(() => (cameFrom.current instanceof HTMLElement ? cameFrom.current : null))
      }
    }
  }, [])

  const hold = {
    onPointerEnter: () => setHeld((now) => ({ ...now, byPointer: true })),
    onPointerLeave: () => setHeld((now) => ({ ...now, byPointer: false })),
    onFocus: ({ relatedTarget }: FocusEvent) => {
      cameFrom.current = relatedTarget
      setHeld((now) => ({ ...now, byFocus: true }))
    },
    onBlur: () => setHeld((now) => ({ ...now, byFocus: false })),
  }
  return (
    <div
      ref={ref}
      {...stopPropagationProps}
      {...hold}
      className="pointer-events-auto flex max-w-140 items-center gap-4 rounded-menu bg-slab px-4 py-2.5 text-on-slab shadow-float [app-region:no-drag]"
    >
      <span className="wrap-anywhere">{text}</span>
      {action && (
        <button
          type="button"
          onClick={() => {
            action.run()
            onClose()
          }}
          className="shrink-0 underline underline-offset-2 outline-current type-strong any-pointer-coarse:min-h-11 any-pointer-coarse:min-w-11"
        >
          {action.label}
        </button>
      )}
    </div>
  )
}
