import { isRecord } from '../../contract/bound-answer'
import { datasetIssues } from './dataset-issues'
import { type TabularDataset, tabularDataset } from './tabular-dataset'

/** Every reader of a card asks, and the check walks all cells. */
const checked = new WeakMap<object, boolean>()

/** The payload itself, not a copy: a List's tasks are found by their row objects. */
export function boundTabularDataset(payload: unknown): TabularDataset | null {
  return isBoundTabularDataset(payload) ? payload : null
}

export function isBoundTabularDataset(payload: unknown): payload is TabularDataset {
  if (!isRecord(payload)) return false
  const known = checked.get(payload)
  if (known !== undefined) return known
  const parsed = tabularDataset.safeParse(payload)
  const isDataset = parsed.success && isSound(parsed.data)
  checked.set(payload, isDataset)
  return isDataset
}

function isSound({ dataset, window }: TabularDataset): boolean {
  const previous = window?.kind === 'applied' ? window.previous : undefined
  const datasets = previous ? [dataset, { ...dataset, rows: previous.rows }] : [dataset]
  return datasets.every((each) => datasetIssues(each).length === 0)
}

/** Marks a payload that was made from a checked one by leaving rows out. */
export function keepAsChecked(narrowed: TabularDataset): TabularDataset {
  checked.set(narrowed, true)
  return narrowed
}
