import type { ReactNode } from 'react'
import { OverlayHeading, type OverlayProps, OverlayShell, useOverlayTitle } from './overlay-shell'

/** Its buttons stay clear of the system's, at either side of the window. */
const HEAD_CLASS =
  'window-drag flex min-h-18 shrink-0 items-center gap-4 py-3 pr-[max(2rem,var(--window-controls)+0.5rem)] pl-8 in-data-[frame=mac]:pl-24'

interface TakeoverProps extends Omit<OverlayProps, 'ariaLabel'> {
  /** Its accessible name. */
  readonly title: string
  /** What its head shows. Without it, the title. */
  readonly titleContent?: ReactNode
  /** Right-aligned actions. */
  readonly footer: ReactNode
}

/** A dialog that covers the window, for work that needs all of it. Only its content scrolls. */
export function Takeover({ title, titleContent, footer, children, ...props }: TakeoverProps) {
  return (
    <OverlayShell
      {...props}
      shape={{ layout: '', box: 'flex size-full flex-col overflow-hidden bg-page!' }}
      attributes={{ 'data-overlay-primitive': 'takeover' }}
    >
      <div data-screen-header className={HEAD_CLASS}>
        <TakeoverTitle>{titleContent ?? title}</TakeoverTitle>
      </div>
      <div
        tabIndex={-1}
        className="min-h-0 grow overflow-y-auto overscroll-contain outline-hidden [scrollbar-gutter:stable]"
      >
        {children}
      </div>
      <div className="flex shrink-0 flex-wrap items-center justify-end gap-2 border-border border-t px-8 py-4">
        {footer}
      </div>
    </OverlayShell>
  )
}

function TakeoverTitle({ children }: { readonly children: ReactNode }) {
  const { titleId } = useOverlayTitle('Takeover')
  return <OverlayHeading id={titleId}>{children}</OverlayHeading>
}
