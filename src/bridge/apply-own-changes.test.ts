/*
 * Runs `applyOwnChanges` over a table of three-way merges. Each row gives a title, the value a
 * form began with, the value it would save, the value stored by then, and the expected result. The
 * rows go from plain records over lists with ids to lists that have to be told apart by content or
 * compared as a whole.
 */
import { expect, test } from 'vitest'
import { applyOwnChanges } from './apply-own-changes'

/**
 * The name defaults to the id, so `item('done', 'Finished')` is the same item as `item('done')`
 * with changed content.
 */
const item = (id: string, name = id) => ({ id, name })
const [open, review, done, late] = [item('open'), item('review'), item('done'), item('late')]

// In "a new order" the person moved `done` to the front, so the edited order leads. `late` exists
// only in the stored list, behind `open`, and is woven in there: done, open, late, review.
test.each([
  ['a form that changed nothing', { name: 'A', note: '' }, { name: 'A', note: '' }, { name: 'B', note: 'x' }, 'stored'],
  [
    'another field',
    { name: 'A', note: '' },
    { name: 'Z', note: '' },
    { name: 'A', note: 'x' },
    { name: 'Z', note: 'x' },
  ],
  ['the same field', { name: 'A' }, { name: 'Z' }, { name: 'B' }, { name: 'Z' }],
  ['a cleared field', { name: 'A', note: 'x' }, { name: 'A' }, { name: 'B', note: 'x' }, { name: 'B' }],
  [
    'an item that was added meanwhile',
    [open, done],
    [open, item('done', 'Finished')],
    [open, review, done],
    [open, review, item('done', 'Finished')],
  ],
  ['an item that both lists lack', [open, review, done], [open, done], [open, review, done, late], [open, done, late]],
  [
    'an item that was removed meanwhile',
    [open, review],
    [item('open', 'To do'), review],
    [open],
    [item('open', 'To do')],
  ],
  [
    'a renamed item that was removed meanwhile',
    [open, review],
    [open, item('review', 'Check')],
    [open],
    [open, item('review', 'Check')],
  ],
  ['a new order', [open, review, done], [done, open, review], [open, late, review, done], [done, open, late, review]],
  ['an added item', [open, done], [open, review, done], [late, open, done], [late, open, review, done]],
  ['words', ['a', 'b'], ['b', 'c'], ['a', 'b', 'd'], ['b', 'c', 'd']],
  [
    'files, which have no id',
    [{ name: 'A' }, { name: 'B', size: 1 }, { name: 'B', size: 1 }],
    [{ name: 'B', size: 1 }],
    [{ name: 'A' }, { size: 1, name: 'B' }, { size: 1, name: 'B' }, { name: 'C' }],
    [{ name: 'B', size: 1 }, { name: 'C' }],
  ],
  [
    'items that share an identity',
    [item('core', '#111'), item('core', '#222'), item('accent', '#333')],
    [item('core', '#222'), item('accent', '#333')],
    [item('core', '#111'), item('core', '#999'), item('accent', '#444')],
    [item('core', '#999'), item('accent', '#444')],
  ],
  ['a list without identities', [[1], [2]], [[1]], [[1], [2], [3]], [[1]]],
])('%s: only the person’s own changes reach the stored value', (_, opened, edited, stored, expected) => {
  // The word 'stored' in the last column stands for the row's own stored value. `toEqual` treats a
  // key that is undefined like an absent one.
  expect(applyOwnChanges<unknown>(opened, edited, stored)).toEqual(expected === 'stored' ? stored : expected)
})
