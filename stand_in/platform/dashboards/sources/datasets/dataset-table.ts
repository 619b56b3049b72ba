/*
 * Answers with the whole newest version of a published dataset, or passes on the answer that
 * readVersions gave instead.
 */
import { type BoardSource, bound } from '../../board-source'
import { readVersions } from '../../published-datasets'

export const SOURCE: BoardSource = {
  id: 'dataset.table',
  read(read) {
    const versions = readVersions(read)
    return 'ok' in versions ? versions : bound({ dataset: versions.at(-1)?.dataset })
  },
}
