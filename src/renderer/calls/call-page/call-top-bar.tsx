import type { ReactNode } from 'react'

/**
 * The bar at the top of a call page, in every state. It is also a window drag region. Its content aligns with the
 * 28 px title line. When the whole page scrolls the bar is sticky, unless the window is too short for that.
 */
export function CallTopBar({ children }: { children: ReactNode }) {
  return (
    <header
      ref={shareHeight}
      data-screen-header
      className="window-drag top-0 z-20 flex min-h-16 shrink-0 flex-wrap items-start gap-x-3 gap-y-2 border-border border-b bg-page py-3 [@media(min-height:30rem)]:sticky pr-[max(1rem,var(--window-controls)+0.5rem)] pl-4 @3xl/call-page:pr-[max(2rem,var(--window-controls)+0.5rem)] @3xl/call-page:border-b-0 @3xl/call-page:pl-8"
    >
      {children}
    </header>
  )
}

/** The bar's height changes as its content wraps. What sticks or scrolls to below it reads `--call-top-bar`. */
function shareHeight(bar: HTMLElement) {
  const observer = new ResizeObserver(() =>
    bar.parentElement?.style.setProperty('--call-top-bar', `${bar.offsetHeight}px`),
  )
  observer.observe(bar)
  return () => observer.disconnect()
}
