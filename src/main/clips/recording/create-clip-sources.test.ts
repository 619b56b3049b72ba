/*
 * Checks which windows `createClipSources` lists and which screen or window it resolves, against a
 * made-up host. The shared `sources` is built once from `host`; the last test swaps in its own
 * `getSources`. Expected values follow from the fake pixels, sizes and ids below.
 */
import type { DesktopCapturerSource, NativeImage, Size } from 'electron'
import { expect, test } from 'vitest'
import { createClipSources } from './create-clip-sources'

/** Its PNG spells its size. */
function image(pixel: number[], size: Size = { width: 128, height: 64 }): NativeImage {
  return {
    isEmpty: () => false,
    getSize: () => size,
    toBitmap: () => Buffer.from(pixel),
    toJPEG: () => Buffer.from('picture'),
    toPNG: () => Buffer.from(`${size.width}x${size.height}`),
    resize: (resized: Size) => image(pixel, resized),
  } as unknown as NativeImage // It has all that the sources use.
}

/**
 * The default pixel counts as a picture: its brightest channel is 200 and its alpha isn't 0.
 * `display_id` repeats `id`, so screens can be found by it.
 */
function source(id: string, name: string, pixel = [0, 0, 200, 1]): DesktopCapturerSource {
  return { id, name, display_id: id, thumbnail: image(pixel), appIcon: image(pixel) }
}

/**
 * `window:7:1` is listed and `window:7:0` is the app's own: both shorten to `window:7`, so the
 * listed one must be left out.
 */
const host = {
  getSources: async (kind: string) =>
    kind === 'screen'
      ? [source('1', 'Left'), source('2', 'Right')]
      : [
          source('window:7:1', 'Vemra'),
          source('untitled', '  '),
          source('plan', 'Plan'),
          source('black', 'Film', [5, 5, 5, 255]),
          source('clear', 'Glass', [255, 255, 255, 0]),
        ],
  ownWindowIds: () => ['window:7:0'],
  appNames: async () => new Map([['plan', 'Preview']]),
  currentDisplayId: () => '2',
}
const sources = createClipSources(host)

test('lists other apps’ titled windows, without blank previews and with small icons', async () => {
  // The array must match in length, so an own or untitled window would fail here. Icons shrink
  // from 128x64 by 64 / 128 to 64x32.
  expect(await sources.listWindows()).toMatchObject([
    { id: 'plan', app: 'Preview', preview: expect.any(String), icon: `data:image/png;base64,${btoa('64x32')}` },
    { id: 'black', app: null, preview: null },
    { id: 'clear', preview: null },
  ])
})

test('resolves the screen that the person is on, and none of the app’s own windows', async () => {
  expect(await sources.resolve({ kind: 'screen' })).toEqual({ kind: 'screen', id: '2', name: 'Right' })
  expect(await sources.resolve({ kind: 'window', windowId: 'window:7:1' })).toBeNull()
  // Two screens have the ids 1 and 2, so display 3 matches neither.
  expect(await sources.screenOf(3)).toBeNull()
})

test.each([
  [['only'], 'only'],
  [['left', 'right'], undefined],
])('without display ids, an area among the screens %j lies on %s', async (ids, expected) => {
  const getSources = async () => ids.map((id) => ({ ...source(id, 'Screen'), display_id: '' }))
  expect((await createClipSources({ ...host, getSources }).screenOf(3))?.id).toBe(expected)
})
