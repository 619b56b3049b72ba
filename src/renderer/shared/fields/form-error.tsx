import type { ReactNode } from 'react'

/** An inline error, announced immediately. */
export function FormError({ children }: { children: ReactNode }) {
  return (
    <p role="alert" className="text-destructive wrap-anywhere">
      {children}
    </p>
  )
}
