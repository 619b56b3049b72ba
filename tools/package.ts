// npm run package: an installer of Vemra for the system that this runs on, in release/.
import { spawnSync } from 'node:child_process'
import { writeFileSync } from 'node:fs'
import { buildApp } from './build-app'
import { drawIcon } from './package/draw-icon'

if (process.platform !== 'darwin' && process.platform !== 'win32') {
  console.error('Vemra is packaged on macOS and Windows. Here, npm test packs it around a stand-in of Electron.')
  process.exit(1)
}
process.env.VEMRA_PACKAGED = 'yes' // Leaves out the gallery.
await buildApp()
writeFileSync('dist/icon.png', drawIcon())
const { status } = spawnSync(process.execPath, ['node_modules/electron-builder/cli.js', '--publish=never'], {
  stdio: 'inherit',
})
process.exitCode = status ?? 1
