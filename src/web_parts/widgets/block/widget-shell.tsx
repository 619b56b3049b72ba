import { Zap } from 'lucide-react'
import type { ReactNode } from 'react'
import { cx } from '../../../renderer/shared/cx'
import { StripIcon } from '../../../renderer/shared/icons/strip-icon'
import { WIDGET_ERROR_TEXT, WIDGET_LABEL } from '../widget-copy'

export const WIDGET_BOX_CLASS = 'rounded-card border border-border bg-surface type-body'

type WidgetShellProps = {
  readonly widgetId: string
  readonly sourceLine?: ReactNode
  readonly headerExtras?: ReactNode
  readonly belowHeader?: ReactNode
  readonly children?: ReactNode
}

/** The framed figure around a widget, in each of its forms. */
export function WidgetShell({ widgetId, sourceLine, headerExtras, belowHeader, children }: WidgetShellProps) {
  return (
    <figure data-widget-id={widgetId} className={cx(WIDGET_BOX_CLASS, 'overflow-clip')}>
      <figcaption className="flex min-h-10 select-none items-center gap-2 border-border border-b pr-1.5 pl-3 text-secondary">
        <WidgetGlyph />
        <span className="type-label">{WIDGET_LABEL}</span>
        {sourceLine}
        <span className="grow" />
        {headerExtras}
      </figcaption>
      {belowHeader}
      {children}
    </figure>
  )
}

export function WidgetGlyph() {
  return <StripIcon icon={Zap} size={14} aria-hidden className="shrink-0" />
}

/** As an overlay it covers a loading frame. Otherwise it is as high as the lowest frame, so that little moves. */
export function WidgetSkeleton({ overlay = false }: { readonly overlay?: boolean }) {
  return (
    <div aria-hidden className={cx('bg-surface p-3', overlay ? 'absolute inset-0' : 'h-20')}>
      <div className="bone size-full rounded-tick bg-border" />
    </div>
  )
}

/** The text fades in late: in the editor every widget counts as failed for the moment that its record is on its way. */
export function WidgetError() {
  return (
    <p className="grid h-20 place-items-center px-4 text-center text-secondary starting:opacity-0 transition-opacity delay-500">
      {WIDGET_ERROR_TEXT}
    </p>
  )
}
