import { execFileSync } from 'node:child_process'
import { mkdirSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, expect, test } from 'vitest'

const folder = mkdtempSync(join(tmpdir(), 'vemra-package-'))
afterAll(() => rmSync(folder, { recursive: true, force: true }))

// The mark by which packaging finds the switches in Electron's program; each follows as "0" or "1".
const SWITCHES_MARK = 'dL7pKGdnNz796PbbjQWNKmHXBZaB9tsX'
const SWITCHES = [
  'runAsNode',
  'cookieEncryption',
  'nodeOptions',
  'inspect',
  'archiveChecked',
  'onlyFromArchive',
  'snapshotOfItsOwn',
  'filePrivileges',
]
const ELECTRONS_OWN = '10110001'

/** Packaging needs Electron's program only to copy it and to set its switches, so a file with switches will do. */
function pack() {
  const electron = join(folder, 'electron')
  mkdirSync(electron)
  const switches = [SWITCHES_MARK, String.fromCharCode(1, ELECTRONS_OWN.length), ELECTRONS_OWN]
  writeFileSync(join(electron, 'electron'), switches.join(''))
  const settings = [`-c.electronDist=${electron}`, `-c.directories.output=${folder}`]
  const packing = ['node_modules/electron-builder/cli.js', '--dir', '--linux', ...settings]
  execFileSync(process.execPath, packing, { timeout: 150_000, stdio: 'pipe' })
  return join(folder, 'linux-unpacked')
}

/** An archive begins with four numbers, the last of them the length of the list of files that follows. */
function filesIn(archive: string): string[] {
  const bytes = readFileSync(archive)
  const list = JSON.parse(bytes.subarray(16, 16 + bytes.readUInt32LE(12)).toString())
  const walk = (entries: object, path: string): string[] =>
    Object.entries(entries).flatMap(([name, { files }]) => (files ? walk(files, `${path}${name}/`) : path + name))
  return walk(list.files, '')
}

test('a package holds the built app and nothing else, and its program takes orders from nobody', () => {
  const app = pack()
  const files = filesIn(join(app, 'resources/app.asar'))
  expect(files).toEqual(expect.arrayContaining(['dist/main/main.js', 'dist/preload/preload.cjs', 'package.json']))
  expect(files.filter((file) => !/^dist\/(main|preload|renderer)\/|^package\.json$/.test(file))).toEqual([])

  const program = readFileSync(join(app, 'vemra-desktop'), 'latin1')
  const switches = program.slice(program.indexOf(SWITCHES_MARK) + SWITCHES_MARK.length + 2)
  expect(Object.fromEntries(SWITCHES.map((name, at) => [name, switches[at]]))).toEqual({
    runAsNode: '0',
    cookieEncryption: '1',
    nodeOptions: '0',
    inspect: '0',
    archiveChecked: '1',
    onlyFromArchive: '1',
    snapshotOfItsOwn: '0',
    filePrivileges: '0',
  })
})
