/*
 * Runs electron-builder for real and looks into what it makes: the list of files in the archive
 * and the fuses in the program. Both tests go through pack, which supplies a small file in place
 * of Electron's program, and filesIn, which reads the archive's own list. They work on the built
 * app in dist and on the project's package.json, so a build has to come first and the working
 * directory must be the project's root.
 */
import { execFileSync } from 'node:child_process'
import { cpSync, mkdirSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join, resolve } from 'node:path'
import { afterAll, expect, test } from 'vitest'

const folder = mkdtempSync(join(tmpdir(), 'vemra-package-'))
afterAll(() => rmSync(folder, { recursive: true, force: true }))

// The sentinel by which packaging finds the fuses in Electron's program; each follows as "0" or "1".
const FUSES_SENTINEL = 'dL7pKGdnNz796PbbjQWNKmHXBZaB9tsX'
/**
 * The order counts: the name at each position is paired with the digit at the same position.
 */
const FUSES = [
  'runAsNode',
  'cookieEncryption',
  'nodeOptions',
  'inspect',
  'archiveChecked',
  'onlyFromArchive',
  'snapshotOfItsOwn',
  'filePrivileges',
]
/**
 * Seven of the eight digits are the opposite of what the first test expects, so it passes only if
 * packaging sets them. Only snapshotOfItsOwn is "0" before and after.
 */
const DEFAULT_FUSES = '10110001'

const APP = JSON.parse(readFileSync('package.json', 'utf8'))
const ELECTRON = APP.devDependencies.electron

/** Packaging needs Electron's program only to copy it and to set its fuses, so a file with fuses will do. */
function pack(project = '.') {
  const electron = join(folder, 'electron')
  mkdirSync(electron, { recursive: true })
  // Two bytes stand between the sentinel and the digits: a 1 and the number of fuses, here 8. The
  // reading below skips them.
  const fuses = [FUSES_SENTINEL, String.fromCharCode(1, DEFAULT_FUSES.length), DEFAULT_FUSES]
  writeFileSync(join(electron, 'electron'), fuses.join(''))
  // A new folder for each call keeps the two packages apart.
  const output = mkdtempSync(join(folder, 'release-'))
  const settings = [`-c.electronDist=${electron}`, `-c.electronVersion=${ELECTRON}`, `-c.directories.output=${output}`]
  // Made absolute here, because the child process runs in the folder of the project, which may
  // have no electron-builder.
  const packing = [resolve('node_modules/electron-builder/cli.js'), '--dir', '--linux', ...settings]
  // Throws when packing fails or takes over 150 seconds, which fails the test that called it.
  execFileSync(process.execPath, packing, { cwd: project, timeout: 150_000, stdio: 'pipe' })
  return join(output, 'linux-unpacked')
}

/** An archive begins with four numbers, the last of them the length of the list of files that follows. */
function filesIn(archive: string): string[] {
  const bytes = readFileSync(archive)
  // The length is in bytes 12 to 15 and the list starts at 16, so a length of 500 means bytes 16
  // to 515.
  const list = JSON.parse(bytes.subarray(16, 16 + bytes.readUInt32LE(12)).toString())
  // An entry with "files" is a folder and is walked with its name added to the path: dist, main
  // and main.js become "dist/main/main.js".
  const walk = (entries: object, path: string): string[] =>
    Object.entries(entries).flatMap(([name, { files }]) => (files ? walk(files, `${path}${name}/`) : path + name))
  return walk(list.files, '')
}

test('a package holds the built app and nothing else, and its fuses are hardened', () => {
  const app = pack()
  const files = filesIn(join(app, 'resources/app.asar'))
  expect(files).toEqual(expect.arrayContaining(['dist/main/main.js', 'dist/preload/preload.cjs', 'package.json']))
  expect(files).toContain('dist/main/tray/idleTemplate@2x.png')
  expect(files).toEqual(expect.arrayContaining(['dist/main/licenses.md', 'dist/renderer/licenses.md']))
  const fonts = Object.keys(APP.devDependencies).filter((name) => name.startsWith('@fontsource'))
  const licenses = readFileSync('dist/renderer/licenses.md', 'utf8')
  expect(fonts.filter((font) => !licenses.includes(font))).toEqual([])
  // The checks above find what must be there; this one finds whatever lies outside the three built
  // folders and package.json.
  expect(files.filter((file) => !/^dist\/(main|preload|renderer)\/|^package\.json$/.test(file))).toEqual([])

  // In latin1 each byte is one character, so positions in the text are positions in the file.
  const program = readFileSync(join(app, 'vemra-desktop'), 'latin1')
  const fuses = program.slice(program.indexOf(FUSES_SENTINEL) + FUSES_SENTINEL.length + 2)
  expect(Object.fromEntries(FUSES.map((name, at) => [name, fuses[at]]))).toEqual({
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

test('a package under "dependencies" is packed, too', () => {
  const project = join(folder, 'project')
  const write = (file: string, content: object) => writeFileSync(join(project, file), JSON.stringify(content))
  // Comes before the writes, since writeFileSync makes no folders.
  mkdirSync(join(project, 'node_modules/sdk'), { recursive: true })
  cpSync('electron-builder.yml', join(project, 'electron-builder.yml'))
  cpSync('dist/main/main.js', join(project, 'dist/main/main.js'))
  write('package.json', { ...APP, dependencies: { sdk: '1.0.0' } })
  write('node_modules/sdk/package.json', { name: 'sdk', version: '1.0.0' })
  expect(filesIn(join(pack(project), 'resources/app.asar'))).toContain('node_modules/sdk/package.json')
})
