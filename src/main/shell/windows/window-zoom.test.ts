/*
 * Checks both zoom policies against a fake window without Electron: the main window steps, bounds
 * and saves its level, while a small window returns to 100 %. The fake stores the listeners it is
 * given, so a test can reload, turn the wheel or press a key by calling them.
 */
import { expect, test } from 'vitest'
import type { Log } from '../../backend/logger'
import { followMainWindowZoom, keepAtActualSize } from './window-zoom'

const SILENT: Log = { debug() {}, info() {}, warn() {}, error() {} }

function zoomedWindow() {
  let level = 0
  const listeners = { load: () => {}, zoom: (_step: 'in' | 'out') => {} }
  let maySeeKey = (_key: { key: string; control: boolean; meta: boolean }) => true
  return {
    isolateZoom() {},
    level: () => level,
    setLevel: (next: number) => {
      level = next
    },
    limitPinchZoom: async () => {},
    onLoad: (listener: () => void) => {
      listeners.load = listener
    },
    onZoom: (listener: (step: 'in' | 'out') => void) => {
      listeners.zoom = listener
    },
    onKeyDown: (maySee: typeof maySeeKey) => {
      maySeeKey = maySee
    },
    reload: () => listeners.load(),
    turnWheel: (step: 'in' | 'out') => listeners.zoom(step),
    // Gives the listener's answer: true when the page may see the key.
    press: (key: string, control = true) => maySeeKey({ key, control, meta: false }),
  }
}

test('the main window keeps the level that the person chose, within bounds', () => {
  const window = zoomedWindow()
  const memory = {
    kept: 3.5 as number | undefined,
    get: () => memory.kept,
    set(level: number) {
      memory.kept = level
    },
  }
  const { step } = followMainWindowZoom(window, memory, SILENT)
  window.reload()
  expect(window.level()).toBe(3.5)
  window.turnWheel('in')
  // The first turn goes from 3.5 to 4. This one would reach 4.5, is clamped to 4, and changes
  // nothing.
  window.turnWheel('in')
  expect([window.level(), memory.kept]).toEqual([4, 4])
  step('reset')
  expect([window.level(), memory.kept]).toEqual([0, 0])
})

test('a level that cannot be saved is still applied', () => {
  const window = zoomedWindow()
  const full = () => {
    throw new Error('The disk is full')
  }
  // The level is applied before it is saved, and the error is caught and logged, so 0 - 0.5
  // stands.
  followMainWindowZoom(window, { get: () => undefined, set: full }, SILENT).step('out')
  expect(window.level()).toBe(-0.5)
})

test('a small window stays at its size, and its page never sees the zoom keys', () => {
  const window = zoomedWindow()
  keepAtActualSize(window, 'win32', SILENT)
  // Sets the level directly, past the policy, so that the wheel has something to undo.
  window.setLevel(2)
  window.turnWheel('in')
  expect(window.level()).toBe(0)
  // On Windows Ctrl makes a zoom shortcut: Ctrl with + or 0 is withheld, while Ctrl+C and a plain
  // 0 reach the page.
  expect([window.press('+'), window.press('0'), window.press('c'), window.press('0', false)]).toEqual([
    false,
    false,
    true,
    true,
  ])
})
