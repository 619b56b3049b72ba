// The toasts of the page that outlive the component which raised them. They have a React root of their own, and stand
// together: a second one doesn't replace the first.
//
// Work begun in one workspace may end in another, or after somebody else has signed in. So whoever reports an outcome
// calls `toastsFromHere` when the work begins. After a change of workspace its toasts name the one that they are about,
// and for another person they never show.
import { useEffect, useRef, useState } from 'react'
import { createRoot, type Root } from 'react-dom/client'
import { Toast } from './toast'

export interface ToastOptions {
  readonly message: string
  readonly tone?: 'success' | 'error' | 'info'
  /** By default 5 s, or 8 s with an error or an action. */
  readonly durationMs?: number
  readonly action?: {
    readonly label: string
    readonly onClick: () => void
    /** Called when the toast goes, for whatever reason. */
    readonly onClose?: () => void
  }
}

/** Null in windows without a signed-in frame. */
export type ToastPlace =
  | {
      readonly userId: string
      /** The person and the workspace. Null until the workspace is known. */
      readonly scope: string | null
      readonly workspaceName: string | null
    }
  | 'signed-out'
  | null

export type PageToasts = {
  /** Returns the toast's id. A repeated message replaces the earlier one, unless that offers an action. */
  readonly showToast: (toast: ToastOptions) => string
  readonly dismissToast: (id: string) => void
}

const MAX_VISIBLE = 3 // As in the toast region.

const toasts = new Map<string, ToastOptions>()
let place: ToastPlace = null
let root: Root | undefined
let lastId = 0

/** The signed-in frame says who and what is on screen, in a layout effect. */
export function setToastPlace(next: ToastPlace) {
  if (userOf(next) !== userOf(place)) {
    for (const id of toasts.keys()) dismissToast(id)
  }
  place = next
}

/** Call it when the work begins: the toasts belong to the person and the workspace of that moment. */
export function toastsFromHere(): PageToasts {
  const from = place
  return {
    dismissToast,
    showToast(toast) {
      if (from === 'signed-out' || userOf(from) !== userOf(place)) return ''
      return show({ ...toast, message: nameWorkspace(toast.message, from) })
    },
  }
}

/** For a component that shows toasts of its own. Both functions are stable, and still work after it has unmounted. */
export function useToastsFromHere(): PageToasts {
  const latest = useRef<PageToasts | null>(null)
  useEffect(() => {
    latest.current = toastsFromHere() // By now the frame has told the place of this render.
  })
  const [toasts] = useState<PageToasts>(() => ({
    dismissToast,
    showToast: (toast) => (latest.current ?? toastsFromHere()).showToast(toast),
  }))
  return toasts
}

const userOf = (at: ToastPlace) => (at && at !== 'signed-out' ? at.userId : null)

function nameWorkspace(message: string, from: Exclude<ToastPlace, 'signed-out'>): string {
  const isElsewhere = from && place && place !== 'signed-out' && from.scope !== place.scope
  return isElsewhere && from.workspaceName ? `${from.workspaceName}: ${message}` : message
}

function show(toast: ToastOptions): string {
  for (const [id, { message, action }] of toasts) {
    if (message === toast.message && !action) toasts.delete(id)
  }
  const id = `toast-${++lastId}`
  toasts.set(id, toast)
  renderToasts()
  return id
}

function dismissToast(id: string) {
  const toast = toasts.get(id)
  if (!toast) return
  toasts.delete(id)
  renderToasts()
  toast.action?.onClose?.()
}

function renderToasts() {
  root ??= createRoot(document.createElement('div'))
  root.render(
    [...toasts].map(([id, { message, tone, durationMs, action }], index) => (
      <Toast
        key={id}
        text={message}
        isError={tone === 'error'}
        isHidden={index < toasts.size - MAX_VISIBLE}
        durationMs={durationMs}
        action={action && { label: action.label, run: action.onClick }}
        onClose={() => dismissToast(id)}
      />
    )),
  )
}
