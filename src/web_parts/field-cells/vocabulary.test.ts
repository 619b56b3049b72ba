/*
 * Pins down the rules for statuses and option values as plain input and output, without rendering
 * anything. The first tests cover the tint, tone, order, ending and wording of statuses, the later
 * ones the colours, values and labels of options.
 */
import { expect, test } from 'vitest'
import { addOptionFromLabel, MAX_VALUE_LEN, nearestPresetForColor, uniqueValue } from './option-values'
import {
  humanizeStatusKey,
  isTerminalStatus,
  reorderedStatusKeys,
  resolveStatusTint,
  sentenceCaseLabel,
  statusOptionsFor,
  statusToneFor,
} from './status-vocabulary'

const SHIPPED = { key: 'done', label: 'Shipped', color: '#123456' }
const HELD = { key: 'qa_hold', label: 'QA hold', color: '' }

test('a list’s own colour and label win, a strange key shows in capitals, and no colour is that of "open"', () => {
  expect(resolveStatusTint('done', [SHIPPED])).toEqual({
    tint: '#123456',
    label: 'Shipped',
    resolvedFromOverride: true,
  })
  expect(resolveStatusTint('qa_hold')).toEqual({ tint: '#71717a', label: 'QA_HOLD', resolvedFromOverride: false })
  // A column with a blank colour gets the same grey as a key that no column describes.
  expect(resolveStatusTint('qa_hold', [HELD]).tint).toBe('#71717a')
})

// The key `done` stays green even in a red, while a custom key gets its tone from the colour. A
// blank colour means slate, an unfamiliar one no tone.
test.each([
  { key: 'done', color: '#b42318', tone: 'green' },
  { key: 'custom', color: '#4C6B52', tone: 'leaf' },
  { key: 'custom', color: '', tone: 'slate' },
  { key: 'custom', color: '#00ff00', tone: undefined },
])('the status "$key" coloured "$color" has the tone $tone', ({ key, color, tone }) => {
  expect(statusToneFor(key, [{ key, label: key, color }])).toBe(tone)
})

test('a picker offers the list’s statuses once, then the canonical ones, then the task’s own', () => {
  const columns = ['x', 'open', 'x'].map((key) => ({ key, label: key, color: '' }))
  const canonical = ['in_progress', 'needs_revision', 'needs_scheduling', 'done', 'cancelled']
  // Neither `open`, which the list has, nor `done`, which is canonical, appears a second time.
  expect(statusOptionsFor(columns, 'done')).toEqual(['x', 'open', ...canonical])
  expect(statusOptionsFor([], 'legacy').at(-1)).toBe('legacy')
  // An empty status adds no option of its own, which leaves the six canonical ones.
  expect(statusOptionsFor([], '')).toHaveLength(6)
})

test('a move among the shown statuses leaves the hidden ones in their places', () => {
  const all = ['a', 'b', 'c', 'd', 'e']
  // Among the shown b, d, e, moving e to b gives e, b, d. These fill the second, fourth and fifth
  // places, while a and c stay.
  expect(reorderedStatusKeys(all, ['b', 'd', 'e'], 'e', 'b')).toEqual(['a', 'e', 'c', 'b', 'd'])
  expect(reorderedStatusKeys(all, all, 'b', 'b')).toBeNull()
  // Null means nothing to save: here `a` isn't among the shown keys, above the key is moved onto
  // itself.
  expect(reorderedStatusKeys(all, ['b', 'd'], 'a', 'b')).toBeNull()
})

test('a list decides by the category whether a status ends the task', () => {
  const reopened = { key: 'cancelled', label: 'On hold', color: '', category: 'open' }
  // Without columns the key itself decides; a column of the category `open` overrules it.
  expect([isTerminalStatus('cancelled'), isTerminalStatus('cancelled', [reopened])]).toEqual([true, false])
})

test.each([
  ['IN PROGRESS', 'In progress'],
  ['2. QA / UI REVIEW', '2. QA / UI review'],
  ['In Progress', 'In Progress'],
  ['done', 'done'],
  ['123', '123'],
  ['', ''],
])('the label "%s" reads "%s"', (label, expected) => {
  expect(sentenceCaseLabel(label)).toBe(expected)
})

test('a key without a label becomes readable', () => {
  // `needs_revision` has a fixed name, other keys are built from their words.
  expect(['needs_revision', 'client_qa-hold'].map(humanizeStatusKey)).toEqual(['Review', 'Client QA hold'])
})

test.each([
  ['#000000', 'green'],
  ['#ffffff', 'purple'],
  ['#FF0000', 'red'],
  ['red', undefined],
  [null, undefined],
])('the label colour nearest to %s is %s', (color, key) => {
  expect(nearestPresetForColor(color)?.key).toBe(key)
})

test('a new value is taken by no other option, and never too long', () => {
  expect(uniqueValue('stage', new Set(['stage', 'stage_2']))).toBe('stage_3')
  expect(uniqueValue('', new Set(['option']))).toBe('option_2')
  const long = 'x'.repeat(MAX_VALUE_LEN)
  // The text is one character too long, and cut to the limit it is taken. Two more characters go
  // to make room for `_2`.
  expect(uniqueValue(`${long}y`, new Set([long]))).toBe(`${'x'.repeat(MAX_VALUE_LEN - 2)}_2`)
})

test('a typed label means the option that has it, or a new one', () => {
  const options = [{ value: 'ready', label: 'Ready' }]
  expect(addOptionFromLabel(options, ' READY ')).toEqual({ options, option: options[0], isNew: false })
  const decomposed = { value: 'cafe', label: 'Cafe\u0301' }
  // The same é is written as one code point and as two. `toBe` demands the existing option itself,
  // not a copy.
  expect(addOptionFromLabel([decomposed], 'Caf\u00e9').option).toBe(decomposed)
  const added = { value: 'on_hold', label: 'On hold' }
  expect(addOptionFromLabel(options, 'On  hold')).toEqual({ options: [...options, added], option: added, isNew: true })
})
