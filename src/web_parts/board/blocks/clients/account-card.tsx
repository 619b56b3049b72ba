import type { ReactNode } from 'react'
import { cx } from '../../../../renderer/shared/cx'
import { connectorDisplayName, connectorIconPath } from '../../charts/presentation'
import type { KlaviyoRevenueCell } from '../../data/klaviyo/klaviyo-revenue'

/** What the cards of stores and of clients have in common. */

/** The head, the figures and the rest of all cards in a row stand at the same heights. */
export const ACCOUNT_CARD_CLASS =
  'row-span-3 grid min-w-0 grid-rows-subgrid gap-y-2 rounded-card border border-border bg-surface p-3 text-left shadow-card'

type AccountCardHeadProps = {
  readonly connectors: readonly ('shopify' | 'klaviyo')[]
  readonly name: string
  /** The store's name and address. */
  readonly line: string | null
  readonly trailing?: ReactNode
}

export function AccountCardHead({ connectors, name, line, trailing }: AccountCardHeadProps) {
  return (
    <div className="flex min-w-0 items-start gap-1.5">
      {connectors.map((connector) => (
        <img
          key={connector}
          src={connectorIconPath(connector) ?? undefined}
          alt={connectorDisplayName(connector)}
          className="mt-0.5 size-4 shrink-0"
        />
      ))}
      <div className="min-w-0 grow">
        <p className="truncate type-strong" data-tip-cut>
          {name}
        </p>
        {line && (
          <p className="truncate text-muted type-caption" data-tip-cut>
            {line}
          </p>
        )}
      </div>
      {trailing}
    </div>
  )
}

/** Two columns of figures, whose last lines stand side by side. */
export function AccountCardFigures({ children }: { readonly children: ReactNode }) {
  return <div className="flex min-w-0 items-end justify-between gap-3">{children}</div>
}

type ClientCardFigureProps = {
  readonly cell: KlaviyoRevenueCell
  readonly label: string
  readonly align?: 'start' | 'end'
  /** The figure without cents, large. */
  readonly compactText?: string
  /** Its change, for screen readers. */
  readonly srChange?: string | null
  readonly children?: ReactNode
}

export function ClientCardFigure({
  cell: { text, tooltip },
  label,
  align = 'start',
  compactText,
  srChange,
  children,
}: ClientCardFigureProps) {
  return (
    <div className={cx('min-w-0', align === 'end' && 'text-right')}>
      <p
        data-tip={tooltip ?? undefined}
        className={cx('wrap-anywhere tabular-nums', compactText ? 'text-primary type-page' : 'type-strong')}
      >
        {compactText ?? text ?? '—'}
      </p>
      <p className="text-muted type-caption">{label}</p>
      {srChange && (
        <span className="sr-only">
          {label} change {srChange}
        </span>
      )}
      {children}
    </div>
  )
}
