import { type FocusEvent, useEffect, useEffectEvent, useLayoutEffect, useRef, useState } from 'react'
import { createPortal } from 'react-dom'
import { restoreFocus } from '../focus/restore-focus'
import { useWindowLooking } from '../focus/use-window-looking'
import { stopPropagationProps } from './overlay-layer'
import { toastRegion } from './toast-region'
import { useOverlayMotion } from './use-overlay-motion'

const READ_MS = 5_000
/** For toasts with an action or an error. */
const ACT_MS = 8_000

interface ToastProps {
  readonly text: string
  readonly action?: { readonly label: string; readonly run: () => void } | null
  readonly isError?: boolean
  readonly durationMs?: number
  /** Newer toasts take its place. Its time waits. */
  readonly isHidden?: boolean
  /** Called when it times out or its action has run. Unmount it here. */
  readonly onClose: () => void
}

/** A brief notification. Render it wherever its state lives; it appears at the bottom of the window. */
export function Toast(props: ToastProps) {
  return createPortal(<ToastBox {...props} />, toastRegion())
}

/** The toast without its portal. */
export function ToastBox({ text, action, isError, isHidden, onClose, ...props }: ToastProps) {
  const ref = useRef<HTMLDivElement>(null)
  const cameFrom = useRef<Element | null>(null)
  const [paused, setPaused] = useState({ byPointer: false, byFocus: false })
  const isLooking = useWindowLooking()
  const isUnseen = isHidden || (isError && !isLooking)
  const isPaused = paused.byPointer || paused.byFocus || isUnseen
  const durationMs = props.durationMs ?? (action || isError ? ACT_MS : READ_MS)
  const close = useEffectEvent(onClose)

  useOverlayMotion(ref, 'dialog')
  useEffect(() => {
    if (isPaused || !text) return
    const timer = setTimeout(close, durationMs)
    return () => clearTimeout(timer)
  }, [isPaused, durationMs, text])
  useLayoutEffect(() => {
    const box = ref.current
    return () => {
      if (box?.contains(document.activeElement)) {
        restoreFocus(() => (cameFrom.current instanceof HTMLElement ? cameFrom.current : null))
      }
    }
  }, [])

  const pauseHandlers = {
    onPointerEnter: () => setPaused((now) => ({ ...now, byPointer: true })),
    onPointerLeave: () => setPaused((now) => ({ ...now, byPointer: false })),
    onFocus: ({ relatedTarget }: FocusEvent) => {
      cameFrom.current = relatedTarget
      setPaused((now) => ({ ...now, byFocus: true }))
    },
    // Also at a look at another window: the focus may move meanwhile, which tells nobody.
    onBlurCapture: () => setPaused((now) => ({ ...now, byFocus: false })),
  }
  return (
    <div
      ref={ref}
      {...stopPropagationProps}
      {...pauseHandlers}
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
          className="relative shrink-0 underline underline-offset-2 outline-current type-strong after:absolute after:-inset-x-4 after:-inset-y-2.5 any-pointer-coarse:min-h-11 any-pointer-coarse:min-w-11"
        >
          {action.label}
        </button>
      )}
    </div>
  )
}
