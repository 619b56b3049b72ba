/*
 * Draws the choice between cards and table as a two-option radio; the chosen layout stays with the
 * caller, which passes it in and hears of each change.
 */
import { SegmentedRadio } from '../../shared/controls/segmented-radio'
import { CallIcon } from '../../shared/icons/call-icon'
import { CALLS_FILTER_COPY } from './filters/filter-groups'

export type CallsLayout = 'grid' | 'list'

const VIEW_LABELS: Readonly<Record<CallsLayout, string>> = { grid: 'Cards', list: 'Table' }
const VIEW_ICONS = { grid: 'layoutGrid', list: 'layoutRows' } as const
/**
 * The options appear in this order.
 */
const LAYOUTS = ['grid', 'list'] as const

/**
 * Comparing with 'list' narrows `next` to a layout: whatever isn't 'list' is reported as 'grid'.
 */
export function ViewToggle({ value, onChange }: { value: CallsLayout; onChange: (layout: CallsLayout) => void }) {
  return (
    <SegmentedRadio
      label={CALLS_FILTER_COPY.layoutLabel}
      value={value}
      onChange={(next) => onChange(next === 'list' ? 'list' : 'grid')}
      options={LAYOUTS.map((layout) => ({
        value: layout,
        name: VIEW_LABELS[layout],
        label: <CallIcon name={VIEW_ICONS[layout]} className="size-4" />,
      }))}
    />
  )
}
