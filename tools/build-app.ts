import { createHash } from 'node:crypto'
import { existsSync, mkdirSync, readdirSync, readFileSync, rmSync, statSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { drawTrayPictures } from './package/draw-icon'
import { runProgram } from './run-program'

/** Inside `dist`, so that deleting the build deletes its stamp too. */
const BUILD_STAMP = 'dist/.built'
const SETTINGS = ['.env', '.env.local', 'package-lock.json', 'vite.config.ts', 'tools/package/draw-icon.ts']
const TRAY_FOLDER = 'dist/main/tray'

/** Builds the app's three bundles, unless the sources and settings are unchanged since the last build. */
export async function buildApp() {
  const wanted = fingerprint()
  if (existsSync(BUILD_STAMP) && readFileSync(BUILD_STAMP, 'utf8') === wanted) return
  console.log('Building…')
  rmSync(BUILD_STAMP, { force: true }) // An interrupted build must not pass for a finished one.
  const { ok, output } = await runProgram('vite', ['build', '--app', '--logLevel=warn'])
  if (!ok) throw new Error(`The build failed.\n${output}`)
  mkdirSync(TRAY_FOLDER, { recursive: true })
  for (const [name, png] of drawTrayPictures()) writeFileSync(join(TRAY_FOLDER, name), png)
  writeFileSync(BUILD_STAMP, wanted)
}

/** By time and size, because reading every file would take longer than the build. */
function fingerprint(): string {
  const sources = readdirSync('src', { recursive: true, encoding: 'utf8' }).map((file) => join('src', file))
  const files = [...sources, ...SETTINGS.filter((file) => existsSync(file))].sort()
  const stamps = files.map((file) => {
    const { mtimeMs, size } = statSync(file)
    return `${file} ${mtimeMs} ${size}`
  })
  const settings = Object.entries(process.env).filter(([name]) => name.startsWith('VEMRA_'))
  return createHash('sha256')
    .update(JSON.stringify([stamps, settings.sort()]))
    .digest('hex')
}
