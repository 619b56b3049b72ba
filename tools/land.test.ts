/*
 * Runs the landing script with bash against a throwaway repository in the temp folder, where every
 * branch but main is a worktree beside it. The repository's check is a few lines of shell, so the
 * files on a branch decide whether it passes. Since the script runs as its own process, the tests
 * judge it by exit code, output and the files that main holds afterwards.
 */
import { execFile, execFileSync } from 'node:child_process'
import { mkdirSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { dirname, join, resolve } from 'node:path'
import { afterEach, beforeEach, describe, expect, test } from 'vitest'

/**
 * Absolute, because the script is started from inside a worktree, where a relative path would lead
 * nowhere.
 */
const LAND = resolve('tools/land')
/** Stands in for the checks: it prints its arguments, runs `hook` if there is one, and rejects `a` beside `clash`. */
const CHECK = `echo "check($*)"
if [ -e hook ]; then . ./hook; fi
if [ -e a ] && [ -e clash ]; then echo 'a test failed'; exit 1; fi`

let root: string
let main: string
beforeEach(() => {
  root = mkdtempSync(join(tmpdir(), 'vemra-land-test-'))
  main = join(root, 'main')
  git(root, 'init', '--quiet', '--initial-branch=main', main)
  // Worktrees share this config, so commits on branches find their author here too.
  git(main, 'config', 'user.name', 'Ada')
  git(main, 'config', 'user.email', 'ada@example.com')
  commit(main, { '.ci/run': CHECK })
})
afterEach(() => rmSync(root, { recursive: true, force: true }))

function git(folder: string, ...gitArguments: string[]) {
  return execFileSync('git', gitArguments, { cwd: folder, encoding: 'utf8' }).trim()
}

function commit(folder: string, files: Record<string, string>) {
  for (const [file, text] of Object.entries(files)) {
    mkdirSync(dirname(join(folder, file)), { recursive: true })
    writeFileSync(join(folder, file), text)
  }
  git(folder, 'add', '-A')
  git(folder, 'commit', '--quiet', '-m', `Change ${Object.keys(files)}`)
}

function branchWith(name: string, files: Record<string, string>) {
  const folder = join(root, name)
  git(main, 'worktree', 'add', '--quiet', '-b', name, folder)
  commit(folder, files)
  return folder
}

/**
 * A refused landing resolves as well, with `landed` false. Nothing blocks while the script runs,
 * so two landings can overlap in time.
 */
function land(folder: string, ...options: string[]) {
  return new Promise<{ landed: boolean; output: string }>((done) => {
    execFile('bash', [LAND, ...options], { cwd: folder }, (error, stdout, stderr) =>
      done({ landed: !error, output: stdout + stderr }),
    )
  })
}

const filesOnMain = () => git(main, 'ls-files').split('\n')
const failure = (text: string) => ({ landed: false, output: expect.stringContaining(text) })

describe.skipIf(process.platform !== 'linux')('tools/land', () => {
  // Vitest spreads each row into arguments, hence the extra brackets: the row `[[]]` calls the
  // test with `[]`.
  test.each([[[]], [['--changed']]])('two landings started together both land, with options %j', async (options) => {
    const branches = [branchWith('one', { a: 'first' }), branchWith('two', { b: 'second' })]
    expect(await Promise.all(branches.map((folder) => land(folder, ...options)))).toMatchObject([
      { landed: true },
      { landed: true },
    ])
    expect(filesOnMain()).toEqual(['.ci/run', 'a', 'b'])
    expect(readFileSync(join(main, 'b'), 'utf8')).toBe('second')
  })

  test('a full check lets other landings pass, and is checked again together with them', async () => {
    const other = branchWith('other', { a: '' })
    // The check sources this file, so `$1` is the check's own argument. Any run but the quick one
    // lands `other` midway, after which `a` stands beside `clash` and the quick run must fail.
    const hook = `[ "$1" = --quick ] || (cd ${other} && bash ${LAND} --changed)`
    const result = await land(branchWith('slow', { clash: '', hook }))
    expect(result).toMatchObject(failure('check(--quick)\na test failed'))
    expect(filesOnMain()).toEqual(['.ci/run', 'a'])
  })

  test('uncommitted changes, a failed check and a conflict each stop a landing', async () => {
    const dirty = branchWith('dirty', { b: '' })
    writeFileSync(join(dirty, 'notes'), '')
    const clashing = branchWith('clashing', { clash: '' })
    const conflicting = branchWith('conflicting', { a: 'theirs' })
    // Comes after the branches are made, so `conflicting` adds a different `a`, and `clash` fails
    // only once it is combined with main.
    commit(main, { a: 'ours' })

    expect(await land(dirty)).toMatchObject(failure('uncommitted changes'))
    expect(await land(clashing, '--changed')).toMatchObject(failure('a test failed'))
    expect(await land(conflicting)).toMatchObject(failure('a\nNot landed: these files conflict with main'))
    expect(filesOnMain()).toEqual(['.ci/run', 'a'])
  })
})
