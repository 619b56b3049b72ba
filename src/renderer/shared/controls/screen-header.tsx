import type { ReactNode, Ref } from 'react'
import { cx } from '../cx'

type ScreenHeaderProps = {
  title: string
  /** Lets the screen move the focus to its title. */
  headingRef?: Ref<HTMLHeadingElement>
  children?: ReactNode
  /** Keeps the children beside the title however narrow the header is. */
  oneLine?: boolean
}

/** The header of a full-page screen. It is also the window's drag region. */
export function ScreenHeader({ title, headingRef, children, oneLine = false }: ScreenHeaderProps) {
  return (
    <header
      data-screen-header
      className={cx(
        'window-drag flex min-h-18 shrink-0 items-center gap-x-4 gap-y-2 py-3 pr-[max(2rem,var(--window-controls)+0.5rem)] pl-4 sm:pl-8',
        !oneLine && 'flex-wrap',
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
