// npm run bench: what the app costs, each figure beside the least that it could be here and now.
import { startPlatform } from '../stand_in/platform/start-platform'
import { measureBridge } from './bench/bridge'
import type { Figure } from './bench/figure'
import { measureMoves } from './bench/moves'
import { measurePageSize } from './bench/page-size'
import { measureRecording } from './bench/recording'
import { measureRequest } from './bench/request'
import { measureScroll } from './bench/scroll'
import { measureStart } from './bench/start'
import { buildApp } from './build-app'

await buildApp()
const platform = await startPlatform()
try {
  const figures = [
    ...(await measureStart(platform.env)), // One after another: they would disturb each other.
    ...(await measureBridge(platform.env)),
    ...(await measureRequest()),
    ...(await measureMoves()),
    ...(await measureRecording()),
    ...(await measurePageSize()),
    ...(await measureScroll()),
  ]
  console.log(['', ...figures.map(line)].join('\n'))
} finally {
  await platform.stop()
}

function line({ name, unit, measured, baseline }: Figure): string {
  const inUnit = (value: number) => `${value.toLocaleString('en', { maximumSignificantDigits: 3 })} ${unit}`
  return `${name.padEnd(30)}${inUnit(measured).padStart(10)}   ${baseline.name}: ${inUnit(baseline.measured)}`
}
