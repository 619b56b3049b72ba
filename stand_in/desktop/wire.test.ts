/*
 * Checks that messages survive the trip between the main process and a page: values are packed and
 * unpacked again, and long texts are cut and rejoined.
 */
import { expect, test } from 'vitest'
import { fromWire, joinSlices, nodeBase64, toSlices, toWire } from './wire'

test.each([
  { name: 'undefined properties are kept', value: { model: undefined, files: [undefined, null] } },
  { name: 'values that JSON lacks', value: [Number.NaN, Number.NEGATIVE_INFINITY, 12n, new Date(0)] },
  { name: 'nested collections', value: new Map([[{ id: 1 }, new Set([new Date(1)])]]) },
  { name: 'a view of a larger buffer', value: new Float32Array([1, 2, 3, 4]).subarray(1, 3) },
  { name: 'bytes', value: { chunk: new Uint8Array([0, 127, 255]) } },
])('$name', ({ value }) => {
  // The strict comparison also tells an undefined property from a missing one.
  expect(fromWire(toWire(value, nodeBase64), nodeBase64)).toStrictEqual(value)
})

test('sliced messages are joined again, also when cut inside a character', () => {
  const texts = ['a😀b+.😀', 'ab', '+']
  const received: string[] = []
  const receive = joinSlices((text) => received.push(text))
  // At two code units a slice, the first cut splits the first emoji. The "+" and "." within the
  // texts must not pass for slice markers.
  for (const slice of texts.flatMap((text) => toSlices(text, 2))) receive(slice)
  expect(received).toEqual(texts)
})

test('a function is refused, as between real processes', () => {
  expect(() => toWire({ onDone: () => {} }, nodeBase64)).toThrow('could not be cloned')
})
