/*
 * Checks how table rows become timeline bars, and how long labels are shortened. `read` builds a
 * small dataset around the rows, so a test states only tasks, days and teams. Fixed cases cover
 * the rows that are left out and their captions, and generated plans cover the packing into
 * sub-rows.
 */
import { expect, test } from 'vitest'
import { FIRST_SEED } from '../../../../../tests/first-seed'
import { addDays } from '../../../../renderer/shared/dates/day-text'
import { shortenText } from './shorten-text'
import { normalizeTimelineSeries, TIMELINE_MAX_BARS, TIMELINE_MAX_LANES } from './timeline-series'

type Row = readonly [task: string | null, start: string | null, end: string | null, team?: string]

function read(rows: readonly Row[], lane?: string) {
  const columns = [
    { key: 'task', label: 'Task', type: 'string' },
    { key: 'start', label: 'Starts', type: 'date' },
    { key: 'end', label: 'Ends', type: 'date' },
    { key: 'team', label: 'Team', type: 'string' },
  ]
  const cells = rows.map(([task, start, end, team = 'A']) => ({ task, start, end, team }))
  // "starts" is a label in another case and "end" is a key, so columns are found either way.
  return normalizeTimelineSeries(
    { dataset: { columns, rows: cells } },
    { label: 'Task', start: 'starts', end: 'end', lane },
  )
}

test('rows without usable days are counted, not guessed', () => {
  const rows: Row[] = [
    [null, '2026-03-01', '2026-03-01'],
    ['Survey', null, '2026-03-04'],
    ['Report', '2026-03-04', '2026-03-03'],
  ]
  // 2026-03-01 is day 20,513. The domain ends one day later because its end is exclusive.
  expect(read(rows)).toMatchObject({
    bars: [{ label: 'Untitled', lane: null, laneIndex: 0, subRow: 0 }],
    domain: { startDay: 20_513, endDayExclusive: 20_514 },
    captions: ['1 row left out — no day in "Starts" or "Ends".', '1 row left out — "Ends" is before "Starts".'],
  })
  expect(read(rows.slice(2))).toEqual({ kind: 'empty', note: '1 row left out — "Ends" is before "Starts".' })
  expect(read(rows.slice(1, 2))).toMatchObject({ note: 'No row has a day in both "Starts" and "Ends" yet.' })
  expect(read(rows, 'Owner')).toMatchObject({
    code: 'unknown-column',
    reason: expect.stringContaining('"Task", "Starts"'),
  })
  // A lane name of spaces counts as none, not as an unknown column.
  expect(read(rows, '  ')).toMatchObject({ kind: 'bars' })
})

test('lanes and bars beyond the room are counted', () => {
  const day = (index: number) => addDays('2026-01-01', index)
  const lanes = Array.from({ length: TIMELINE_MAX_LANES + 1 }, (_, index): Row => ['', day(0), day(1), `Team ${index}`])
  expect(read(lanes, 'team')).toMatchObject({
    captions: ['1 row left out — more than 12 lanes, so only the first 12 are shown.'],
  })
  // Of 62 bars, each a day later than the one before, the first two go. Row 0 was the only one of
  // lane A, so just B is listed.
  const many = Array.from(
    { length: TIMELINE_MAX_BARS + 2 },
    (_, index): Row => [`${index}`, day(index), day(index), index ? 'B' : 'A'],
  )
  expect(read(many, 'team')).toMatchObject({ bars: { 0: { label: '2', laneIndex: 1 } }, lanes: [{ name: 'B' }] })
})

test('no two bars of a sub-row overlap', () => {
  let state = FIRST_SEED
  const next = (below: number) => {
    // The same seed gives the same plans, hence the seed in the messages. The shift below drops
    // the lowest bits, which repeat too soon in such a generator.
    state = (Math.imul(state, 1_103_515_245) + 12_345) & 0x7fffffff
    return (state >> 8) % below
  }
  for (let plan = 0; plan < 200; plan += 1) {
    const rows = Array.from({ length: 1 + next(80) }, (_, index): Row => {
      const start = addDays('2026-01-01', next(60))
      return [`${index}`, start, addDays(start, next(20)), `Team ${next(4)}`]
    })
    const result = read(rows, 'Team')
    if (result?.kind !== 'bars') throw new Error(`No bars, seed ${FIRST_SEED}, plan ${plan}`)
    // Writes one text for each day a bar covers. Two bars that overlap in a sub-row would give the
    // same text twice, and the set would be smaller.
    const places = result.bars.flatMap(({ laneIndex, subRow, startDay, endDay }) =>
      Array.from({ length: endDay - startDay + 1 }, (_, day) => `${laneIndex} ${subRow} ${startDay + day}`),
    )
    expect(new Set(places).size, `seed ${FIRST_SEED}, plan ${plan}`).toBe(places.length)
  }
})

test('a shortened text ends on a whole word, and splits no character', () => {
  expect(shortenText('Quiet classrooms', 16)).toBe('Quiet classrooms')
  expect(shortenText('Quiet classrooms for all', 19)).toBe('Quiet classrooms…')
  expect(shortenText('Reverberation', 8)).toBe('Reverbe…')
  // The emoji takes two UTF-16 units, and the room beside the ellipsis ends between them.
  expect(shortenText('Loud 🔊 rooms', 7)).toBe('Loud…')
})
