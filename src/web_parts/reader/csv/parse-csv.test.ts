/*
 * Checks the CSV parser, its row counter and the merging of cell measurements. Two tests run on
 * random texts: one compares the parser with Papa Parse on files that Papa Parse wrote, the other
 * holds the counter to the parser on any text. Fixed cases cover the row limit and stray or
 * unclosed quotes.
 */
import Papa from 'papaparse'
import { expect, test } from 'vitest'
import { FIRST_SEED } from '../../../../tests/first-seed'
import { seededRandom } from '../../../../tests/seeded-random'
import { countCsvDataRows, parseCsv } from './parse-csv'
import { mergeMeasured } from './use-csv-grid-metrics'

const PIECES = ['a', 'é', ' ', ',', '"', '""', '\n', '\r', '\r\n']
const SEEDS = Array.from({ length: 500 }, (_, index) => FIRST_SEED + index)

function randomTexts(seed: number) {
  const random = seededRandom(Math.imul(seed, 2_654_435_761)) // Neighbouring seeds would begin alike.
  const below = (limit: number) => Math.floor(random() * limit)
  // `below` excludes its limit, so `text(5)` joins at most four pieces and may be empty.
  const text = (longest: number) => Array.from({ length: below(longest) }, () => PIECES[below(PIECES.length)]).join('')
  return { below, text }
}

test('reads well-formed files as an established parser does', () => {
  for (const seed of SEEDS) {
    const { below, text } = randomTexts(seed)
    const newline = (['\n', '\r\n', '\r'] as const)[below(3)]
    const table = Array.from({ length: 1 + below(6) }, () => Array.from({ length: 2 + below(4) }, () => text(5)))
    const file = Papa.unparse(table, { newline, quotes: below(2) === 0 })
    // The delimiter and the line break are given, because Papa Parse would otherwise guess them
    // from the text.
    expect(parseCsv(file), `seed ${seed}`).toEqual(Papa.parse(file, { delimiter: ',', newline }).data)
  }
})

test('counts the rows that it would parse, in any text', () => {
  for (const seed of SEEDS) {
    const text = randomTexts(seed).text(30)
    expect(countCsvDataRows(text), `seed ${seed}`).toBe(Math.max(0, parseCsv(text).length - 1))
  }
})

test.each([
  ['', []],
  ['a\r\n\n', [['a'], ['']]],
  ['""', [['']]],
  ['ab"c,d"', [['abc,d']]],
  ['a,"b\nc', [['a', 'b\nc']]],
  ['1\n2\n3', [['1'], ['2']]],
])('%j, up to two rows, is %j', (text, rows) => {
  expect(parseCsv(text, 2)).toEqual(rows)
})

test('a measurement that finds nothing new changes nothing, and hidden rows keep their cells', () => {
  // In both rows column 0 is cut short. Measuring row 1 the same must return the very same map,
  // hence `toBe`. Measured as empty, row 1 is dropped, while row 2, which wasn't measured, stays.
  const before = new Map([1, 2].map((row) => [row, new Set([0])]))
  expect(mergeMeasured(before, new Map([[1, new Set([0])]]))).toBe(before)
  expect([...mergeMeasured(before, new Map([[1, new Set()]])).keys()]).toEqual([2])
})
