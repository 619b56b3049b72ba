import type { ReactNode } from 'react'
import { cx } from '../../shared/cx'

/** The title and the lines under it. Only the title gives way to the controls: the lines run on beneath them. */
export const TITLE_BLOCK_CLASS =
  'order-last min-w-0 basis-full grid-cols-subgrid *:not-first:col-span-2 @3xl/call-page:order-none @3xl/call-page:col-[2/4] @3xl/call-page:row-1 @3xl/call-page:grid'
export const CONTROLS_CLASS = 'col-3 row-1 ml-auto flex h-7 items-center gap-2'

/**
 * The bar at the top of a call page, in every state. It is also a window drag region. Its content aligns with the
 * 28 px title line. When the whole page scrolls the bar is sticky, unless the window is too short for that.
 */
export function CallTopBar({ children }: { children: ReactNode }) {
  return (
    <header
      ref={shareHeight}
      data-screen-header
      className={cx(
        'window-drag top-0 z-20 flex min-h-16 shrink-0 flex-wrap items-start gap-x-3 gap-y-2 border-border border-b bg-page py-3 [@media(min-height:30rem)]:sticky',
        'pr-[max(1rem,var(--window-controls)+0.5rem)] pl-4 sm:pr-[max(2rem,var(--window-controls)+0.5rem)] sm:pl-8',
        // Back button, title and controls in one row, with the title at the height of every other screen's.
        '@3xl/call-page:grid @3xl/call-page:grid-cols-[auto_minmax(0,1fr)_auto] @3xl/call-page:border-b-0 @3xl/call-page:pt-5.5',
      )}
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
