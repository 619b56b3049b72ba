/*
 * Draws one figure from each version of a published dataset and answers with a row per version,
 * dated by its day. The rows keep the order in which readVersions lists them.
 */
import {
  AGENT_DATASET_PUBLISHED_COLUMN_LABEL,
  AGENT_DATASET_VALUE_COLUMN_KEY,
} from '../../../../../src/web_parts/board/data/registry/agent-dataset-params'
import { type BoardSource, bound } from '../../board-source'
import { figureOf, readVersions } from '../../published-datasets'

export const SOURCE: BoardSource = {
  id: 'dataset.trend',
  read(read) {
    const versions = readVersions(read)
    if ('ok' in versions) return versions
    const { runs } = read.params
    const columns = [
      { key: 'published', label: AGENT_DATASET_PUBLISHED_COLUMN_LABEL, type: 'date' },
      { key: AGENT_DATASET_VALUE_COLUMN_KEY, label: 'Value', type: 'number' },
    ]
    // With `runs` at 3, slice(-3) keeps the last three versions. Without a number, or with 0, the
    // slice starts at the front and keeps them all.
    const rows = versions.slice(typeof runs === 'number' ? -runs : 0).map(({ day, dataset }) => ({
      published: day,
      [AGENT_DATASET_VALUE_COLUMN_KEY]: figureOf(dataset, read.params),
    }))
    return bound({ dataset: { columns, rows } })
  },
}
