/*
 * Checks which files staging accepts and which note is left when several are refused.
 */
import { expect, test } from 'vitest'
import { stageFiles } from './staged-files'

const csv = (name: string, content = 'a,b') => new File([content], name)

test('staging skips what can’t be attached, stops at five, and tells the last problem', () => {
  // Overriding the size avoids allocating 21 MiB.
  const big = Object.defineProperty(csv('big.csv'), 'size', { value: 21 * 1_048_576 })
  const svg = new File(['<svg/>'], 'logo.svg', { type: 'image/svg+xml' })
  expect(stageFiles([], [svg, csv('SEATS.CSV'), csv('empty.csv', ''), big], () => 'id')).toMatchObject({
    files: [{ mimeType: 'text/csv' }],
    note: expect.stringContaining('big.csv'),
  })
  const six = [...'abcdef'].map((name) => csv(`${name}.csv`))
  // The sixth CSV ends staging at once, so the unsupported SVG after it can't replace the note.
  expect(stageFiles([], [...six, svg], () => 'id')).toMatchObject({
    files: { length: 5 },
    note: expect.stringContaining('at most 5'),
  })
})
