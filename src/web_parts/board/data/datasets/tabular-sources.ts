/** The sources whose payload is a table: a `TabularDataset`. */

export const USER_DATASET_SOURCE_ID = 'dataset.user'
export const SAMPLE_DATASET_SOURCE_ID = 'dataset.sample'
export const AGENT_DATASET_TABLE_SOURCE_ID = 'dataset.table'
export const AGENT_DATASET_METRIC_SOURCE_ID = 'dataset.metric'
export const AGENT_DATASET_TREND_SOURCE_ID = 'dataset.trend'
export const LIST_TASKS_SOURCE_ID = 'list.tasks'

export const TABULAR_SOURCE_IDS = [
  USER_DATASET_SOURCE_ID,
  SAMPLE_DATASET_SOURCE_ID,
  AGENT_DATASET_TABLE_SOURCE_ID,
  AGENT_DATASET_METRIC_SOURCE_ID,
  AGENT_DATASET_TREND_SOURCE_ID,
  LIST_TASKS_SOURCE_ID,
] as const

export type TabularSourceId = (typeof TABULAR_SOURCE_IDS)[number]

const IDS: ReadonlySet<string> = new Set(TABULAR_SOURCE_IDS)

export function isTabularSourceId(source: string): source is TabularSourceId {
  return IDS.has(source)
}

/** Every tabular source but the task List. */
export function isDatasetSourceId(source: string): source is Exclude<TabularSourceId, typeof LIST_TASKS_SOURCE_ID> {
  return source !== LIST_TASKS_SOURCE_ID && IDS.has(source)
}
