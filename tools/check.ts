// npm test: everything that must hold before a change lands. What doesn't depend on another step runs beside it.
import { mkdirSync, readFileSync, rmSync } from 'node:fs'
import { BUILD_STAMP } from './build-app'
import { runProgram } from './run-program'

type Step = {
  readonly name: string
  readonly command: readonly [program: string, ...programArguments: string[]]
  readonly limitSeconds: number
  /** Where the step writes how many tests it ran. A step without tests counts as one. */
  readonly counts?: string
}

const COUNTS_FOLDER = 'out/check'

const AT_ONCE: readonly Step[] = [
  { name: 'types', command: ['tsc'], limitSeconds: 60 },
  { name: 'lint and format', command: ['biome', 'check', '--error-on-warnings', '.'], limitSeconds: 60 },
  { name: 'dead code', command: ['knip', '--no-progress'], limitSeconds: 60 },
  testStep('unit tests', [], 180),
]
const BUILD: Step = { name: 'build', command: ['vite', 'build', '--app', '--logLevel=warn'], limitSeconds: 60 }
const JOURNEYS = testStep('journeys in the browser', ['--config=tests/journeys/vitest.config.ts'], 600)

process.on('SIGINT', () => process.exit(130)) // Takes the steps along.
rmSync(COUNTS_FOLDER, { recursive: true, force: true })
mkdirSync(COUNTS_FOLDER, { recursive: true })

const total = { passed: 0, failed: 0 }
await Promise.all([...AT_ONCE.map(take), takeJourneys()])
console.log(`\n${total.passed} passed, ${total.failed} failed`)
process.exit(total.failed > 0 ? 1 : 0)

async function takeJourneys() {
  rmSync(BUILD_STAMP, { force: true })
  if (!(await take(BUILD))) return console.log('✗ journeys in the browser: nothing was built to travel through')
  if (process.platform === 'linux') await take(JOURNEYS)
  else console.log('- journeys in the browser: only on Debian, where the desktop host runs')
}

async function take({ name, command: [program, ...programArguments], limitSeconds, counts }: Step): Promise<boolean> {
  const { ok, output, seconds } = await runProgram(program, programArguments, limitSeconds)
  const { passed, failed } = (counts && readCounts(counts)) || { passed: ok ? 1 : 0, failed: 0 }
  total.passed += passed
  total.failed += ok ? 0 : Math.max(failed, 1) // A file that doesn't even load holds no test that could fail.
  console.log(`${ok ? '✓' : '✗'} ${name}${counts ? `: ${passed} passed` : ''} (${seconds.toFixed(1)} s)`)
  if (!ok) console.log(`\n${output.trim()}\n`)
  return ok
}

function testStep(name: string, vitestArguments: readonly string[], limitSeconds: number): Step {
  const counts = `${COUNTS_FOLDER}/${name.replaceAll(' ', '-')}.json`
  const reporters = ['--reporter=dot', '--reporter=json', `--outputFile.json=${counts}`]
  return { name, command: ['vitest', 'run', ...vitestArguments, ...reporters], limitSeconds, counts }
}

function readCounts(file: string) {
  try {
    const { numPassedTests, numFailedTests } = JSON.parse(readFileSync(file, 'utf8'))
    return { passed: Number(numPassedTests), failed: Number(numFailedTests) }
  } catch {
    return null // The run ended before it could count.
  }
}
