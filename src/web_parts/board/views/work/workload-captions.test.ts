/*
 * Checks the workload captions through the real extraction, so that each case starts from a raw
 * payload, and checks that a broken required field yields no reading.
 */
import { expect, test } from 'vitest'
import { extractWorkloadDistribution, workloadCaptions } from './read-workload'

/**
 * The smallest payload that is accepted; each case overrides or adds fields on top of it.
 */
const SOUND = { groupBy: 'team', rows: [], totals: {}, basis: ['harvest'], confidence: 'full' }
/**
 * Has people but no hours or tasks, so it gives no caption until a case adds hoursLogged.
 */
const UNMATCHED = { harvestPeople: 2, asanaPeople: 1, asanaUnknownAssignees: 1 }

test.each([
  [{ multiDivisionPeople: 1 }, ['1 person is in more than one division and is counted in each']],
  [{ multiDivisionPeople: 3 }, ['3 people are in more than one division and are counted in each']],
  [{ unmatched: UNMATCHED }, []],
  [
    { unmatched: { ...UNMATCHED, hoursLogged: 5 } },
    ['Work by 2 Harvest people and 2 Asana people could not be matched to a teammate'],
  ],
  [{ unassignedOpenTasks: 1200 }, ['1,200 open Asana tasks have no assignee']],
  [{ window: { days: 1 } }, ['Over 1 day, pro-rated to a week']],
  [{ window: { days: 7 }, unassignedOpenTasks: 0 }, []],
])('a workload with %j says so', (more, captions) => {
  const reading = extractWorkloadDistribution({ ...SOUND, ...more })
  // A rejected payload would make this null, which fails against each expected array, even the
  // empty one.
  expect(reading && workloadCaptions(reading)).toEqual(captions)
})

test.each(['groupBy', 'totals', 'basis', 'confidence'])('a workload without its %s is none', (field) => {
  // The text 'low' is wrong for all four fields: it is no grouping, record, array or known
  // confidence.
  expect(extractWorkloadDistribution({ ...SOUND, [field]: 'low' })).toBeNull()
})
