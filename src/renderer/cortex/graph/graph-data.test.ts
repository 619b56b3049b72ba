/*
 * Checks the graph made from a sample tree: its outline, the words about its nodes, the search,
 * the rule for labels and the starting places. One graph and its index are built once and only
 * read by the tests. The last test builds its own tree, as it needs wedges of known width.
 */
import { expect, test } from 'vitest'
import { folder, leaf, SAMPLE_TREE, scope } from '../tree/sample-tree'
import { CLIENTS_KEY } from '../tree/tree-nodes'
import { cortexGraphData, findInGraph, focusOf, indexGraph, WORKSPACE_ID } from './graph-data'
import { kindWords, openWords, statsWords } from './graph-words'
import { LABEL_ZOOM, labelShown } from './paint-graph'
import { RINGS, startingPlaces } from './starting-places'

const graphOf = (tree = SAMPLE_TREE) => cortexGraphData(tree, 'Tidewell', 'Clients')
const graph = graphOf()
const index = indexGraph(graph)

function nodeOf(id: string) {
  const node = index.get(id)
  if (!node) throw new Error(`No node ${id}`)
  return node
}

test('clients leave their space, links are left out, and a document stands in its first place only', () => {
  const outline = graph.nodes.map(({ name, tone, parent }) => `${index.get(parent ?? '')?.name} > ${name} ${tone}`)
  // The workspace comes first and has no parent, so its line is cut off. The tones count the
  // spaces from 0, and everything below a space repeats its tone.
  expect(outline.slice(1)).toEqual([
    'Tidewell > Company 0',
    'Company > Handbook 0',
    'Handbook > Old 0',
    'Handbook > Plan 0',
    'Handbook > Café menu 0',
    'Company > Memory 0',
    'Tidewell > Clients 1',
    'Clients > Harbour Hall 1',
    'Harbour Hall > Calls 1',
    'Harbour Hall > Brief 1',
    'Tidewell > Projects 2',
    'Projects > Stages 2',
  ])
})

// The 3 folders and clients are Handbook, Old and Harbour Hall; Memory and Calls are groups too,
// but don't hold documents.
test.each([
  [WORKSPACE_ID, 'Workspace', '3 spaces · 3 folders and clients · 4 documents', 'Open in Library'],
  [CLIENTS_KEY, 'Space · every client', '1 client · 1 document', 'Open in Library'],
  ['Projects', 'Space', '1 document', 'Open in Library'],
  ['Handbook', 'Folder', '1 folder · 2 documents', 'Open in Library'],
  ['Calls', 'Calls', '1 call', 'Open Calls'],
  ['Memory', 'Memory', '', 'Open Memory'],
  ['Brief', 'Document', 'A document in Harbour Hall', 'Open document'],
])('the details of %s', (id, ...words) => {
  const node = nodeOf(id)
  expect([kindWords(node), statsWords(node, index, graph.counts), openWords(node)]).toEqual(words)
})

test('find stops at its limit, and never finds the workspace', () => {
  // The space is trimmed off and case is ignored. Plan would be the third match, but the limit
  // ends the search.
  expect(findInGraph(graph, ' A', 2).map(({ name }) => name)).toEqual(['Company', 'Handbook'])
  expect([findInGraph(graph, 'tidewell'), findInGraph(graph, ' ')]).toEqual([[], []])
})

// Plan lies in Handbook, which lies in Company. A focus on Company lights it, yet a space is too
// wide a focus for document labels when far out.
test.each([
  { focus: null, zoom: 0.1, shown: false },
  { focus: null, zoom: LABEL_ZOOM.document, shown: true },
  { focus: 'Company', zoom: 0.1, shown: false },
  { focus: 'Handbook', zoom: 0.1, shown: true },
  { focus: 'Harbour Hall', zoom: 0.1, shown: false },
])("a document's label with the focus on $focus at zoom $zoom", ({ focus, zoom, shown }) => {
  expect(labelShown(nodeOf('Plan'), zoom, focusOf(index, focus), focus ? nodeOf(focus).kind : null)).toBe(shown)
})

test('wedges are as wide as their leaves, the first straight above, and deep nodes go beyond the last ring', () => {
  const deep = folder('2', [folder('3', [folder('4', [folder('5', [leaf('6')])])])])
  // Three has the leaves a, 6 and b, and the empty One counts as a leaf itself. Each leaf gets a
  // quarter turn, so a points left, 6 straight up and One straight down.
  const tree = [scope('space', 'Three', [leaf('a'), deep, leaf('b')]), scope('space', 'One', [])]
  const places = startingPlaces(graphOf(tree))
  expect(['Three', 'One', 'a', '6'].map((id) => places.get(id))).toEqual([
    { x: 0, y: -110 },
    { x: 0, y: 110 },
    { x: -200, y: 0 },
    { x: 0, y: -Math.max(...RINGS) - 90 },
  ])
})
