/*
 * Tests the log file against a real temporary folder: when it rotates, what happens to an
 * oversized line, and how it gives up. Each test gets its own folder, removed when the test
 * finishes.
 */
import { mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, onTestFinished, test } from 'vitest'
import { createLogFile } from './create-log-file'

function folder(): string {
  const made = mkdtempSync(join(tmpdir(), 'vemra-log-'))
  onTestFinished(() => rmSync(made, { recursive: true }))
  return made
}
const unexpected = (error: unknown) => {
  throw error
}

test('rotates a full log, counting what an earlier run wrote', () => {
  const dir = folder()
  writeFileSync(join(dir, 'vemra.log'), `${'a'.repeat(89)}\n`)
  writeFileSync(join(dir, 'vemra.previous.log'), 'older still')
  // The earlier run left 90 bytes. The new line has 21, as each `é` takes two and the line break
  // one. Together that is 111, over the limit of 100, so the file rotates and replaces the older
  // previous one.
  const { write } = createLogFile({ dir, maxBytes: 100, onUnwritable: unexpected })
  write('é'.repeat(10))
  expect(readFileSync(join(dir, 'vemra.log'), 'utf8')).toBe(`${'é'.repeat(10)}\n`)
  expect(readFileSync(join(dir, 'vemra.previous.log'), 'utf8')).toBe(`${'a'.repeat(89)}\n`)
})

test('a line longer than the limit is written whole', () => {
  const dir = folder()
  const { write } = createLogFile({ dir, maxBytes: 10, onUnwritable: unexpected })
  // An empty log is never rotated, so this goes in whole although it exceeds 10 bytes. The next
  // line then rotates it.
  write('longer than ten bytes')
  write('next')
  expect(readFileSync(join(dir, 'vemra.log'), 'utf8')).toBe('next\n')
  expect(readFileSync(join(dir, 'vemra.previous.log'), 'utf8')).toBe('longer than ten bytes\n')
})

test('an unwritable log is reported once', () => {
  // The log's folder is itself a file here, so creating the folder fails.
  const dir = join(folder(), 'file')
  writeFileSync(dir, '')
  const errors: unknown[] = []
  const { write } = createLogFile({ dir, onUnwritable: (error) => errors.push(error) })
  write('one')
  write('two')
  expect(errors).toHaveLength(1)
})
