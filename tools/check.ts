// npm test                 everything
// npm test -- calls        the static checks, and the unit tests and journeys whose path contains a filter
// npm test -- --changed    the static checks, and the tests closest to what differs from main (or from --base)
// npm test -- --quick      the static checks alone: types, lint, dead code and walls
import { execFileSync } from 'node:child_process'
import { existsSync, mkdirSync, readFileSync, rmSync } from 'node:fs'
import { availableParallelism } from 'node:os'
import { parseArgs } from 'node:util'
import type { JsonTestResults } from 'vitest/reporters'
import { buildApp } from './build-app'
import type { Progress } from './check/report-progress'
import { type Project, type Selection, selectByChanges, selectByFilter, WALLS_TEST } from './check/select-tests'
import { print, showCount } from './check/show-progress'
import { takeSlot } from './check/take-slot'
import { runProgram } from './run-program'

type Step = {
  readonly name: string
  readonly command: readonly [program: string, ...programArguments: string[]]
  /** Where the step writes how many tests it ran. A step without tests counts as one. */
  readonly reportFile?: string
}

const REPORTS_FOLDER = 'out/check'
const STATIC_STEPS: readonly Step[] = [
  { name: 'types', command: ['tsc'] },
  { name: 'types of main, without the DOM', command: ['tsc', '--project', 'tsconfig.main.json'] },
  { name: 'lint and format', command: ['biome', 'check', '--error-on-warnings', '.'] },
  { name: 'dead code', command: ['knip', '--no-progress'] },
]

const { values: options, positionals: filters } = parseArgs({
  allowPositionals: true,
  options: { changed: { type: 'boolean' }, base: { type: 'string', default: 'main' }, quick: { type: 'boolean' } },
})
const total = { passed: 0, failed: 0 }

for (const signal of ['SIGINT', 'SIGTERM']) process.on(signal, () => process.exit(130)) // Exiting ends the steps too.
rmSync(REPORTS_FOLDER, { recursive: true, force: true })
mkdirSync(REPORTS_FOLDER, { recursive: true })

if (options.quick) await runAll([...STATIC_STEPS, testStep('walls', [WALLS_TEST])])
else if (options.changed) await checkChanges()
else if (filters.length > 0) await checkFiltered()
else await checkEverything()

console.log(`\n${total.passed} passed, ${total.failed} failed`)
process.exit(total.failed > 0 ? 1 : 0)

async function checkEverything() {
  await takeSlot('full')
  // With one worker, Vitest gives all page tests the same window.
  const workers = Math.max(2, Math.round(availableParallelism() / 2))
  await Promise.all([runAll([...STATIC_STEPS, testStep('unit tests', [`--maxWorkers=${workers}`])]), runJourneys([])])
}

async function checkChanges() {
  if (!(await runAll(STATIC_STEPS))) return // Fails in seconds, without waiting for a slot.
  const changed = [
    ...git('diff', '--name-only', '--merge-base', options.base),
    ...git('ls-files', '--others', '--exclude-standard'),
  ]
  await takeSlot('changed')
  await runSelection(selectByChanges(readProject(), changed))
}

async function checkFiltered() {
  const selection = selectByFilter(readProject(), filters)
  if (selection.unitTests.length + selection.journeys.length === 0) {
    console.error(`No test's path contains ${filters.join(' or ')}.`)
    process.exit(1)
  }
  await runAll(STATIC_STEPS)
  await takeSlot('filtered')
  await runSelection(selection)
}

async function runSelection({ unitTests, journeys }: Selection) {
  // A partial check shares the machine with others, so it gets few workers.
  await Promise.all([
    unitTests.length > 0 && run(testStep('unit tests', ['--maxWorkers=2', ...unitTests])),
    journeys.length > 0 && runJourneys(['--maxWorkers=3', ...journeys]),
  ])
}

async function runJourneys(vitestArguments: readonly string[]) {
  try {
    await buildApp()
    total.passed += 1
  } catch (error) {
    total.failed += 1
    return print(`✗ build\n\n${error}\n`)
  }
  if (process.platform !== 'linux') return print('- journeys: only on Debian, where the desktop host runs')
  await run(testStep('journeys', ['--config=tests/journeys/vitest.config.ts', ...vitestArguments]))
}

async function runAll(steps: readonly Step[]): Promise<boolean> {
  return (await Promise.all(steps.map(run))).every(Boolean)
}

async function run({ name, command: [program, ...programArguments], reportFile }: Step): Promise<boolean> {
  const { ok, output, seconds } = await runProgram(program, programArguments, (message) => {
    const { filesDone, files, failure } = message as Progress // Only our reporter sends any.
    if (failure) print(`✗ ${failure}\n`)
    showCount(name, `${filesDone} of ${files} files`)
  })
  showCount(name, null)
  const report = reportFile ? readReport(reportFile) : null
  const { passed, failed, flaky } = report ?? { passed: ok ? 1 : 0, failed: 0, flaky: [] }
  total.passed += passed
  total.failed += ok ? 0 : Math.max(failed, 1) // A file that doesn't even load reports no failed test.
  print(`${ok ? '✓' : '✗'} ${name}${reportFile ? `: ${passed} passed` : ''} (${seconds.toFixed(1)} s)`)
  for (const { title, failureMessages } of flaky) {
    print(`! flaky, passed only on its second try: ${title}\n\n${failureMessages?.join('\n')}\n`)
  }
  if (!ok) print(`\n${output.trim()}\n`)
  return ok
}

function testStep(name: string, vitestArguments: readonly string[]): Step {
  const reportFile = `${REPORTS_FOLDER}/${name.replaceAll(' ', '-')}.json`
  const reporters = ['dot', 'json', './tools/check/report-progress.ts'].map((reporter) => `--reporter=${reporter}`)
  const output = `--outputFile.json=${reportFile}`
  return { name, command: ['vitest', 'run', ...vitestArguments, ...reporters, output], reportFile }
}

function readReport(file: string) {
  try {
    const { numPassedTests, numFailedTests, testResults }: JsonTestResults = JSON.parse(readFileSync(file, 'utf8'))
    const tests = testResults.flatMap(({ assertionResults }) => assertionResults)
    const flaky = tests.filter(({ status, failureMessages }) => status === 'passed' && failureMessages?.length)
    return { passed: numPassedTests, failed: numFailedTests, flaky }
  } catch {
    return null // The run ended before it wrote its report.
  }
}

function readProject(): Project {
  const files = git('ls-files', '--cached', '--others', '--exclude-standard').filter((file) => existsSync(file))
  return { files, read: (file) => readFileSync(file, 'utf8') }
}

function git(...gitArguments: string[]): string[] {
  return execFileSync('git', gitArguments, { encoding: 'utf8' }).split('\n').filter(Boolean)
}
