/*
 * Checks two answers about the same window: the note under a card and the reason for refusing a
 * comparison. Each case lays its part over an applied window of March 2026 and gives both expected
 * texts, with null where there is nothing to say.
 */
import { expect, test } from 'vitest'
import { datasetDateWindowNote, datasetWindowCoverageRefusal } from './dataset-window'
import type { AppliedDatasetWindow, PreviousDatasetWindow } from './tabular-dataset'

const MARCH: AppliedDatasetWindow = { kind: 'applied', start: '2026-03-01', end: '2026-03-31' }
/**
 * It has a row, so the refusals below come from the covered dates or the cut months and not from
 * an empty earlier period.
 */
const FEBRUARY: PreviousDatasetWindow = {
  start: '2026-02-01',
  end: '2026-02-28',
  benchmark: 'previous_period',
  rows: [{ team: 'Sound', level: null }],
}

test.each<[Partial<AppliedDatasetWindow>, string | null, string | null]>([
  [{ covers: { start: '2026-01-01', end: '2026-04-30' } }, null, null],
  [
    { covers: { start: '2026-03-03', end: '2026-03-20' } },
    'Showing Mar 3–20, 2026; the file has no rows outside those dates.',
    'No comparison — the file has no rows for the previous period, Feb 1–28, 2026.',
  ],
  [
    { covers: { start: '2026-02-14', end: '2026-05-01' } },
    null,
    'No comparison — the file only covers Feb 14–28, 2026 of the previous period, Feb 1–28, 2026.',
  ],
  [
    { covers: { start: '2026-01-01', end: '2026-03-14' } },
    'Showing Mar 1–14, 2026; the file has no rows after that.',
    'No comparison — the file only covers Mar 1–14, 2026 of this period, Mar 1–31, 2026.',
  ],
  [
    { covers: { start: '2026-01-01', end: '2026-05-01' }, partialMonths: ['2026-02', '2026-03'] },
    'This file has monthly rows; February 2026 and March 2026 are only partly inside the dates you picked, so they are left out.',
    'No comparison — this file has monthly rows, and the dates picked cut a month in two.',
  ],
])('says what a window leaves out: %j', (part, note, refusal) => {
  const window = { ...MARCH, ...part }
  // One row, even without cells, keeps the note from becoming the one for a window with no rows.
  expect(datasetDateWindowNote({ dataset: { columns: [], rows: [{}] }, window })).toBe(note)
  expect(datasetWindowCoverageRefusal(window, FEBRUARY)).toBe(refusal)
})
