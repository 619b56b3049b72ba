import { createContext, type ReactNode, useContext } from 'react'
import { createRoot, type Root } from 'react-dom/client'
import { Toast } from '../../../renderer/shared/overlays/toast'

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

// The list belongs to the page and has a React root of its own, so a toast outlives the web part that raised it.
const toasts = new Map<string, ToastOptions>()
let root: Root | undefined
let lastId = 0

const PAGE_TOASTS = { showToast, dismissToast }
const ToastContext = createContext(PAGE_TOASTS)

export function ToastProvider({ children }: { readonly children: ReactNode }) {
  return <ToastContext value={PAGE_TOASTS}>{children}</ToastContext>
}

/** Both functions are stable, and still work after the component has unmounted. */
export function useToast() {
  return useContext(ToastContext)
}

/** Returns the toast's id. A repeated message replaces the earlier one, unless that offers an action. */
function showToast(toast: ToastOptions): string {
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
    [...toasts].map(([id, { message, tone, durationMs, action }]) => (
      <Toast
        key={id}
        text={message}
        isError={tone === 'error'}
        durationMs={durationMs}
        action={action && { label: action.label, run: action.onClick }}
        onClose={() => dismissToast(id)}
      />
    )),
  )
}
