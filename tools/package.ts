// npm run package: an installer of Vemra for the system that this runs on, in release/.
import { spawnSync } from 'node:child_process'
import { readFileSync, writeFileSync } from 'node:fs'
import { loadEnv } from 'vite'
import { buildApp } from './build-app'
import { drawIcon } from './package/draw-icon'
import { settingFaults } from './package/setting-faults'

if (process.platform !== 'darwin' && process.platform !== 'win32') {
  console.error('Vemra is packaged on macOS and Windows. Here, npm test packs it around a stand-in of Electron.')
  process.exit(1)
}
const settings = loadEnv('production', '.', 'VEMRA_') // As the build reads them.
const { dependencies = {} } = JSON.parse(readFileSync('package.json', 'utf8'))
const faults = settingFaults(settings, Object.keys(dependencies))
if (faults.length > 0) {
  console.error(`These settings would make an installer that can't work:\n${faults.join('\n')}`)
  process.exit(1)
}
if (!settings.VEMRA_RECORDER_URL) console.log("Without VEMRA_RECORDER_URL, this build can't record calls.")
process.env.VEMRA_PACKAGED = 'yes' // Leaves out the gallery.
await buildApp()
writeFileSync('dist/icon.png', drawIcon())
const { status } = spawnSync(process.execPath, ['node_modules/electron-builder/cli.js', '--publish=never'], {
  stdio: 'inherit',
})
process.exitCode = status ?? 1
