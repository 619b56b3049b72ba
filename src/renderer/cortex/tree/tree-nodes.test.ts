/*
 * Checks the lists that are derived from a tree: their order, what they leave out, and that a
 * repeated node shows once.
 */
import { expect, test } from 'vitest'
import { SAMPLE_TREE, scope } from './sample-tree'
import { documents, pinnedRows, railRows, recentDocuments } from './tree-nodes'

const names = (nodes: readonly { name: string }[]) => nodes.map(({ name }) => name)

test('clients are gathered from the top and from every space, once each', () => {
  // The second Harbour Hall has the same key, so the first stays, with its 3 children; Museum adds
  // 0.
  const more = [scope('client', 'Museum', []), scope('space', 'Sales', [scope('client', 'Harbour Hall', [])])]
  const { clients, clientsCount, spaces } = railRows([...SAMPLE_TREE, ...more])
  expect([names(clients), clientsCount, names(spaces)]).toEqual([['Harbour Hall', 'Museum'], 3, ['Projects', 'Sales']])
})

test('pins show in their own order, without what is missing or cannot be pinned', () => {
  // Plan opens as a document, which can't be pinned.
  expect(names(pinnedRows(SAMPLE_TREE, ['Harbour Hall', 'Gone', 'Plan', 'Handbook']))).toEqual([
    'Harbour Hall',
    'Handbook',
  ])
})

test('a document in two places is listed once, and the recent ones newest first', () => {
  expect(names(documents(SAMPLE_TREE))).toEqual(['Plan', 'Café menu', 'Brief', 'Stages'])
  // Brief and Stages carry no updatedAt, so they drop out.
  expect(names(recentDocuments(documents(SAMPLE_TREE)))).toEqual(['Café menu', 'Plan'])
})
