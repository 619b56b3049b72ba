import { BarChart } from './bar-chart'
import { GroupedBarChart, UprightGroupedBarChart } from './grouped-bar-chart'
import { DonutChart, PieChart } from './share-charts'

/** The charts over categories, which load together. */
export const CATEGORY_CHARTS = { BarChart, DonutChart, GroupedBarChart, PieChart, UprightGroupedBarChart }
