/*
 * Builds small spreadsheets from the platform's state, each as columns with a matching list of
 * rows. The table holds functions rather than finished data, so a sheet is worked out when its
 * entry is called, with the state it is called with. Days and months count back from `startedAt`
 * and clients come from the company, while the old survey needs neither. Figures are drawn with
 * `chance` from a text that names the row, so changing such a text changes the figure. Keys that
 * start with `#` travel beside the cells of a row and have no column of their own.
 */
import { addDays } from '../../../../src/renderer/shared/dates/day-text'
import { shortenCell } from '../../../../src/web_parts/board/data/datasets/dataset-cells'
import type { Dataset, DatasetRow } from '../../../../src/web_parts/board/data/datasets/tabular-dataset'
import { PEOPLE } from '../../company/people'
import type { PlatformState } from '../../state'
import { chance } from '../chance'
import { clientResults, dailyVisits } from './chart-files'

/** The spreadsheets that are attached to boards, by the name that an entry gives as `file`. */
export const ATTACHED_FILES: Readonly<Record<string, (state: PlatformState) => Dataset>> = {
  'room measurements': roomMeasurements,
  'hall fees': hallFees,
  'old survey': oldSurvey,
  'project hours': projectHours,
  'noise log': noiseLog,
  'site plan': sitePlan,
  'client results': clientResults,
  'daily visits': dailyVisits,
}

/**
 * The middle sentence is repeated nine times so that the remark is longer than a cell keeps. Only
 * a remark that `shortenCell` changes brings its full text along.
 */
const LONG_NOTE = `The balcony returns the sound of the stage after 80 milliseconds, and loudest in the last two rows. ${'We measured with the curtains open and closed, with an empty hall and with forty people. '.repeat(9)}Felt under the seats is the cheapest remedy.`

/** One row for each visit of the last 120 days. */
function roomMeasurements({ company, startedAt }: PlatformState): Dataset {
  // The UTC day, as `toISOString` gives it. All visits are counted back from it.
  const today = new Date(startedAt).toISOString().slice(0, 10)
  const people = [PEOPLE.idris, PEOPLE.aiko, PEOPLE.tomasz]
  // Visits are two days apart, newest first: index 0 is yesterday and index 59 is 119 days ago.
  // Five clients and three people take turns, so the same pair returns after 15 rows. A client
  // that the company lacks becomes null.
  const rows = Array.from({ length: 60 }, (_, index): DatasetRow => {
    // The speech and the fee add a word of their own to this text, so that the three figures of a
    // row are drawn apart.
    const seed = `room ${index}`
    // The four newest visits have no reverberation yet. The cell is null, and a word stands beside
    // it under `#word:reverberation`: "pending" for rows 0 and 2, "unverified" for 1 and 3. Being
    // open also goes before the rule of seven, so row 0 is "Open" and row 7 is the first "In
    // review".
    const isOpen = index < 4
    // Rows 3, 23 and 43 get the long remark. Row 3 is open as well, so one row has both a missing
    // figure and a shortened text.
    const note = index % 20 === 3 ? LONG_NOTE : 'As expected.'
    return {
      '#': `f:${index + 2}`,
      day: addDays(today, -2 * index - 1),
      client: company.clients[index % 5]?.name ?? null,
      by: people[index % people.length]?.name ?? null,
      reverberation: isOpen ? null : Number((0.4 + 1.6 * chance(seed)).toFixed(2)),
      ...(isOpen && { '#word:reverberation': index % 2 === 0 ? 'pending' : 'unverified' }),
      speech: Math.round(55 + 40 * chance(`${seed} speech`)),
      fee: Number((180 + 420 * chance(`${seed} fee`)).toFixed(2)),
      status: isOpen ? 'Open' : index % 7 === 0 ? 'In review' : 'Done',
      note: shortenCell(note),
      ...(shortenCell(note) !== note && { '#full:note': note }),
    }
  })
  return {
    columns: [
      { key: 'day', label: 'Visit', type: 'date' },
      { key: 'client', label: 'Client', type: 'string' },
      { key: 'by', label: 'Measured by', type: 'string' },
      { key: 'reverberation', label: 'Reverberation (s)', type: 'number' },
      { key: 'speech', label: 'Speech clarity', type: 'number', format: 'percent' },
      { key: 'fee', label: 'Fee', type: 'number', format: 'currency', currency: 'EUR' },
      { key: 'status', label: 'Status', type: 'string', choices: ['Open', 'In review', 'Done', 'Cancelled'] },
      { key: 'note', label: 'Remarks', type: 'string' },
    ],
    rows,
    notices: [{ text: 'Long remarks are shortened here. Press one to read it all.', opensLongEntries: true }],
  }
}

/** Monthly rows, over two years. */
function hallFees({ startedAt }: PlatformState): Dataset {
  const year = new Date(startedAt).getUTCFullYear()
  const thisMonth = new Date(startedAt).toISOString().slice(0, 7)
  // Runs from January of last year to December of this year. Index 13 gives a floor of 1 and a
  // remainder of 1, which is February of this year. The padding to two digits matters, because the
  // months are compared as text below: without it, "10" would sort before "9".
  const months = Array.from({ length: 24 }, (_, index) => {
    return `${year - 1 + Math.floor(index / 12)}-${String((index % 12) + 1).padStart(2, '0')}`
  })
  // Months after the current one are dropped, and the current one stays. A start in March leaves
  // 15 rows: twelve of last year and three of this one.
  return {
    columns: [
      { key: 'month', label: 'Month', type: 'date' },
      { key: 'planned', label: 'Planned', type: 'number', format: 'currency', currency: 'EUR' },
      { key: 'billed', label: 'Billed', type: 'number', format: 'currency', currency: 'EUR' },
    ],
    rows: months
      .filter((month) => month <= thisMonth)
      .map((month) => {
        // The plan moves in steps of 500 from 18,000. A chance of 0.5 gives 8 steps, so 22,000.
        const planned = 18_000 + 500 * Math.round(16 * chance(month))
        // Billed is a share of the plan, rounded to cents. With a plan of 22,000 and a chance of
        // 0.5 the share is 0.98, so 21,560.
        return { month, planned, billed: Math.round(planned * (0.86 + 0.24 * chance(`${month} billed`)) * 100) / 100 }
      }),
  }
}

/** Its dates end long before any that a board opens with. */
function oldSurvey(): Dataset {
  // Fourteen days in a row from a fixed first day, so these rows don't move along with `startedAt`
  // as those of the other dated sheets do.
  return {
    columns: [
      { key: 'day', label: 'Asked on', type: 'date' },
      { key: 'answers', label: 'Answers', type: 'number' },
      { key: 'rating', label: 'Rating', type: 'number' },
    ],
    rows: Array.from({ length: 14 }, (_, index) => ({
      day: addDays('2021-05-03', index),
      answers: 4 + Math.round(12 * chance(`answers ${index}`)),
      rating: Number((3 + 2 * chance(`rating ${index}`)).toFixed(1)),
    })),
  }
}

/** Group rows with their details, as a planning sheet has them. It has no dates. */
function projectHours({ company }: PlatformState): Dataset {
  // Each client gives one project row, directly followed by its task rows. The clients at odd
  // places skip the site visit, so the groups have three or two tasks.
  const rows = company.clients.slice(0, 6).flatMap((client, index): DatasetRow[] => {
    const tasks = ['Site visit', 'Model', 'Report'].slice(index % 2)
    const details = tasks.map((task) => {
      const hours = 4 + Math.round(30 * chance(`${client.name} ${task}`))
      return { project: client.name, level: 'Task', task, hours, rate: 95 }
    })
    // The project's hours are the sum of its tasks: 10, 20 and 5 give 35. Adding up the whole
    // column therefore counts these hours twice, and `level` is what tells the two kinds of row
    // apart.
    const hours = details.reduce((sum, detail) => sum + detail.hours, 0)
    return [{ project: client.name, level: 'Project', task: null, hours, rate: null }, ...details]
  })
  // The last row belongs to no project and has no group row above it.
  return {
    columns: [
      { key: 'project', label: 'Project', type: 'string', blockTitles: true },
      { key: 'level', label: 'Level', type: 'string' },
      { key: 'task', label: 'Task', type: 'string' },
      { key: 'hours', label: 'Hours', type: 'number' },
      { key: 'rate', label: 'Hourly fee', type: 'number', unsettledCurrency: true },
    ],
    rows: [...rows, { project: null, level: 'Other', task: 'Office', hours: 12, rate: null }],
  }
}

/** One row for each night and room, which is more than a table shows at once. */
function noiseLog({ startedAt }: PlatformState): Dataset {
  const today = new Date(startedAt).toISOString().slice(0, 10)
  const rooms = ['Main hall', 'Foyer', 'Rehearsal room', 'Studio']
  // Works a level out from room and night alone, so that a row can ask for the level of another
  // night without finding its row. This relies on `chance` giving the same number for the same
  // text.
  const levelOf = (room: string, night: number) => Number((28 + 14 * chance(`noise ${room} ${night}`)).toFixed(1))
  const rows = Array.from({ length: 1200 }, (_, index): DatasetRow => {
    const room = rooms[index % rooms.length] ?? ''
    // Four rooms share a night, so 1200 rows cover 300 nights. Index 5 is the foyer on night 1,
    // which is the day before yesterday.
    const night = Math.floor(index / rooms.length)
    // Nights count backwards, so `night + 1` is the night before. From 38 dB then to 35.5 dB now
    // gives 2.5, and a louder night gives a negative number. The oldest night is compared too,
    // with a night that has no row. For the verdict, exactly 40 is still "Audible" and exactly 35
    // still "Quiet".
    const level = levelOf(room, night)
    return {
      ...{ '#': `f:${index + 2}`, night: addDays(today, -night - 1), room, level },
      quieter: Number((levelOf(room, night + 1) - level).toFixed(1)),
      verdict: level > 40 ? 'Too loud' : level > 35 ? 'Audible' : 'Quiet',
    }
  })
  return {
    columns: [
      { key: 'night', label: 'Night', type: 'date' },
      { key: 'room', label: 'Room', type: 'string' },
      { key: 'level', label: 'Level (dB)', type: 'number' },
      { key: 'quieter', label: 'Quieter than the night before', type: 'number' },
      { key: 'verdict', label: 'Verdict', type: 'string' },
    ],
    rows,
  }
}

/** What is done on each client's site, and when. One date is still open. */
function sitePlan({ company, startedAt }: PlatformState): Dataset {
  const today = new Date(startedAt).toISOString().slice(0, 10)
  const steps = ['Survey', 'Panels', 'Final measurement']
  const rows = company.clients.slice(0, 5).flatMap(({ name }, client) =>
    steps.map((step, index): DatasetRow => {
      // Steps start 16 days apart and each client 9 days after the one before. The first client
      // starts 30 days ago, 14 days ago and in 2 days, so the plan lies on both sides of today.
      const start = addDays(today, 9 * client + 16 * index - 30)
      const length = 3 + Math.round(14 * chance(`${name} ${step}`))
      // The last step of the fifth client is the open one. With fewer than five clients no row
      // would be open.
      const isOpen = client === 4 && index === 2
      return { step, client: name, start, end: isOpen ? null : addDays(start, length) }
    }),
  )
  return {
    columns: [
      { key: 'step', label: 'Step', type: 'string' },
      { key: 'client', label: 'Client', type: 'string' },
      { key: 'start', label: 'Starts', type: 'date' },
      { key: 'end', label: 'Ends', type: 'date' },
    ],
    rows,
  }
}
