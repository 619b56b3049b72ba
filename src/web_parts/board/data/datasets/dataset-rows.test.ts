/*
 * Pins down how rows of a dataset are picked, folded under group rows and freed of total rows, so
 * that no figure is added twice. The first tests share SHEET, a table of text cells, and the next
 * ones HOURS, where a group row may or may not hold the sum of its details. Grouping works as a
 * chain: the grouped value in the outcome of groupDatasetRows goes on to orderGroupedRows or
 * rowsWithoutGroupSums, and pageGroupedRows cuts the ordered result. The long tables at the end
 * give rowsWithoutTotals small hand-written files and state which rows must stay.
 */
import { expect, test } from 'vitest'
import {
  groupDatasetRows,
  orderGroupedRows,
  pageGroupedRows,
  rowsWithoutGroupSums,
  withoutGroupSums,
} from './dataset-row-groups'
import { filterDatasetRows, scopeBoundDatasetRows } from './dataset-rows-filter'
import { datasetWithoutTotalRows, rowsWithoutTotals } from './dataset-total-rows'
import type { Dataset, DatasetRow, TabularDataset } from './tabular-dataset'

/**
 * The spelling "rigging" and the row of nulls matter: the one shares a value with "Rigging", the
 * other belongs to no group. Row 0 is a detail that stands above its group rows, and "Guest" is a
 * declared choice that no row holds.
 */
const SHEET: Dataset = {
  columns: [
    { key: 'team', label: 'Team', type: 'string' },
    { key: 'level', label: 'Level', type: 'string', choices: ['Group', 'Person', 'Guest'] },
  ],
  rows: [
    { team: 'Rigging', level: 'Person' },
    { team: 'Sound', level: 'Group' },
    { team: null, level: null },
    { team: 'rigging', level: 'Group' },
    { team: 'Rigging', level: 'Group' },
    { team: 'Sound', level: 'Person' },
  ],
}

// Column and values match without regard to case or outer spaces, and a value asked for twice is
// named once: "group" and "Group" pick three rows, "person" two, so 5 of 6. A declared choice
// without rows still gives a result, 0 of 6, while a value that is neither in a row nor among the
// choices is refused with the list of known values.
test.each([
  ['level', ['group'], '3 of 6 rows: Level = Group'],
  [' LEVEL ', ['group', 'Group', 'person'], '5 of 6 rows: Level = Group or Person'],
  ['Level', ['Guest'], '0 of 6 rows: Level = Guest'],
  ['Level', ['Boss'], 'No row has "Boss" in "Level". The values in "Level" are "Person", "Group", "Guest".'],
  [
    'Rank',
    ['1'],
    '"Rank" is not a column in this file, so no rows could be picked by it. The columns here are "Team", "Level".',
  ],
])('picks rows by %s in %j', (column, values, text) => {
  const filtered = filterDatasetRows(SHEET, { column, in: values })
  // Both kinds of outcome come down to one text, so a refusal in place of a result fails here as a
  // wrong text.
  expect(filtered.kind === 'kept' ? filtered.caption : filtered.reason).toBe(text)
})

test('narrows the tasks of a List together with its rows', () => {
  // The values are empty, so nothing in a task tells its level. Only its place links it to a row,
  // which is why the Person rows 0 and 5 must leave task-0 and task-5.
  const tasks = SHEET.rows.map((_row, index) => ({ id: `task-${index}`, values: {} }))
  const data: TabularDataset = { dataset: SHEET, listTasks: { canEdit: true, columns: {}, rows: tasks } }
  const scoped = scopeBoundDatasetRows(data, { column: 'Level', in: ['Person'] })
  expect(scoped).toMatchObject({ kind: 'kept', data: { listTasks: { rows: [{ id: 'task-0' }, { id: 'task-5' }] } } })
})

test('folds details under the first group row of their value, and never splits a group', () => {
  // One of the two values asked for exists, so grouping goes ahead and the unknown "Boss" ends up
  // in a note.
  const outcome = groupDatasetRows(SHEET, { by: 'team', parent: { column: 'level', in: ['Group', 'Boss'] } })
  if (outcome.kind === 'refused') throw new Error(outcome.reason)
  expect(outcome.note).toBe('No row here has "Boss" in "Level".')
  const [person, , blank, , , soundPerson] = SHEET.rows
  // The groups follow their heading rows: "Sound", "rigging", "Rigging". The Person row of
  // "Rigging" goes to the first heading that matches without case, so the last group stays empty
  // instead of holding the same detail again.
  expect(outcome.grouped.groups.map((group) => group.details)).toEqual([[soundPerson], [person], []])
  expect(outcome.grouped.ungrouped).toEqual([blank])
  const ordered = orderGroupedRows(outcome.grouped, SHEET.rows.toReversed())
  // With three items to a page, a second group of two would make four beside the first, so it
  // starts page two. The heading without details fills that page up, and the ungrouped row moves
  // to a third.
  const kinds = pageGroupedRows(ordered, 3).map((page) => page.map((item) => item.kind).join(' '))
  expect(kinds).toEqual(['heading detail', 'heading detail heading', 'ungrouped'])
  // Without any items there is still one page, an empty one.
  expect(pageGroupedRows({ groups: [], ungrouped: [], detailRows: [] }, 10)).toEqual([[]])
})

const row = (project: string, level: string, hours: number | null) => ({ project, level, hours })
/**
 * Barn's own row says 1 while its tasks make 0.33 × 3 = 0.99, which must still pass as their sum.
 * School says 5 above a task of 12 and one without hours, and Fair says 7 with no task at all, so
 * these two are figures of their own.
 */
const HOURS: Dataset = {
  columns: [
    { key: 'project', label: 'Project', type: 'string' },
    { key: 'level', label: 'Level', type: 'string' },
    { key: 'hours', label: 'Hours', type: 'number' },
  ],
  rows: [
    // As a formula stores it.
    ...[row('Hall', 'Project', 10.1 + 20.2), row('Hall', 'Task', 10.1), row('Hall', 'Task', 20.2)],
    // Thirds of an hour, each rounded by itself.
    ...[row('Barn', 'Project', 1), row('Barn', 'Task', 0.33), row('Barn', 'Task', 0.33), row('Barn', 'Task', 0.33)],
    ...[row('School', 'Project', 5), row('School', 'Task', 12), row('School', 'Task', null), row('Fair', 'Project', 7)],
  ],
}
const BY_PROJECT = { by: 'project', parent: { column: 'level', in: ['Project'] } }
/**
 * Written out by hand, so the expected rows don't come from the rule under test. Of the eleven
 * rows in HOURS it picks two, and nine remain to be added.
 */
const isSum = ({ project, level }: DatasetRow) => level === 'Project' && (project === 'Hall' || project === 'Barn')

test('a group row that holds the sum of its details isn’t added again, and any other one is', () => {
  const outcome = groupDatasetRows(HOURS, BY_PROJECT)
  if (outcome.kind === 'refused') throw new Error(outcome.reason)
  const added = HOURS.rows.filter((each) => !isSum(each))
  expect(rowsWithoutGroupSums(HOURS.rows, outcome.grouped, 'hours')).toEqual(added)
})

test('the cards beside a folded table leave its sums out, in the earlier period too', () => {
  // The earlier period holds the same rows as the current one, so one expected list serves for
  // both.
  const previous = { start: '2026-02-01', end: '2026-02-28', benchmark: 'previous_period', rows: HOURS.rows } as const
  const window = { kind: 'applied', start: '2026-03-01', end: '2026-03-31', previous } as const
  const data: TabularDataset = { dataset: HOURS, window }
  const figure = HOURS.rows.filter((each) => !isSum(each))
  // With a measure the sum rows go as a whole. This function is given the label "Hours", whereas
  // rowsWithoutGroupSums above takes the key "hours".
  expect(withoutGroupSums(data, BY_PROJECT, 'Hours')).toMatchObject({
    dataset: { rows: figure },
    window: { previous: { rows: figure } },
  })
  // Without a measure all eleven rows stay. The two sum rows are expected with no hours key rather
  // than with null, because a null cell would read as a missing value.
  const chart = HOURS.rows.map((each) => (isSum(each) ? { project: each.project, level: each.level } : each))
  expect(withoutGroupSums(data, BY_PROJECT)).toMatchObject({ dataset: { rows: chart } })
})

/**
 * The level is always "Task" here, so only the name and the figures can give a total away.
 */
const named = (project: string, hours: number) => row(project, 'Task', hours)
// Each case gives its rows and how many are details. With subtotals, 10 + 20 = 30 and then 30 + 5
// = 35, so both sums go and three rows stay. A second total in another currency goes too, though
// 85 is not the sum of 60 and 40. A name alone is not enough: "Total Sound" with 25 beside 10 is a
// client, and neither is a fitting figure alone, as "Fair" with 30 shows.
test.each([
  ['a total above its parts', [named('Total (EUR)', 30), named('Hall', 10), named('Total Sound', 20)], 2],
  ['a total', [named('Hall', 10), named('Barn', 20), named('Total', 30)], 2],
  [
    'subtotals and a total of all',
    [named('Hall', 10), named('Barn', 20), named('Subtotal', 30), named('Fair', 5), named('Grand total', 35)],
    3,
  ],
  [
    'totals of several towns',
    [named('Oslo', 10), named('Oslo', 20), named('Oslo Total', 30), named('Bergen', 5), named('Bergen Total', 5)],
    3,
  ],
  ['one client with hours, and one with none', [named('Hall', 100), named('Barn', 0), named('Total', 100)], 2],
  ['a discount', [named('Work', 100), named('Discount', -10), named('Total', 90)], 2],
  ['free shipping', [named('Shirt', 50), named('Shipping', 5), named('Free shipping', -5), named('Total', 50)], 3],
  [
    'a discount below a subtotal',
    [named('Work', 100), named('Trip', 50), named('Subtotal', 150), named('Discount', -20), named('Total', 130)],
    3,
  ],
  [
    'income and costs, each with a total',
    [
      named('Sales', 100),
      named('Grant', 50),
      named('Income total', 150),
      named('Rent', -60),
      named('Travel', -10),
      named('Costs total', -70),
      named('Total', 80),
    ],
    4,
  ],
  [
    'income and costs that balance',
    [
      named('Sales', 100),
      named('Grant', 50),
      named('Income total', 150),
      named('Rent', -150),
      named('Costs total', -150),
      named('Total', 0),
    ],
    3,
  ],
  ['a fee', [named('A', 9), named('B', -1), named('Total', 8), named('C', 6), named('D', 5), named('D total', 11)], 4],
  [
    'a total in two currencies',
    [named('Hall', 60), named('Barn', 40), named('Total (EUR)', 100), named('Total (GBP)', 85)],
    2,
  ],
  ['a client with such a name', [named('Hall', 10), named('Total Sound', 25)], 2],
  ['a figure that happens to be the sum', [named('Hall', 10), named('Barn', 20), named('Fair', 30)], 3],
])('of a file with %s, the details are added up', (_what, rows, count) => {
  // In these cases a total has "total" at the end of its name or right before a bracket, as in
  // "Total (EUR)", so "Total Sound" stays. A new case has to keep to that wording.
  expect(rowsWithoutTotals({ ...HOURS, rows })).toEqual(rows.filter(({ project }) => !/total(?:$| \()/i.test(project)))
  // The wrapper for a whole bound dataset must leave the same number of rows. If it returned
  // nothing, the length check would fail as well.
  expect(datasetWithoutTotalRows({ dataset: { ...HOURS, rows } })?.dataset.rows).toHaveLength(count)
})

/**
 * Each week has 3 + 4 = 7, which makes 123 rows, of which the 82 details must stay.
 */
const weeks = Array.from(
  { length: 41 },
  (_, week) =>
    [
      [`Week ${week}`, 3],
      [`Week ${week}`, 4],
      ['Subtotal', 7],
    ] as const,
).flat()
// Cells are a name, hours and a rating, and the number says how many rows stay. A row without a
// name goes when its hours are the sum, 10 + 20 = 30, but stays at 25, or when only one of its two
// columns fits. Beside a plain "Total" the second column may hold something else: 4 as the average
// of 3 and 5, or 7 where visitors are counted once. Totals with longer names stay if the file
// would have no details without them.
test.each<[string, readonly (readonly [string | null, ...number[]])[], number]>([
  [
    'a profit and loss',
    [
      ['Total income', 12],
      ['Total expenses', 8],
      ['Net income', 4],
    ],
    3,
  ],
  [
    'totals with their total',
    [
      ['Total rent', 10],
      ['Total travel', 20],
      ['Total costs', 30],
    ],
    3,
  ],
  [
    'totals that are alike',
    [
      ['Total calls', 8],
      ['Total meetings', 8],
      ['Proposals', 3],
    ],
    3,
  ],
  [
    'a client with a name like a total, and as many tasks as the one above',
    [
      ['Hall', 10, 2],
      ['Total Sound', 25, 2],
    ],
    2,
  ],
  [
    'a client with such a name, as many tasks as all others, and fewer hours',
    [
      ['Hall', 2, 10],
      ['Barn', 3, 15],
      ['Total Sound', 5, 20],
    ],
    3,
  ],
  [
    'a sum without a name',
    [
      ['Rent', 10],
      ['Travel', 20],
      [null, 30],
    ],
    2,
  ],
  [
    'a sum without a name, beside a column with one figure',
    [
      ['Rent', 10, 3],
      ['Travel', 20],
      [null, 30, 3],
    ],
    2,
  ],
  [
    'a total with a 0 below an empty column',
    [
      ['Rent', 10],
      ['Travel', 20],
      ['Total', 30, 0],
    ],
    2,
  ],
  [
    'a cost without a name',
    [
      ['Rent', 10],
      ['Travel', 20],
      [null, 25],
    ],
    3,
  ],
  [
    'hours of nobody, and a task count that happens to fit',
    [
      ['Mia', 9, 1],
      ['Tom', 5, 2],
      [null, 7, 3],
    ],
    3,
  ],
  [
    'one cost, and the same without a name',
    [
      ['Rent', 10],
      [null, 10],
    ],
    2,
  ],
  ['a subtotal for each of 41 weeks', weeks, 82],
  [
    'a total that holds the average rating',
    [
      ['Hall', 10, 3],
      ['Barn', 20, 5],
      ['Total', 30, 4],
    ],
    2,
  ],
  [
    'a total that counts every visitor once',
    [
      ['Hall', 10, 3],
      ['Barn', 20, 5],
      ['Total', 30, 7],
    ],
    2,
  ],
  [
    'a name like a total, and a column of zeros',
    [
      ['Hall', 10, 0],
      ['Barn', 20, 0],
      ['Total Sound', 15, 0],
    ],
    3,
  ],
])('%s: rows are only left out if they are sums', (_what, cells, count) => {
  const columns = ['Name', 'Hours', 'Rating'].map((label, place) => {
    return { key: `c${place}`, label, type: place === 0 ? ('string' as const) : ('number' as const) }
  })
  // A figure that a case leaves out becomes null, so cases with one figure per row also test an
  // empty Rating column.
  const rows = cells.map(([name, hours = null, rating = null]) => ({ c0: name, c1: hours, c2: rating }))
  // Apart from rows named "Subtotal", only rows at the end can be expected to go, so a new case
  // must put its total last.
  expect(rowsWithoutTotals({ columns, rows })).toEqual(rows.filter(({ c0 }) => c0 !== 'Subtotal').slice(0, count))
})

// The last list holds the places of the rows that stay, so a total can stand anywhere. In the case
// of "Total Sound", 105 equals 51 + 44 + 10 and the client still stays, since the subtotal 115 =
// 10 + 105 needs it. A subtotal of 10 below 10 and 20 is wrong but still goes, because the last
// total, 41, is the sum of the details alone. Equal refunds named "Total" are no sums and stay.
test.each<[string, readonly (readonly [string | null, string | null, number, number?])[], readonly number[]]>([
  [
    'a total for each person, of whose tasks one happens to be a sum',
    [
      ['Mia Total', null, 40, 1],
      ['Tom Total', null, 45, 1],
      ['Ada Total', null, 42, 2],
      ['Grand Total', null, 127, 4],
    ],
    [0, 1, 2],
  ],
  [
    'a total of each region in the second column, above its parts',
    [
      ['North', 'Total', 30, 4],
      ['North', 'Ann', 10, 3],
      ['North', 'Ben', 20, 5],
      ['South', 'Total', 4, 2],
      ['South', 'Kim', 4, 2],
    ],
    [1, 2, 4],
  ],
  [
    'a client called "Total Sound" among the parts of a subtotal, with as much as all others',
    [
      ['Ann', null, 51],
      ['Ben', null, 44],
      ['Subtotal', null, 95],
      ['Kim', null, 10],
      ['Total Sound', null, 105],
      ['Subtotal', null, 115],
      ['Total', null, 210],
    ],
    [0, 1, 3, 4],
  ],
  [
    'a note that ends in "total"',
    [
      ['Hall', null, 10],
      ['Barn', 'same as the last total', 10],
    ],
    [0, 1],
  ],
  [
    'equal refunds, of which some are "Total"',
    [
      ['Partial', '#1', 29],
      ['Total', '#2', 29],
      ['Partial', '#3', 29],
      ['Total', '#4', 29],
    ],
    [0, 1, 2, 3],
  ],
  [
    'equal refunds, of which one is "Total" and one was cancelled',
    [
      ['Partial', null, 29],
      ['Total', null, 29],
      ['Cancelled', null, -29],
      ['Partial', null, 29],
    ],
    [0, 1, 2, 3],
  ],
  [
    'a wrong subtotal',
    [
      ['Ann', null, 10],
      ['Ben', null, 20],
      ['Subtotal', null, 10],
      ['Kim', null, 11],
      ['Total', null, 41],
    ],
    [0, 1, 3],
  ],
  [
    'a subtotal, and a total with a longer name',
    [
      ['Rent', null, 10],
      ['Travel', null, 20],
      ['Subtotal', null, 30],
      ['VAT', null, 6],
      ['Total costs', null, 36],
    ],
    [0, 1, 3],
  ],
  [
    'fuel, also from a company called "Total"',
    [
      ['Shell', null, 90],
      ['Total', null, 50],
      ['Total', null, 40],
      ['Esso', null, 61],
    ],
    [0, 1, 2, 3],
  ],
  [
    'a row below the last total',
    [
      ['Ann', null, 10],
      ['Ben', null, 20],
      ['Oslo Total', null, 30],
      ['Kim', null, 50],
    ],
    [0, 1, 3],
  ],
  [
    'hours of nobody below the total',
    [
      ['Mia', null, 9],
      ['Tom', null, 5],
      ['Total', null, 14],
      [null, null, 7],
    ],
    [0, 1, 3],
  ],
  [
    'hours of nobody below a total with a longer name',
    [
      ['Mia', null, 9],
      ['Tom', null, 5],
      ['Total hours', null, 14],
      [null, null, 7],
    ],
    [0, 1, 3],
  ],
  [
    'a budget above its parts',
    [
      ['Total budget', null, 100],
      ['Spent', null, 60],
      ['Left', null, 40],
    ],
    [0, 1, 2],
  ],
  [
    'one row with its total',
    [
      ['Hall', null, 10],
      ['Total', null, 10],
    ],
    [0],
  ],
  [
    'a total beside an average that is higher',
    [
      ['Hall', null, 1, 90],
      ['Barn', null, 2, 110],
      ['Total', null, 3, 100],
    ],
    [0, 1],
  ],
  [
    'rows without names',
    [
      [null, null, 10],
      [null, null, 20],
      [null, null, 30],
    ],
    [0, 1, 2],
  ],
  [
    'nothing but totals of 0',
    [
      ['Total', 'May', 0],
      ['Total', 'June', 0],
    ],
    [0, 1],
  ],
  [
    'costs below zero',
    [
      ['Rent', null, -10],
      ['Travel', null, -20],
      ['Total', null, -30],
    ],
    [0, 1],
  ],
])('%s: each row counts once', (_what, cells, kept) => {
  // Most cases have no average, and null then leaves that column empty.
  const rows = cells.map(([name, note, hours, average = null]) => ({ name, note, hours, average }))
  const columns = ['name', 'note', 'hours', 'average'].map((key, place) => {
    return { key, label: key, type: place < 2 ? ('string' as const) : ('number' as const) }
  })
  // Compares the rows themselves in the order of the file, so a wrong row fails even if the number
  // of rows is right.
  expect(rowsWithoutTotals({ columns, rows })).toEqual(kept.map((place) => rows[place]))
})

test('equal totals of several months are all kept, and the earlier period has no total either', () => {
  // Every row is named "Total" and none is a part, so leaving them out would leave nothing to
  // show.
  const totals = [0, 0, 30, 30].map((hours) => named('Total', hours))
  expect(rowsWithoutTotals({ ...HOURS, rows: totals })).toEqual(totals)
  const parts = [named('Hall', 10), named('Barn', 20)]
  const rows = [...parts, named('Total', 30)]
  const previous = { start: '2026-02-01', end: '2026-02-28', benchmark: 'previous_period', rows } as const
  const window = { kind: 'applied', start: '2026-03-01', end: '2026-03-31', previous } as const
  // Only the earlier period has a total here. The current rows need no change, and the earlier
  // ones must be cut all the same.
  const data: TabularDataset = { dataset: { ...HOURS, rows: parts }, window }
  expect(datasetWithoutTotalRows(data)).toMatchObject({ window: { previous: { rows: parts } } })
})
