/*
 * Checks the frame options for each platform and release, and the repainting after a change of
 * theme. The options come from a pure function, so plain values are enough. For the repainting, a
 * fake window logs its calls in order, and a set of listeners stands in for the theme, which also
 * shows whether stopping unsubscribes.
 */
import { expect, test } from 'vitest'
import { followThemeForFrame, mainWindowFrame, type System } from './main-window-frame'

const MICA = 'mica'

// A Mac release that can't be read counts as 25, hence x = 6, whereas an unreadable Windows build
// counts as 0 and gets the solid colour. Build 22000 is below 22621, so it has no Mica either.
test.each([
  ['darwin', '24.6.0', { trafficLightPosition: { x: 10, y: 16 } }],
  ['darwin', '25.0.0', { trafficLightPosition: { x: 6, y: 16 } }],
  ['darwin', 'unreadable', { trafficLightPosition: { x: 6, y: 16 } }],
  ['darwin', '', { trafficLightPosition: { x: 6, y: 16 } }],
  ['win32', '10.0.22000', { backgroundColor: '#0a0b0a' }],
  ['win32', '10.0.22621', { backgroundMaterial: MICA, backgroundColor: '#00000000' }],
  ['win32', 'unreadable', { backgroundColor: '#0a0b0a' }],
  ['linux', '6.1.0', { backgroundColor: '#0a0b0a' }],
] as const)('the dark frame on %s %s', (platform, osRelease, expected) => {
  expect(mainWindowFrame({ platform, osRelease }, true)).toMatchObject(expected)
})

// The order matters: the symbols are painted before the ground. With Mica the ground is left
// alone, and on a Mac nothing is even subscribed.
test.each([
  { system: { platform: 'win32', osRelease: '10.0.22000' }, painted: ['symbol #122219', 'ground #f5f6f5'] },
  { system: { platform: 'win32', osRelease: '10.0.22621' }, painted: ['symbol #122219'] },
  { system: { platform: 'darwin', osRelease: '25.0.0' }, painted: [] },
] satisfies { system: System; painted: string[] }[])(
  'a change to the light theme repaints $system.platform $system.osRelease',
  ({ system, painted }) => {
    const seen: string[] = []
    const window = {
      setTitleBarOverlay: ({ symbolColor }: { symbolColor: string }) => void seen.push(`symbol ${symbolColor}`),
      setBackgroundColor: (color: string) => void seen.push(`ground ${color}`),
    }
    const listeners = new Set<() => void>()
    const onUpdated = (listener: () => void) => {
      listeners.add(listener)
      return () => void listeners.delete(listener)
    }
    const stop = followThemeForFrame(window, { isDark: () => false, onUpdated }, system)
    for (const changed of listeners) changed()
    stop()
    expect([seen, listeners.size]).toEqual([painted, 0])
  },
)
