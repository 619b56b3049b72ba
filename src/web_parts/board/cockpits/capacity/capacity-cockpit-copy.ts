/*
 * Holds the words of the capacity cockpit, and the ids of its tabs and groupings beside their
 * labels. The constant lists feed the controls on screen, and the type of a tab is taken from
 * them. The small functions build texts that depend on the margin order, the grouping or the
 * dates.
 */
import { datedSpanLabel } from '../../series/weeks/calendar-days'
import type { CockpitFigure, CockpitGrouping, MarginOrder } from './value-rows'

export const COCKPIT_V6_TABS_LABEL = 'Cockpit sections'
/**
 * The tabs stand in this order. A value added here widens CockpitV6Tab, and the board's record of
 * panels then won't compile until it has a panel for it.
 */
export const COCKPIT_V6_TABS = [
  { value: 'value', label: 'Value' },
  { value: 'rolePerformance', label: 'Role performance' },
  { value: 'salesPlan', label: 'Sales plan' },
] as const
export type CockpitV6Tab = (typeof COCKPIT_V6_TABS)[number]['value']

export const SALES_PLAN_TITLE = 'No sales plan yet'
export const SALES_PLAN_NOTE = 'The sales plan isn’t part of this cockpit yet.'

/** Over the tiles and the columns. */
export const CAPACITY_COCKPIT_COLUMNS: Readonly<Record<CockpitFigure, string>> = {
  revenue: 'Revenue',
  labor: 'Labor cost',
  profit: 'Profit',
  margin: 'Margin',
}
export const CAPACITY_COCKPIT_TOTAL = 'Total'

export const CAPACITY_COCKPIT_ACTUAL = 'Actual'
export const CAPACITY_COCKPIT_ACTUAL_WHY = 'From retainers and tracked hours in this time.'
export const CAPACITY_COCKPIT_DERIVED = 'Worked out'
export const CAPACITY_COCKPIT_DERIVED_WHY = 'Each salary for the days of this time.'
export const CAPACITY_COCKPIT_REVENUE_NOT_ATTRIBUTED = 'Revenue isn’t split by person'

export const VALUE_PANEL = 'Value'
export const CAPACITY_COCKPIT_REVENUE_ONLY_NOTE = 'Salaries aren’t shown to you, so this lists revenue alone.'
export const GROUPING_LABEL = 'Group by'
export const CAPACITY_COCKPIT_GROUPINGS = [
  { value: 'client', label: 'Client' },
  { value: 'role', label: 'Role' },
  { value: 'person', label: 'Person' },
] as const

export const CAPACITY_COCKPIT_MARGIN = 'Margin'
export const CAPACITY_COCKPIT_NO_MARGIN_TIP = 'Only clients have a margin, since revenue isn’t split by person.'
export const ROLE_PERFORMANCE_OPEN_ROW_TIP = 'See role performance'

export const marginButtonText = (order: MarginOrder) => `Margin ${order === 'desc' ? '↓' : '↑'}`
export const marginButtonName = (order: MarginOrder) =>
  `Sorted by margin, ${order === 'desc' ? 'highest' : 'lowest'} first`
/**
 * Tells what a click will do, so it names the opposite of the order in force: under 'desc' the
 * button's name says highest first, and this offers the lowest.
 */
export const marginButtonTip = (order: MarginOrder) =>
  `Show the ${order === 'desc' ? 'lowest' : 'highest'} margin first`
export const marginUnavailableName = (grouping: CockpitGrouping) => `Sort by margin: no ${grouping} has one`

/**
 * The empty string is there for the type of find; each of the three groupings has an entry in the
 * list.
 */
export const headerOf = (grouping: CockpitGrouping) =>
  CAPACITY_COCKPIT_GROUPINGS.find(({ value }) => value === grouping)?.label ?? ''

/**
 * Keeps the first ten characters of each date, so a time after the day, as in
 * 2026-03-01T00:00:00Z, is cut off before the label is made.
 */
export function capacityCockpitSourceLine(startDate: string, endDate: string): string {
  return `${datedSpanLabel(startDate.slice(0, 10), endDate.slice(0, 10))}, from your planning sheet and tracked hours`
}
