/*
 * Computes the metrics of each web shop report when the module loads, and merges in those of its
 * earlier months, keyed by how many months they lie back.
 */
import { computeBaseMetrics, type MetricResults, mergePriorPeriodSiblings } from '../registry/compute-metrics'
import { oracleInputsOf } from '../registry/reporting-inputs'
import { SHOP_REPORTS, type ShopReport } from './web-shop-months'

export const SHOP_RESULTS = SHOP_REPORTS.map((report) => ({ name: report.name, results: resultsOf(report) }))

function resultsOf({ month, earlier }: ShopReport): MetricResults {
  const back = [...earlier].map(([months, inputs]) => [months, computeBaseMetrics(oracleInputsOf(inputs))] as const)
  return mergePriorPeriodSiblings(computeBaseMetrics(oracleInputsOf(month)), new Map(back))
}
