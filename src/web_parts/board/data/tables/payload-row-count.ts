import { isRecord } from '../../contract/bound-answer'
import { boundTabularDataset } from '../datasets/bound-tabular-dataset'
import { ga4Report, ga4RowCountOf } from '../ga4/ga4-report'
import { findRows } from './generic-rows'

/** How many rows there are, which can be more than the payload holds. Nothing when it has none to count. */
export function payloadRowCount(data: unknown): number | null {
  const dataset = boundTabularDataset(data)
  if (dataset) return dataset.dataset.rows.length
  const report = ga4Report(data)
  const reported = report && ga4RowCountOf(report)
  if (reported) return reported
  const stated = isRecord(data) ? data.row_count : null
  return typeof stated === 'number' && Number.isInteger(stated) ? stated : (findRows(data)?.length ?? null)
}
