/*
 * Runs Vitest as a child process on two throwaway files and collects what the reporter sends back.
 * One file mixes passing and failing tests, the other fails before it has any test.
 */
import { mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join, resolve } from 'node:path'
import { expect, onTestFinished, test } from 'vitest'
import { runProgram } from '../run-program'
import type { Progress } from './report-progress'

/**
 * With one retry, `tries++` gives 0 and then 1, so the first test passes on its second try and
 * must not be told as a failure.
 */
const TESTS = `
let tries = 0
test('passes on its second try', () => expect(tries++).toBe(1))
test('fails for good', () => expect(1).toBe(2))
test('passes last', () => {})`

test('a run counts its files, and tells each failure once it is final', async () => {
  const folder = mkdtempSync(join(tmpdir(), 'vemra-progress-test-'))
  onTestFinished(() => rmSync(folder, { recursive: true }))
  writeFileSync(join(folder, 'a.test.js'), TESTS)
  writeFileSync(join(folder, 'b.test.js'), "throw new Error('does not load')")

  const messages: Progress[] = []
  const reporter = `--reporter=${resolve('tools/check/report-progress.ts')}`
  await runProgram('vitest', ['run', '--root', folder, '--globals', '--retry=1', reporter], (message) =>
    messages.push(message as Progress),
  )

  expect(messages.at(-1)).toMatchObject({ filesDone: 2, files: 2 })
  // Sorted, because the files may finish in either order. Exactly two entries also prove that a
  // retried failure is told once.
  expect(messages.flatMap(({ failure }) => failure ?? []).sort()).toEqual([
    expect.stringMatching(/^a\.test\.js > fails for good\s+expected 1 to be 2/),
    expect.stringMatching(/^b\.test\.js\s+does not load/),
  ])
})
