import { createContext, type ReactNode, useContext } from 'react'
import { type PageToasts, useToastsFromHere } from '../../../renderer/shared/overlays/toast-list'

const ToastContext = createContext<PageToasts | null>(null)

export function ToastProvider({ children }: { readonly children: ReactNode }) {
  return <ToastContext value={useToastsFromHere()}>{children}</ToastContext>
}

/** Both functions are stable, and still work after the component has unmounted. */
export function useToast(): PageToasts {
  const own = useToastsFromHere()
  return useContext(ToastContext) ?? own
}
