/*
 * Reduces the newest version of a published dataset to a single figure, answered as a table of one
 * row and one column.
 */
import { AGENT_DATASET_VALUE_COLUMN_KEY } from '../../../../../src/web_parts/board/data/registry/agent-dataset-params'
import { type BoardSource, bound } from '../../board-source'
import { figureOf, readVersions } from '../../published-datasets'

export const SOURCE: BoardSource = {
  id: 'dataset.metric',
  read(read) {
    const versions = readVersions(read)
    // readVersions returns either an answer, told by its `ok` key, or the list of versions. An
    // answer is passed on as it is.
    if ('ok' in versions) return versions
    const latest = versions.at(-1)
    const value = latest ? figureOf(latest.dataset, read.params) : null
    const columns = [{ key: AGENT_DATASET_VALUE_COLUMN_KEY, label: 'Value', type: 'number' }]
    return bound({ dataset: { columns, rows: [{ [AGENT_DATASET_VALUE_COLUMN_KEY]: value }] } })
  },
}
