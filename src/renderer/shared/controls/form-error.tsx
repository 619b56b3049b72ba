import type { ReactNode } from 'react'

/** What went wrong, where it went wrong, read out at once. */
export function FormError({ children }: { children: ReactNode }) {
  return (
    <p role="alert" className="text-destructive wrap-anywhere">
      {children}
    </p>
  )
}
