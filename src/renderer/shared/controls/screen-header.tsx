import type { ReactNode, Ref } from 'react'
import { cx } from '../cx'

type ScreenHeaderProps = {
  title: string
  /** Lets the screen move the focus to its title. */
  headingRef?: Ref<HTMLHeadingElement>
  children?: ReactNode
  /** Keeps the children beside the title however narrow the header is. Their labels are then `HeaderLabel`s. */
  oneLine?: boolean
}

/** The header of a full-page screen. It is also the window's drag region. */
export function ScreenHeader({ title, headingRef, children, oneLine = false }: ScreenHeaderProps) {
  return (
    <header
      data-screen-header
      className={cx(
        'window-drag flex min-h-18 shrink-0 items-center gap-x-4 gap-y-2 py-3 pr-[max(2rem,var(--window-controls)+0.5rem)] pl-4 sm:pl-8',
        oneLine ? '@container/header' : 'flex-wrap',
      )}
    >
      <h1
        ref={headingRef}
        tabIndex={headingRef ? -1 : undefined}
        dir="auto"
        data-tip-cut
        className="min-w-0 flex-1 truncate text-left type-page outline-hidden"
      >
        {title}
      </h1>
      {children && <div className="flex shrink-0 items-center gap-2">{children}</div>}
    </header>
  )
}

/**
 * The label of a button that has an icon. In a narrow header the icon stands alone, and the label is its tooltip. The
 * button must be `relative`.
 */
export const HeaderLabel = ({ children }: { children: string }) => (
  <span
    data-tip-cut
    // It covers the button, and its text lies beyond the edge.
    className="@max-lg/header:absolute @max-lg/header:inset-0 @max-lg/header:overflow-hidden @max-lg/header:whitespace-nowrap @max-lg/header:indent-[100%]"
  >
    {children}
  </span>
)
