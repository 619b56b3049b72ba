/** The sources whose payload is a table: a `TabularDataset`. */

export const USER_DATASET_SOURCE_ID = 'dataset.user'
export const SAMPLE_DATASET_SOURCE_ID = 'dataset.sample'
export const AGENT_DATASET_TABLE_SOURCE_ID = 'dataset.table'
export const AGENT_DATASET_METRIC_SOURCE_ID = 'dataset.metric'
export const AGENT_DATASET_TREND_SOURCE_ID = 'dataset.trend'
export const LIST_TASKS_SOURCE_ID = 'list.tasks'

/** The tables of an agency's leadership sheet and of its budget sheet. */
const AGENCY_TABLE_SOURCE_IDS = [
  'agency.leadership_model',
  'agency.zelnor_budget',
  'agency.zelnor_budget_margin',
  'agency.zelnor_budget_roster',
  'agency.zelnor_budget_line',
] as const

export const TABULAR_SOURCE_IDS = [
  USER_DATASET_SOURCE_ID,
  SAMPLE_DATASET_SOURCE_ID,
  AGENT_DATASET_TABLE_SOURCE_ID,
  AGENT_DATASET_METRIC_SOURCE_ID,
  AGENT_DATASET_TREND_SOURCE_ID,
  LIST_TASKS_SOURCE_ID,
  ...AGENCY_TABLE_SOURCE_IDS,
] as const

export type TabularSourceId = (typeof TABULAR_SOURCE_IDS)[number]

const IDS: ReadonlySet<string> = new Set(TABULAR_SOURCE_IDS)

export function isTabularSourceId(source: string): source is TabularSourceId {
  return IDS.has(source)
}

/** Every tabular source but the task List and the agency's sheets. */
export function isDatasetSourceId(source: string): boolean {
  return source.startsWith('dataset.') && IDS.has(source)
}
