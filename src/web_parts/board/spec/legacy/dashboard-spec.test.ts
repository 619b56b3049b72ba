/*
 * Covers how Google links are turned into file ids, and how the older block form of a board uses
 * this and reports its faults. The link table pairs a text with the id expected, or `null` where
 * host, scheme or form doesn't fit.
 */
import { expect, test } from 'vitest'
import { googleDriveFileIdFromUrl } from '../../../reader/google/google-file-id'
import { parseDashboardSpec } from './dashboard-spec'

const ID = '1aB2cD3eF4gH5'

test.each([
  [`https://docs.google.com/spreadsheets/d/${ID}/edit#gid=0`, ID],
  [`https://docs.google.com/a/example.com/document/u/1/d/${ID}`, ID],
  [`https://drive.google.com/file/d/${ID}/view`, ID],
  [`https://drive.google.com/drive/u/0/folders/${ID}`, ID],
  [`https://drive.google.com/open?id=${ID}`, ID],
  [`https://docs.google.com/open?id=${ID}`, null],
  ['https://drive.google.com/open?id=..', null],
  [`https://docs.google.com.example.com/spreadsheets/d/${ID}`, null],
  [`ftp://docs.google.com/spreadsheets/d/${ID}`, null],
  [ID, null],
])('%s', (link, id) => {
  expect(googleDriveFileIdFromUrl(link)).toBe(id)
})

test('a pasted link becomes the sheet’s id', () => {
  const read = (sheet: string) => {
    const block = { kind: 'table', source: 'sheets.range', params: { spreadsheet_id: sheet, range: 'A1:B2' } }
    const parsed = parseDashboardSpec({ blocks: [block] })
    const [first] = parsed.ok ? parsed.spec.blocks : []
    return first?.kind === 'table' ? first.params?.spreadsheet_id : undefined
  }
  // A link and a bare id must end as the same parameter.
  expect(read(`https://docs.google.com/spreadsheets/d/${ID}/edit`)).toBe(ID)
  expect(read(ID)).toBe(ID)
})

test('the first five issues are reported', () => {
  // Seven text blocks without their text give seven issues, of which five are kept. Splitting at
  // the separator counts them.
  const parsed = parseDashboardSpec({ blocks: Array.from({ length: 7 }, () => ({ kind: 'text' })) })
  expect(!parsed.ok && parsed.error.split('; ')).toHaveLength(5)
  // A fault of the value itself has an empty path, shown as "(root)".
  expect(parseDashboardSpec(null)).toMatchObject({
    error: expect.stringContaining('invalid dashboard spec — (root): '),
  })
})
