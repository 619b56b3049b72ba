import { type ReactNode, useMemo, useState } from 'react'
import { ga4ReportOf } from '../data/ga4/ga4-report'
import { GA4_TREND_SWITCH } from '../series/trends/ga4-trend-switch'
import type { A2uiComponentOf } from '../spec/catalogue/component-schema'
import { SegmentedChoice, type SegmentedOption } from './segmented-choice'
import { TrendCardControlsContext } from './trend-card-controls'

const A2UI_TREND_SWITCH_COPY = { label: 'Figure' } as const

type TrendNode = A2uiComponentOf<'TrendChart'>

type A2uiTrendSwitchProps = {
  readonly node: TrendNode
  readonly data: unknown
  /** Draws the trend of a node, whose measure is the picked one. */
  readonly children: (node: TrendNode) => ReactNode
}

/** Lets the reader flip a trend between the figures of its report. Nothing is kept of it. */
export function A2uiTrendSwitch({ node, data, children }: A2uiTrendSwitchProps) {
  const tabs = useMemo(() => tabsIn(data), [data])
  const [picked, setPicked] = useState<string>(node.metric)
  const measure = tabs.some(({ value }) => value === picked) ? picked : node.metric
  const isOffered = tabs.length > 1 && tabs.some(({ value }) => value === node.metric)
  const controls = isOffered && (
    <SegmentedChoice
      look="joined"
      label={A2UI_TREND_SWITCH_COPY.label}
      options={tabs}
      value={measure}
      onChange={setPicked}
    />
  )
  return (
    <TrendCardControlsContext value={controls || null}>
      {children(measure === node.metric ? node : { ...node, metric: measure })}
    </TrendCardControlsContext>
  )
}

/** The figures that the report holds. */
function tabsIn(data: unknown): readonly SegmentedOption[] {
  const names = ga4ReportOf(data)?.metricHeaders ?? []
  return GA4_TREND_SWITCH.filter(({ measure }) => names.includes(measure)).map(({ measure, label }) => ({
    value: measure,
    label,
  }))
}
