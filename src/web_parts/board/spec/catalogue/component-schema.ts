/*
 * Joins the node schemas into one union and derives the component types from it. Parsing reads
 * "component" first and then applies the one schema with that literal, so errors concern the kind
 * the author named, and each kind may appear in the list only once. A parse sees a single node:
 * ids of children or cited cards are checked for their form, not looked up on the board.
 */
import { z } from 'zod'
import type { A2uiSurfaceSpec } from '../../contract/surface-spec'
import {
  actionCardNode,
  buttonNode,
  callBoardNode,
  choicePickerNode,
  insightsNode,
  notesPanelNode,
  textFieldNode,
} from './card-nodes'
import {
  barChartNode,
  donutChartNode,
  groupedBarChartNode,
  pieChartNode,
  scatterChartNode,
  stackedBarChartNode,
} from './category-chart-nodes'
import { deltaBadgeNode, metricCardNode } from './figure-nodes'
import { columnNode, rowNode, sectionNode, textNode } from './layout-nodes'
import { lineChartNode } from './line-chart-node'
import { funnelChartNode, geoMapNode, heatmapNode, timelineNode } from './other-chart-nodes'
import {
  dailyRevenueBoardNode,
  dataTableNode,
  findingsListNode,
  klaviyoClientCardsNode,
  leadershipBoardNode,
  podEconomicsCockpitNode,
  progressBarNode,
  storeCardsNode,
  talvrennCreativeBoardNode,
} from './table-nodes'
import { areaChartNode, sparklineNode, trendChartNode } from './time-chart-nodes'
import { weeklyGridNode, weeklyGridRowNode } from './weekly-grid-nodes'

/** Every component that a board can hold. */
export const a2uiComponentSchema = z.discriminatedUnion('component', [
  columnNode,
  rowNode,
  sectionNode,
  textNode,
  metricCardNode,
  deltaBadgeNode,
  trendChartNode,
  sparklineNode,
  areaChartNode,
  barChartNode,
  groupedBarChartNode,
  lineChartNode,
  stackedBarChartNode,
  scatterChartNode,
  funnelChartNode,
  geoMapNode,
  heatmapNode,
  timelineNode,
  pieChartNode,
  donutChartNode,
  dataTableNode,
  findingsListNode,
  storeCardsNode,
  klaviyoClientCardsNode,
  leadershipBoardNode,
  talvrennCreativeBoardNode,
  podEconomicsCockpitNode,
  dailyRevenueBoardNode,
  progressBarNode,
  notesPanelNode,
  callBoardNode,
  insightsNode,
  actionCardNode,
  buttonNode,
  textFieldNode,
  choicePickerNode,
  weeklyGridNode,
  weeklyGridRowNode,
])

/**
 * The types follow the schemas, so a property changed in a node schema changes here without a
 * second declaration.
 */
export type A2uiComponent = z.infer<typeof a2uiComponentSchema>
/**
 * The catalogue's record is keyed by this union of names. A node added to the list above therefore
 * also needs a catalogue entry, or the record no longer type-checks.
 */
export type A2uiComponentName = A2uiComponent['component']
/** The node of one kind, as `A2uiComponentOf<'MetricCard'>`. */
export type A2uiComponentOf<Kind extends A2uiComponentName> = Extract<A2uiComponent, { component: Kind }>

/** A specification whose components have their exact types. */
export type A2uiSurface = A2uiSurfaceSpec<A2uiComponent>
