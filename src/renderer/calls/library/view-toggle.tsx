import { SegmentedRadio } from '../../shared/controls/segmented-radio'
import { CallIcon } from '../../shared/icons/call-icon'

export type CallsLayout = 'grid' | 'list'

const LAYOUT_LABEL = 'Layout'
const VIEW_LABELS: Readonly<Record<CallsLayout, string>> = { grid: 'Cards', list: 'Table' }
const VIEW_ICONS = { grid: 'layoutGrid', list: 'layoutRows' } as const
const LAYOUTS = ['grid', 'list'] as const

export function ViewToggle({ value, onChange }: { value: CallsLayout; onChange: (layout: CallsLayout) => void }) {
  return (
    <SegmentedRadio
      label={LAYOUT_LABEL}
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
