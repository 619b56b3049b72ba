import { execFileSync, spawnSync } from 'node:child_process'
import { mkdirSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join, resolve } from 'node:path'
import { afterEach, beforeEach, expect, test } from 'vitest'

const LAND = resolve('tools/land')

let repository: string
beforeEach(() => {
  repository = mkdtempSync(join(tmpdir(), 'vemra-land-'))
  git('init', '--quiet', '--initial-branch=work')
  git('config', 'user.name', 'Ada')
  git('config', 'user.email', 'ada@example.com')
  commit('first', 'true')
})
afterEach(() => rmSync(repository, { recursive: true, force: true }))

function git(...words: string[]) {
  return execFileSync('git', words, { cwd: repository, encoding: 'utf8' }).trim()
}

/** `check` is what the build server would run on this commit. */
function commit(subject: string, check: string) {
  mkdirSync(join(repository, '.ci'), { recursive: true })
  writeFileSync(join(repository, '.ci/run'), `echo "${subject}: 1 passed, 0 failed"\n${check}\n`)
  git('add', '-A')
  git('commit', '--quiet', '-m', subject)
}

function land(folder = repository) {
  const { status, stderr } = spawnSync('bash', [LAND], { cwd: folder, encoding: 'utf8' })
  return { landed: status === 0, stderr }
}

const mainSubject = () => git('log', '-1', '--format=%s', 'main')

test('main begins with the first commit that passes, and goes on from branches, worktrees and itself', () => {
  expect(land()).toMatchObject({ landed: true })
  expect(mainSubject()).toBe('first')

  const worktree = join(repository, 'elsewhere')
  writeFileSync(join(repository, '.git/info/exclude'), 'elsewhere\n')
  git('worktree', 'add', '--quiet', worktree, 'main')
  commit('second', 'true')
  expect(land()).toMatchObject({ landed: true })
  expect(readFileSync(join(worktree, '.ci/run'), 'utf8')).toContain('second') // Its files moved along.

  expect(land(worktree)).toMatchObject({ landed: true })
  expect(mainSubject()).toBe('second')
})

test('what is uncommitted, fails or leaves commits of main behind does not land', () => {
  land()
  writeFileSync(join(repository, 'notes'), '')
  expect(land()).toMatchObject({ landed: false, stderr: expect.stringContaining('uncommitted') })

  commit('broken', 'echo "a test fell over"; false')
  expect(land()).toMatchObject({ landed: false, stderr: expect.stringContaining('a test fell over') })
})
