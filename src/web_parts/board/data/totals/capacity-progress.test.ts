/*
 * Runs raw rows through the reader and the text function together, then checks the reasons given
 * when there is nothing to measure.
 */
import { expect, test } from 'vitest'
import { CAPACITY_PROGRESS_COPY, capacityProgressText, readCapacityProgress } from './capacity-progress'

/**
 * 60 logged hours over a capacity of 40 make 1.5, so "of 40" appears just where the utilization is
 * 1.5 too.
 */
const person = (utilization: unknown, weeklyCapacity: unknown = 40, more: object = {}) => {
  return { group: 'Noor', hoursLogged: 60, utilization, weeklyCapacity, ...more }
}

/**
 * Flattens a result to its texts or reasons.
 */
function read(...rows: unknown[]) {
  const capacity = readCapacityProgress({ rows })
  return capacity.ok
    ? capacity.rows.map((row) => ('reason' in row ? row.reason : capacityProgressText(row)))
    : capacity.reason
}

test.each([
  [person(1.5), '60 of 40 hours · 150% — over capacity'],
  [person(1), '60 hours · 100%'],
  [person(1.0000000000000002), '60 hours · 100%'],
  [person(1.005), '60 hours · 100.5% — over capacity'],
  [person(0.25, 40, { hoursLogged: null }), '25%'],
  [person(0.5, 0), CAPACITY_PROGRESS_COPY.noCapacity],
  [person(Number.NaN), CAPACITY_PROGRESS_COPY.noCapacity],
])('%j reads "%s"', (row, text) => {
  // The two extra rows, a group that isn't text and a null, are dropped without spoiling the good
  // one.
  expect(read(row, { group: 7 }, null)).toEqual([text])
})

test('a payload without a target says so', () => {
  expect(read()).toBe(CAPACITY_PROGRESS_COPY.noRows)
  expect(readCapacityProgress([])).toEqual({ ok: false, reason: CAPACITY_PROGRESS_COPY.notCapacity })
  const byClient = readCapacityProgress({ groupBy: 'client', rows: [person(1)] })
  expect(byClient).toEqual({ ok: false, reason: CAPACITY_PROGRESS_COPY.notPerPerson })
})
