import { expect, test } from 'vitest'
import { type FieldConfig, readFieldOptions } from './field-config'
import { decimalCount } from './field-numbers'
import { buildValueSchema, validateFieldValue } from './field-value-rules'
import {
  canonicalFileValue,
  readFilesValue,
  readMoneyValue,
  readNumberValue,
  readPersonValue,
  readStringArrayValue,
  readStringValue,
  readUrlValue,
  UNREADABLE,
  unwrapLegacyFieldValue,
} from './field-values'

const OPTIONS = [{ value: 'a', label: 'A' }, { value: 'a', label: 'Repeated' }, { value: 'no label' }]
const HTTPS = 'https://x.test/brief%20one.pdf'

test.each<[type: string, config: object, value: unknown, refusal: string | null]>([
  ['text', { maxLength: 2 }, '😀', null],
  ['text', { maxLength: 2 }, '😀.', 'Must be at most 2 characters.'],
  ['number', { precision: 0 }, 3.0, null],
  ['number', { precision: 0 }, 3.5, 'Must be a whole number.'],
  ['number', { precision: 2 }, 0.125, 'Use at most 2 decimal places.'],
  ['number', {}, 0.1234567, 'Use at most 6 decimal places.'],
  ['number', { min: 0, max: 10 }, 10, null],
  ['number', { min: 0, max: 10 }, -1, 'Must be at least 0.'],
  ['number', { min: 0, max: 10 }, 11, 'Must be at most 10.'],
  ['number', {}, Number.POSITIVE_INFINITY, 'Enter a number.'],
  ['text', {}, 'x'.repeat(256), null],
  ['text', {}, 'x'.repeat(257), 'Must be at most 256 characters.'],
  ['long_text', {}, 'x'.repeat(8000), null],
  ['labels', { options: OPTIONS }, Array(20).fill('a'), null],
  ['labels', { options: OPTIONS }, Array(21).fill('a'), 'at most 20'],
  ['labels', { options: OPTIONS }, ['gone'], 'isn’t an option'],
  ['dropdown', { options: OPTIONS }, 'no label', 'Pick one of this field’s options.'],
  ['dropdown', { options: OPTIONS }, null, null],
  ['date', {}, '2026-02-30', 'Enter a valid date.'],
  ['date', {}, '2026-02-28T10:00:00.000Z', null],
  ['money', {}, { amount: 5, currency: 'EUR' }, 'Currency must be USD.'],
  ['money', { currency: 'EUR' }, { amount: 5, currency: 'EUR' }, null],
  ['money', {}, { amount: 5, currency: 'USD', note: '' }, 'Unrecognized key'],
  ['url', {}, { url: 'abc-42' }, 'must be an http:// or https:// URL'],
  ['url', {}, { url: 'javascript:alert(1)' }, 'must be an http:// or https:// URL'],
  ['person', {}, 'somebody', 'Invalid'],
  ['files', {}, [{ url: 'HTTPS://x.test', name: 'A' }], 'must be an https:// URL'],
  ['files', {}, [{ url: HTTPS, name: 'A', size: 1.5 }], 'Invalid'],
  ['formula', {}, 'x', 'can’t be changed here'],
])('a %s field with %j: %j', (type, config, value, refusal) => {
  expect(validateFieldValue({ type, config: { ...config } }, value)).toEqual(
    refusal && expect.stringContaining(refusal),
  )
})

test('the id of a Linear issue is stored in capitals', () => {
  expect(buildValueSchema('url', { linear: true })?.parse({ url: 'abc-42' })).toEqual({ url: 'ABC-42' })
})

test.each([
  [2.5, 1],
  [1e-7, 7],
  [1.5e-7, 8],
  [1e21, 0],
  [0.1 + 0.2, 17],
])('%d has %d decimal places', (value, count) => {
  expect(decimalCount(value)).toBe(count)
})

type Reader = (field: { type: string; config: FieldConfig }, raw: unknown) => unknown
const FILE = { url: HTTPS, name: 'brief one.pdf' }
const OLD_FILES = [{ url: HTTPS, sizeBytes: 12.5 }, { url: 'http://x.test', name: 'A' }, 'text', { name: 'No link' }]

test.each<[read: Reader, type: string, raw: unknown, value: unknown]>([
  [readStringValue, 'date', { iso: '2026-03-01' }, '2026-03-01'],
  [readStringValue, 'text', { url: HTTPS, label: 'Brief' }, HTTPS],
  [readStringValue, 'text', { url: 'javascript:alert(1)' }, UNREADABLE],
  [readStringValue, 'text', { iso: '2026-03-01' }, UNREADABLE],
  [readStringValue, 'location', { url: HTTPS }, UNREADABLE],
  [readStringValue, 'dropdown', undefined, null],
  [readNumberValue, 'number', '5', UNREADABLE],
  [readPersonValue, 'person', { id: 'u' }, UNREADABLE],
  [readStringArrayValue, 'labels', { optionIds: ['b', 7, 'a'] }, ['b', 'a']],
  [readFilesValue, 'files', { files: OLD_FILES }, [FILE]],
  [readFilesValue, 'files', [FILE, { name: 'No link' }], UNREADABLE],
  [readMoneyValue, 'money', 5, { amount: 5, currency: 'USD' }],
  [readMoneyValue, 'money', { amount: '5', currency: 'USD' }, UNREADABLE],
  [readUrlValue, 'url', HTTPS, UNREADABLE],
  [readUrlValue, 'url', { url: 'abc-42' }, UNREADABLE],
  [readUrlValue, 'url', { url: HTTPS, label: '' }, { url: HTTPS }],
])('%o of a %s field reads %j', (read, type, raw, value) => {
  expect(read({ type, config: {} }, raw)).toEqual(value === UNREADABLE ? value : { value, error: null })
})

test('options and old values of other shapes cost themselves alone', () => {
  expect(readFieldOptions({ config: { options: OPTIONS } })).toEqual([{ value: 'a', label: 'A' }])
  expect(unwrapLegacyFieldValue('money', { optionId: 'a' })).toEqual({ optionId: 'a' })
})

test('a file keeps only what can be stored', () => {
  expect(canonicalFileValue({ url: 'HTTPS://x.test/a' })).toBeNull()
  expect(canonicalFileValue({ url: 'https://x.test/', name: ' ', size: -1, mimeType: ' ' })).toEqual({
    url: 'https://x.test/',
    name: 'file',
  })
})
