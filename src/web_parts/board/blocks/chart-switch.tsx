/*
 * Draws a chart through the caller's `draw` and adds tabs that choose its measure. The tabs are
 * built from the node's own data and the optional extra entry, so a pick can change the source as
 * well as the measure. The picked measure, a title and the entry to read go to `draw`. The row of
 * tabs goes through a portal into the section's heading when that heading belongs to this node,
 * and otherwise stands above the chart.
 */
import { type ReactNode, useId, useLayoutEffect, useState } from 'react'
import { createPortal } from 'react-dom'
import { SegmentedTabs } from '../../../renderer/shared/controls/segmented-tabs'
import { sourceConnectorType } from '../data/registry/source-registry'
import { useA2uiSectionHeaderSlot } from '../surface/layout/a2ui-section'
import {
  A2UI_CHART_SWITCH_COPY,
  a2uiChartSwitchIsIdle,
  a2uiChartSwitchPickedTabs,
  a2uiChartSwitchTitle,
  type ChartSwitchEntry,
} from './chart-switch-tabs'

/** What is picked on a switch: a measure, its name, and the data that has it. */
export type ChartPick = {
  readonly measures: readonly string[]
  /** Empty for the chart's own title. */
  readonly title?: string
  readonly entry?: ChartSwitchEntry
}

type A2uiChartSwitchProps = {
  readonly nodeId: string
  readonly source: string
  readonly data: unknown
  /** Klaviyo's revenue, as more tabs. */
  readonly extra: ChartSwitchEntry | null
  readonly focusedStore: string | null
  /** Drawn where there is nothing to switch. */
  readonly measures: readonly string[]
  readonly draw: (pick: ChartPick) => ReactNode
}

/** Tabs that switch a chart between measures. They stand in the heading of a section that has none of its own. */
export function A2uiChartSwitch(props: A2uiChartSwitchProps) {
  const { nodeId, source, data, extra, focusedStore, measures, draw } = props
  const id = useId()
  const own = { source, data }
  const tabs = a2uiChartSwitchPickedTabs(own, extra)
  const [picked, setPicked] = useState(() => tabs[0]?.measure ?? '')
  // A pick that is no longer among the tabs falls back to the first one but stays in state. With
  // 'b' picked and only 'a' and 'c' left, 'a' is shown; when 'b' comes back, it is chosen again.
  const tab = tabs.find(({ measure }) => measure === picked) ?? tabs[0]
  const entry = tab?.pick ?? own
  const connector = sourceConnectorType(entry.source)
  const isIdle = a2uiChartSwitchIsIdle(source, data)
  const title = !tab || isIdle ? '' : tab.title || a2uiChartSwitchTitle(tab.measure, focusedStore)

  const slot = useA2uiSectionHeaderSlot()
  const isInHeader = slot.chartId === nodeId && !isIdle
  // Taken out of the slot so that the effect depends on this function, and a new slot object alone
  // doesn't run it again.
  const { setTitle } = slot
  useLayoutEffect(() => {
    if (!isInHeader) return
    setTitle(title ? { text: title, connector } : null)
    // Runs before the next title is set and on unmount, so the heading doesn't keep the title of a
    // chart that has gone.
    return () => setTitle(null)
  }, [isInHeader, title, connector, setTitle])

  const chart = draw({ measures: tab ? [tab.measure] : measures, title, entry })
  // Without tabs the chart stands alone, with no panel role that would point to a missing tab.
  if (isIdle || !tab) return chart
  const tabDomId = (measure: string) => `${id}-switch-tab-${measure}`
  const panelId = `${id}-switch-panel`
  const row = (
    <SegmentedTabs
      appearance="choice"
      ariaLabel={A2UI_CHART_SWITCH_COPY.label}
      tabs={tabs.map(({ measure, label }) => ({ id: measure, label }))}
      activeId={tab.measure}
      onChange={setPicked}
      tabDomId={tabDomId}
      panelDomId={() => panelId}
      className="justify-end print:hidden"
    />
  )
  return (
    <div className="flex h-full min-w-0 flex-col">
      {isInHeader ? slot.element && createPortal(row, slot.element) : <div className="mb-2 flex">{row}</div>}
      <div id={panelId} role="tabpanel" aria-labelledby={tabDomId(tab.measure)} className="grid min-w-0 grow">
        {chart}
      </div>
    </div>
  )
}
