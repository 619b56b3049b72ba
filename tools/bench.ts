// npm run bench [-- filter …]: prints each figure beside its baseline, and writes them to out/bench.json.
// A filter is any part of a file's path under tools/bench.
import { mkdirSync, writeFileSync } from 'node:fs'
import type { Figure } from './bench/figure'
import { buildApp } from './build-app'
import { loadDomainFiles, matchesAny } from './load-domain-files'

/** Takes an hour, so that only its whole name starts it. */
const HOUR = 'shell/hour'

const filters = process.argv.slice(2)
const files = await loadDomainFiles<() => Promise<Figure[]>>('tools/bench', 'measure')
const benchmarks = files.filter(({ id }) => (id === HOUR ? filters.includes(id) : matchesAny(id, filters)))
if (benchmarks.length === 0) throw new Error(`No benchmark matches ${filters.join(' or ')}.`)

await buildApp()
const figures: Figure[] = []
// One at a time, or they would disturb each other.
for (const { id, exported: measure } of benchmarks) {
  console.log(`\n${id}`)
  try {
    const measured = await measure()
    figures.push(...measured)
    console.log(measured.map(format).join('\n'))
  } catch (error) {
    console.error(error)
    process.exitCode = 1
  }
}
mkdirSync('out', { recursive: true })
writeFileSync('out/bench.json', `${JSON.stringify(figures, null, 2)}\n`)

function format({ name, unit, value, baseline }: Figure): string {
  const inUnit = (amount: number) => `${amount.toLocaleString('en', { maximumSignificantDigits: 3 })} ${unit}`
  const ratio = baseline.value > 0 ? ` (${(value / baseline.value).toFixed(2)}×)` : ''
  return `  ${name.padEnd(44)}${inUnit(value).padStart(10)}   ${baseline.name}: ${inUnit(baseline.value)}${ratio}`
}
