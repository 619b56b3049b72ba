import type { ReactNode } from 'react'

/** The band at the top of a call's page, in all its states. The window is dragged by it, too. */
export function CallTopBar({ children }: { children: ReactNode }) {
  return (
    <header
      data-screen-header
      className="window-drag flex min-h-16 shrink-0 flex-wrap items-center gap-x-3 gap-y-2 py-3 pr-[max(1rem,var(--window-controls)+0.5rem)] pl-4 @3xl/call-page:pr-[max(2rem,var(--window-controls)+0.5rem)] @3xl/call-page:pl-8"
    >
      {children}
    </header>
  )
}
