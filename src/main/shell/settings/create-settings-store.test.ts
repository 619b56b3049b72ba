/*
 * Tests the settings store on real files, in a temporary folder for each test. `storeOver` writes
 * the starting content; each call of its `open` builds a new store over the same file, which
 * stands for a restart, and `saved` reads what is on disk. Log events are gathered by name, so a
 * test can also show that nothing was logged.
 */
import { mkdirSync, mkdtempSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, onTestFinished, test } from 'vitest'
import { fakeScanner } from '../../../../tests/fake-scanner'
import type { Log } from '../../backend/logger'
import { createSettingsStore } from './create-settings-store'

function storeOver(content: string | null) {
  const folder = mkdtempSync(join(tmpdir(), 'vemra-settings-'))
  onTestFinished(() => rmSync(folder, { recursive: true }))
  const filePath = join(folder, 'settings.json')
  if (content !== null) writeFileSync(filePath, content)
  const logged: string[] = []
  const note = (event: string) => void logged.push(event)
  const log: Log = { debug: note, info: note, warn: note, error: note }
  // The fixed clock makes the name of a file that is set aside predictable.
  const open = () => createSettingsStore({ filePath, log, now: () => 1234 })
  return { folder, filePath, logged, open, saved: () => JSON.parse(readFileSync(filePath, 'utf8')) }
}

test('a change outlives a restart', () => {
  const { open, logged } = storeOver(null)
  expect(open().get()).toMatchObject({ theme: 'system', recordVideo: true, nightUpdate: false })
  open().setTheme('dark')
  expect(open().get().theme).toBe('dark')
  // A missing file is an ordinary first start, so it leaves no warning.
  expect(logged).toEqual([])
})

test('drops only an invalid value, and keeps the keys of newer versions', () => {
  const { open, saved, logged } = storeOver('{"theme":"sepia","zoomLevel":1,"fromTheFuture":{"kept":true}}')
  const store = open()
  expect(store.get()).toMatchObject({ theme: 'system', zoomLevel: 1 })
  store.setNightUpdate(true)
  // No default is written: the theme that `get` answered is absent here, and so is the dropped
  // "sepia".
  expect(saved()).toEqual({ zoomLevel: 1, nightUpdate: true, fromTheFuture: { kept: true } })
  expect(logged).toEqual(['settings.value_dropped'])
})

// Cut-off JSON, valid JSON of the wrong shape and an empty file all take the same way out.
test.each(['{"theme":"da', '[]', ''])('a file that holds %j is set aside, not written over', (content) => {
  const { open, folder, logged } = storeOver(content)
  open().setTheme('dark')
  expect(readdirSync(folder).sort()).toEqual(['settings.json', 'settings.json.unreadable-1234'])
  expect(readFileSync(join(folder, 'settings.json.unreadable-1234'), 'utf8')).toBe(content)
  expect(logged).toEqual(['settings.unreadable'])
})

test('settings that another program holds are waited for, and read before they are written', () => {
  const { open, saved, filePath } = storeOver('{"theme":"dark","openAtLogin":true}')
  const scanner = fakeScanner(filePath)
  // This hold ends within the time that the store waits at its start, as the dark theme below
  // shows.
  scanner.hold(4)
  expect(open().get().theme).toBe('dark')

  scanner.hold()
  const store = open()
  expect(store.get()).toMatchObject({ theme: 'system', openAtLogin: false })
  expect(() => store.setNightUpdate(true)).toThrow('The settings could not be saved: ')
  scanner.release()
  store.setNightUpdate(true)
  expect(saved()).toEqual({ theme: 'dark', openAtLogin: true, nightUpdate: true })
  expect(store.get()).toMatchObject(saved())
})

test('a change that cannot be saved throws, and notifies no listener', () => {
  const { open, filePath } = storeOver(null)
  const store = open()
  mkdirSync(`${filePath}.tmp`) // A folder stands where the new file is written first.
  const heard: string[] = []
  store.onChanged(({ theme }) => heard.push(theme))
  // The write fails before memory is updated, so the old theme stays and the listener hears
  // nothing.
  expect(() => store.setTheme('dark')).toThrow('The settings could not be saved: ')
  expect([store.get().theme, heard]).toEqual(['system', []])
})
