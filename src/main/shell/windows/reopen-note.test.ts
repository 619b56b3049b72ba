/*
 * Checks which notes are still accepted, and that each is removed from disk whether it is accepted
 * or not.
 */
import { existsSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, onTestFinished, test } from 'vitest'
import { fakeLog } from '../../../../tests/fake-system'
import { takeReopenNote } from './reopen-note'

const NOW = 1_000_000_000
/**
 * Exactly 15 minutes, 900,000 ms, still counts as fresh. A negative number puts the note in the
 * future, which is refused.
 */
const writtenAgo = (minutes: number) => JSON.stringify({ at: NOW - minutes * 60_000, area: 'tasks' })

test.each([
  ['a fresh', writtenAgo(15), 'tasks'],
  ['a stale', writtenAgo(16), undefined],
  ['a future', writtenAgo(-1), undefined],
  ['a broken', '{"at":', undefined],
])('%s note is removed', (_name, text, area) => {
  const folder = mkdtempSync(join(tmpdir(), 'vemra-reopen-'))
  onTestFinished(() => rmSync(folder, { recursive: true }))
  const file = join(folder, 'reopen.json')
  writeFileSync(file, text)
  // A refused note gives null, which `?.` turns into undefined.
  expect(takeReopenNote(file, NOW, fakeLog())?.area).toBe(area)
  expect(existsSync(file)).toBe(false)
})
