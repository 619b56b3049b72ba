/*
 * Checks that a killed writer leaves a file that can be parsed, and which file errors are waited
 * for. The first test turns the source of the tested module into a small program, runs it in child
 * processes and kills each one while it writes. The second hands both waiting helpers an action
 * that fails once, and compares what they settle to.
 */
import { spawn } from 'node:child_process'
import { once } from 'node:events'
import { mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { setTimeout as sleep } from 'node:timers/promises'
import { transformWithOxc } from 'vite'
import { expect, test, vi } from 'vitest'
import { whenFree, whenFreeSync } from './replace-file'

const LANES = [0, 1, 2, 3]
const KILLS_PER_LANE = 6
/**
 * Appended to the module's own code, so `replaceFile` needs no import. "writing" is printed after
 * the first replacement is complete, so a whole file exists before the first kill.
 */
const WRITER = `
  const [, , file] = process.argv
  for (let turn = 0; turn < 2_000; turn++) { // Ends by itself, should nobody be left to kill it.
    replaceFile(file, JSON.stringify({ turn, filler: 'x'.repeat(300_000) }))
    if (turn === 0) console.log('writing')
  }`

test('a process killed at any moment of its writing leaves a whole file', async () => {
  const folder = mkdtempSync(join(tmpdir(), 'vemra-file-'))
  const program = join(folder, 'writer.mjs') // Plain JavaScript starts four times as fast.
  const source = join(import.meta.dirname, 'replace-file.ts')
  writeFileSync(program, (await transformWithOxc(readFileSync(source, 'utf8'), source)).code + WRITER)

  async function killAgainAndAgain(lane: number) {
    const file = join(folder, `${lane}.json`)
    for (let kill = 0; kill < KILLS_PER_LANE; kill++) {
      const child = spawn(process.execPath, [program, file])
      await once(child.stdout, 'data')
      // Spreads the kills over 0 to 13 ms: lane 3 waits 3 + 5 * 2 at its last kill.
      await sleep(lane + kill * 2)
      child.kill('SIGKILL')
      // The next child of this lane writes the same ".tmp" file, so this one must be gone first.
      await once(child, 'exit')
      expect(JSON.parse(readFileSync(file, 'utf8'))).toHaveProperty('filler')
    }
  }
  await Promise.all(LANES.map(killAgainAndAgain))
  rmSync(folder, { recursive: true })
})

test.each([
  ['EBUSY', 'open', true],
  ['EBUSY', 'unlink', true],
  ['EPERM', 'rename', true],
  ['EPERM', 'open', false],
  ['EPERM', 'mkdir', false],
  ['EACCES', 'rename', false],
])('%s from "%s" is waited for: %s', async (code, syscall, isWaitedFor) => {
  const error = Object.assign(new Error(), { code, syscall })
  const failsOnce = () =>
    vi
      .fn(() => 'done')
      .mockImplementationOnce(() => {
        throw error
      })
  const [sync, async] = [failsOnce(), failsOnce()]
  // The async wrapper turns a throw of the synchronous helper into a rejection, so that both
  // outcomes compare alike.
  const outcomes = await Promise.allSettled([whenFree(async () => async()), (async () => whenFreeSync(sync))()])
  const expected = isWaitedFor ? { value: 'done' } : { reason: error }
  expect(outcomes).toMatchObject([expected, expected])
})
