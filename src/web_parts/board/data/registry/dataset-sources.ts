/*
 * Collects the sources whose payload is a table: the board's attached file, the sample, the
 * datasets that agents publish, and the task list. All are workspace sources, so none needs a
 * connector, and each lets one read serve every card over the same params. The published datasets
 * come in three forms, rows, one figure and a trend, which share a builder and take their schemas
 * and limits from the params module.
 */
import { describeDatasetChartingForLlm, describeDatasetFigureForLlm } from '../datasets/describe-dataset'
import {
  AGENT_DATASET_METRIC_SOURCE_ID,
  AGENT_DATASET_TABLE_SOURCE_ID,
  AGENT_DATASET_TREND_SOURCE_ID,
  LIST_TASKS_SOURCE_ID,
  SAMPLE_DATASET_SOURCE_ID,
  USER_DATASET_SOURCE_ID,
} from '../datasets/tabular-sources'
import {
  AGENT_DATASET_PUBLISHED_COLUMN_LABEL,
  AGENT_DATASET_TABLE_MAX_ROWS,
  AGENT_DATASET_TREND_MAX_RUNS,
  AGENT_DATASET_TREND_MIN_RUNS,
  AGENT_DATASET_VALUE_COLUMN_KEY,
  AGENT_DATASET_VERSIONS_KEPT,
  agentDatasetMetricParamsSchema,
  agentDatasetTableParamsSchema,
  agentDatasetTrendParamsSchema,
  FILTER_SENTENCE,
} from './agent-dataset-params'
import { type SourceEntries, type SourceEntry, workspaceSource } from './source-entry'

/**
 * Callers give only a description and a schema; the rest is the same for each published dataset.
 * "client_id" is bound as a client, so a folder named in the params has to belong to the
 * workspace.
 */
function agentDataset(entry: Pick<SourceEntry, 'description' | 'paramsSchema'>): SourceEntry {
  return workspaceSource('rows', {
    ...entry,
    workspaceBoundParams: [{ param: 'client_id', kind: 'client' }],
    payloadIgnoresBlockShape: true,
  })
}

/**
 * The metric answers a single row, so a card's aggregate "total" over it gives the number back
 * unchanged: an average of 12.5 stays 12.5. Empty cells are left out, so 10, empty and 20 average
 * 15, not 10. The trend has one point per day though each publish counts towards those kept: five
 * publishes in one day use up five places and draw one point.
 */
const AGENT_DATASET_SOURCES: SourceEntries = {
  [AGENT_DATASET_TABLE_SOURCE_ID]: agentDataset({
    description: [
      'The latest rows of a dataset that an agent published with its tool "publish_dataset" ("list_datasets" names them), live and without a connector.',
      `"name" is the dataset's name. "client_id" is the folder it was published into; without it the workspace-wide dataset of that name is read. "limit" is 1 to ${AGENT_DATASET_TABLE_MAX_ROWS}.`,
      FILTER_SENTENCE,
      "People see the rows only where they can see the agent's workspace or folder.",
      describeDatasetFigureForLlm('the dataset'),
    ].join(' '),
    paramsSchema: agentDatasetTableParamsSchema,
  }),
  [AGENT_DATASET_METRIC_SOURCE_ID]: agentDataset({
    description: [
      'One figure of a published dataset, worked out on the server.',
      `"name" is the dataset's name. "aggregate" is "count", "sum" or "avg". "column" names the column by its header or its key, and is needed for "sum" and "avg". "client_id" is the folder it was published into.`,
      FILTER_SENTENCE,
      `It answers one row with the column "${AGENT_DATASET_VALUE_COLUMN_KEY}": a figure card names that column and the aggregate "total". An empty cell is left out of the figure, never counted as zero.`,
    ].join(' '),
    paramsSchema: agentDatasetMetricParamsSchema,
  }),
  [AGENT_DATASET_TREND_SOURCE_ID]: agentDataset({
    description: [
      `The figure of "${AGENT_DATASET_METRIC_SOURCE_ID}" across the dataset's past publishes: one point per day, the last publish of each day. The last ${AGENT_DATASET_VERSIONS_KEPT} publishes are kept.`,
      `It takes the same params, and "runs" from ${AGENT_DATASET_TREND_MIN_RUNS} to ${AGENT_DATASET_TREND_MAX_RUNS}.`,
      `It answers the date column "${AGENT_DATASET_PUBLISHED_COLUMN_LABEL}" and the column "${AGENT_DATASET_VALUE_COLUMN_KEY}": a trend chart draws the line, and a figure card names the value column.`,
    ].join(' '),
    paramsSchema: agentDatasetTrendParamsSchema,
  }),
}

/** The sources whose payload is a table. */
export const DATASET_SOURCES: SourceEntries = {
  [USER_DATASET_SOURCE_ID]: workspaceSource('rows', {
    description: [
      'The spreadsheet file attached to the board. "exported_from" names the connector that it was exported from.',
      describeDatasetChartingForLlm('the file'),
      describeDatasetFigureForLlm('the file'),
    ].join(' '),
    origin: 'file',
    payloadIgnoresBlockShape: true,
  }),
  [SAMPLE_DATASET_SOURCE_ID]: workspaceSource('rows', { origin: 'sample', payloadIgnoresBlockShape: true }),
  ...AGENT_DATASET_SOURCES,
  [LIST_TASKS_SOURCE_ID]: workspaceSource('rows', { payloadIgnoresBlockShape: true }),
}
