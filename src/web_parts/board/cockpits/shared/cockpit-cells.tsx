import { cx } from '../../../../renderer/shared/cx'
import { formatCompactUsd, formatMargin, marginClass, NO_FIGURE } from './cockpit-figures'

/** A figure whose source isn't connected. It never looks like an empty one. */
export function NotConnectedCell({ why }: { readonly why: string }) {
  return (
    <span data-not-connected data-tip={why} className="text-muted type-caption">
      Not connected<span className="sr-only">. {why}</span>
    </span>
  )
}

export function CockpitMoneyCell({ value }: { readonly value: number | null }) {
  return <span className="tabular-nums">{formatCompactUsd(value)}</span>
}

export function MarginCell({ margin }: { readonly margin: number | null }) {
  return <span className={cx('tabular-nums', marginClass(margin))}>{formatMargin(margin)}</span>
}

/** There is nothing to show, and nothing is missing. */
export function MutedMark({ why }: { readonly why?: string }) {
  return (
    <span data-tip={why} className="text-muted">
      {NO_FIGURE}
      {why && <span className="sr-only">. {why}</span>}
    </span>
  )
}
