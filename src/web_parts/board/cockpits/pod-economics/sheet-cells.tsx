import type { ReactNode } from 'react'
import { TONE_CLASS } from '../../../../renderer/shared/controls/tone-class'
import { cx } from '../../../../renderer/shared/cx'
import { Tooltip } from '../../../kit/overlays/tooltip'
import { formatUsd } from '../../leadership/view/figure-texts'
import { BlankCell } from './blank-cell'
import { podEconomicsSourceLabel } from './pod-economics-copy'

// The cells that all tables of the cockpit are made of.

export const CELL_CLASS = 'border-divider border-t px-3 py-2'
export const LEAD_CELL_CLASS = cx(CELL_CLASS, 'min-w-40 text-left font-medium')
/** Stays in view while its table scrolls sideways. A `CockpitTable` sees to that itself. */
export const PINNED_CELL_CLASS = cx(LEAD_CELL_CLASS, 'sticky left-0 z-1 bg-surface')
export const NUMBER_CELL_CLASS = cx(CELL_CLASS, 'text-right tabular-nums')

interface SourceFigureProps {
  /** Where in the sheet it stands. */
  readonly source: string
  readonly className?: string
  readonly children: ReactNode
}

/** A figure from the sheet. Hovered or focused, it says where it stands there. */
export function SourceFigure({ source, className, children }: SourceFigureProps) {
  return (
    <Tooltip label={podEconomicsSourceLabel(source)} tapToOpen>
      {/* biome-ignore lint/a11y/noNoninteractiveTabindex: the keyboard reaches the source from here. */}
      <span tabIndex={0} data-source={source} className={cx('rounded-tick', className)}>
        {children}
      </span>
    </Tooltip>
  )
}

interface SourceAmountProps extends Omit<SourceFigureProps, 'children'> {
  /** In dollars. */
  readonly amount: number | null
}

export function SourceAmount({ amount, ...figure }: SourceAmountProps) {
  return amount === null ? <BlankCell /> : <SourceFigure {...figure}>{formatUsd(amount)}</SourceFigure>
}

type Tag = 'red' | 'amber' | 'gray' | 'green'

export function ToneTag({ tone, children }: { readonly tone: Tag; readonly children: ReactNode }) {
  return (
    <span className={cx('inline-block whitespace-nowrap rounded-tick px-1.5 type-caption', TONE_CLASS[tone])}>
      {children}
    </span>
  )
}

/** What the linked sheet doesn't supply. */
export function NotFromSheetNote({ children }: { readonly children: string }) {
  return <p className="text-muted type-caption">{children}</p>
}
