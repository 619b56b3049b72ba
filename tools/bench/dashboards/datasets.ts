/*
 * Measures, without a browser, how long it takes to read figures from a dataset with the largest
 * permitted number of rows. One run reads 20 cards from a single payload, and the baseline reads
 * one card. If the check of the file is shared between cards, the two stay close together.
 */
import { boundTabularDataset } from '../../../src/web_parts/board/data/datasets/bound-tabular-dataset'
import { MAX_DATASET_ROWS } from '../../../src/web_parts/board/data/datasets/dataset-limits'
import { datasetTile } from '../../../src/web_parts/board/data/datasets/dataset-tile'
import type { DatasetColumn } from '../../../src/web_parts/board/data/datasets/tabular-dataset'
import { type Figure, median } from '../figure'

const CARDS = 20
const RUNS = 15

/** A board with one card over a large file, and one with many: the file is checked once. */
export async function measure(): Promise<Figure[]> {
  const columns: DatasetColumn[] = Array.from({ length: 10 }, (_, index) => ({
    ...{ key: `c${index}`, label: `Column ${index}`, type: index < 5 ? 'number' : 'string' },
  }))
  // Columns c0 to c4 hold numbers and the rest text. Row 8 has 8.75 in c3.
  const rows = Array.from({ length: MAX_DATASET_ROWS }, (_, row) =>
    Object.fromEntries(
      columns.map(({ key, type }, index) => [key, type === 'number' ? row + index / 4 : `Row ${row}`]),
    ),
  )
  const timeOf = (cards: number) => {
    const times = Array.from({ length: RUNS }, () => {
      // Each read of a page is a new payload.
      const data = { dataset: { columns, rows: [...rows] } }
      // The copying of the rows is over before the clock starts.
      const startedAt = performance.now()
      for (let card = 0; card < cards; card += 1) readCard(data, card)
      return performance.now() - startedAt
    })
    return median(times)
  }
  // A first series whose result is dropped, so that the baseline does not bear the cost of cold
  // code.
  timeOf(1)
  const one = timeOf(1)
  return [
    {
      name: `${CARDS} figures from a dataset of ${MAX_DATASET_ROWS} rows`,
      unit: 'ms',
      value: timeOf(CARDS),
      baseline: { name: 'one figure', value: one },
    },
  ]
}

function readCard(data: unknown, card: number): void {
  const bound = boundTabularDataset(data)
  if (!bound) throw new Error('The dataset is not read')
  // Only the five number columns are asked for: card 7 takes the average of c2.
  const request = { source: 'dataset.user', data, dataset: bound.dataset, column: `c${card % 5}` }
  const tile = datasetTile({ request: { ...request, aggregation: card % 2 === 0 ? 'total' : 'average' } })
  if (!tile.outcome.ok) throw new Error(tile.outcome.reason)
}
