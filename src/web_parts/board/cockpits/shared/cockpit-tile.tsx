/*
 * Draws one labelled figure as a card with a fixed chip below it; the figure comes as finished
 * text, so the caller rounds it and chooses what stands for a missing value.
 */
import { CAPACITY_COCKPIT_ACTUAL, CAPACITY_COCKPIT_ACTUAL_WHY } from '../capacity/capacity-cockpit-copy'
import { CapacityCockpitChip } from './capacity-cockpit-chip'

interface CockpitTileProps {
  readonly id: string
  readonly label: string
  readonly figure: string
}

export function CockpitTile({ id, label, figure }: CockpitTileProps) {
  return (
    <div data-tile={id} className="rounded-card border border-border bg-surface p-4">
      <div className="text-muted type-caption">{label}</div>
      <div className="mt-1 mb-2 tabular-nums type-page">{figure}</div>
      <CapacityCockpitChip label={CAPACITY_COCKPIT_ACTUAL} why={CAPACITY_COCKPIT_ACTUAL_WHY} />
    </div>
  )
}
