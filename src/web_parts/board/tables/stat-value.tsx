import type { ReactNode } from 'react'
import { AnimatedFigure } from '../charts/animated-figure'
import { KpiFigure } from '../charts/kpi-figure'
import { type Figure, type FigureFormat, formatFigure, isFigureQuantity } from '../contract/figure-format'

type StatValueProps = {
  readonly figure?: Figure
  readonly value?: number
  readonly format?: FigureFormat
  readonly currency?: string
  readonly children?: ReactNode
}

/** The headline figure of a card. */
export function StatValue({ figure: given, value, format, currency, children }: StatValueProps) {
  const figure = given ?? (value === undefined ? null : { value, format, currency })
  const text = figure ? formatFigure(figure) : typeof children === 'string' ? children : null
  return (
    <div data-testid="genui-stat-value">
      <KpiFigure text={text}>
        {figure ? isFigureQuantity(figure) ? <AnimatedFigure {...figure} /> : figure.text : children}
      </KpiFigure>
    </div>
  )
}

const DAY = /(\d{4}-\d\d-\d\d)/

/** The line under a figure. A day in it isn't torn apart at its hyphens. */
export function StatSubLabel({ children }: { readonly children: string }) {
  const parts = children.split(DAY).map((text, place) =>
    place % 2 === 0 ? (
      text
    ) : (
      // biome-ignore lint/suspicious/noArrayIndexKey: the parts never move.
      <span key={place} className="whitespace-nowrap">
        {text}
      </span>
    ),
  )
  return <p className="mt-1 text-secondary type-caption">{parts}</p>
}
