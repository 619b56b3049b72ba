/*
 * Checks how a QuickBooks profit and loss is read: which total a wording means, which points a
 * trend gets and which rows a table shows. The cases share the payload of two months that `books`
 * builds, and override parts of it. That payload sends no `net`, so a net figure has to be worked
 * out from income and expenses unless a case sends one.
 */
import { expect, test } from 'vitest'
import { quickbooksPnlLineForWording, quickbooksPnlLineNearestTotal } from './pnl-lines'
import { quickbooksReportTable } from './quickbooks-report-table'
import { fromQuickbooksProfitAndLoss } from './quickbooks-trend'

/**
 * `more` is spread last and replaces whole keys, so a case that overrides `series` has to list
 * income and expenses again.
 */
const books = (more: object = {}) => ({
  ...{ source: 'quickbooks.report', report: 'profit_and_loss', currency: 'EUR', months: ['2026-01', '2026-02'] },
  series: { income: [900, 700], expenses: [400, 500] },
  ...more,
})

test.each([
  ['Total income', 'income', 'income'],
  ['net_income', 'net', 'net'],
  ['income vs expenses', 'net', 'net'],
  ['costs - sales', 'net', 'net'],
  ['revenue from halls', null, 'income'],
  ['cost of goods sold', null, 'expenses'],
  ['gross profit', null, 'net'],
  ['', null, 'net'],
])('"%s" names the line %s, and is nearest to %s', (wording, named, nearest) => {
  // "gross profit" names no total outright, so the strict reading is null, while the word "profit"
  // in it still makes net the nearest.
  expect(quickbooksPnlLineForWording(wording)).toBe(named)
  expect(quickbooksPnlLineNearestTotal(wording)).toBe(nearest)
})

test('each month of a trend keeps its own figure', () => {
  // Net is income less expenses: 900 - 400 = 500 and 700 - 500 = 200.
  expect(fromQuickbooksProfitAndLoss(books(), 'net')?.points).toEqual([
    { label: '2026-01', value: 500 },
    { label: '2026-02', value: 200 },
  ])
  // The first month is no text and drops out, but the second keeps its place 1 and so its 700. A
  // `net` that is sent is read as it is, and 'none' counts as 0.
  const torn = books({ months: [null, '2026-02'], series: { income: [900, 700], expenses: [], net: [1, 'none'] } })
  expect(fromQuickbooksProfitAndLoss(torn, 'income')).toMatchObject({ points: [{ label: '2026-02', value: 700 }] })
  expect(fromQuickbooksProfitAndLoss(torn, 'net')).toMatchObject({ points: [{ value: 0 }], unit: 'net' })
})

test('any report reads as a table', () => {
  expect(quickbooksReportTable(books())?.rows).toEqual([
    ['Total Income', '900', '700'],
    ['Total Expenses', '400', '500'],
  ])
  // The line without a label is left out, and the others are padded or cut to two months.
  const lines = [{ label: 'Rent', figures: [120] }, { figures: [1] }, { label: 'Fees', figures: [1, 2, 3] }]
  expect(quickbooksReportTable(books({ lines }))?.rows).toEqual([
    ['Rent', '120', ''],
    ['Fees', '1', '2'],
  ])

  const cells = (...values: string[]) => ({ ColData: values.map((value) => ({ value })) })
  let nested: object = cells('too deep')
  // Built from the inside out, so "level 0" is the outermost row and "too deep" lies seven levels
  // down, one past the limit.
  for (let depth = 6; depth >= 0; depth--) nested = { ...cells(`level ${depth}`), Rows: { Row: [nested] } }
  const reportData = {
    Columns: { Column: [{ ColTitle: '' }, { ColTitle: 'Total' }, {}] },
    Rows: {
      Row: [
        { Header: cells('Income', '2'), Rows: { Row: [cells('Fees', '5')] }, Summary: cells('Total income', '7') },
        nested,
      ],
    },
  }
  const single = books({ monthly: 'unavailable', months: null, reason: 'monthly_columns_missing', reportData })
  const table = quickbooksReportTable(single)
  expect(table?.headers).toEqual(['', 'Total', ''])
  expect(table?.rows.slice(0, 3)).toEqual([
    ['Income', '2'],
    ['Fees', '5'],
    ['Total income', '7'],
  ])
  expect(table?.rows.at(-1)).toEqual(['level 6'])
  expect(quickbooksReportTable({ data: { data: reportData } })).toEqual(table)
})
