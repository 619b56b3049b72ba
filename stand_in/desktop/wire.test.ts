import { expect, test } from 'vitest'
import { fromWire, nodeBase64, toWire } from './wire'

test.each([
  { name: 'absent entries stay entries', value: { model: undefined, files: [undefined, null] } },
  { name: 'what JSON has no word for', value: [Number.NaN, Number.NEGATIVE_INFINITY, 12n, new Date(0)] },
  { name: 'collections in collections', value: new Map([[{ id: 1 }, new Set([new Date(1)])]]) },
  { name: 'a view of a larger buffer', value: new Float32Array([1, 2, 3, 4]).subarray(1, 3) },
  { name: 'bytes', value: { chunk: new Uint8Array([0, 127, 255]) } },
])('$name', ({ value }) => {
  expect(fromWire(toWire(value, nodeBase64), nodeBase64)).toStrictEqual(value)
})

test('a function is refused, as between real processes', () => {
  expect(() => toWire({ onDone: () => {} }, nodeBase64)).toThrow('could not be cloned')
})
