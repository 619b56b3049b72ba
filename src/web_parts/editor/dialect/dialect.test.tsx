/*
 * Holds the dialect's writers and readers of markdown to the same understanding of a text. Random
 * texts, drawn from a fixed seed so that a failure can be repeated, go through react-markdown, and
 * its syntax tree is compared with what the link builders meant or the widget scanner found. The
 * block rule is then tried inside a real editor's parser, and the widget context is checked for a
 * stable identity.
 */
import { renderHook } from '@testing-library/react'
import { Editor } from '@tiptap/core'
import StarterKit from '@tiptap/starter-kit'
import type { ReactNode } from 'react'
import ReactMarkdown from 'react-markdown'
import remarkGfm from 'remark-gfm'
import { Markdown } from 'tiptap-markdown'
import { expect, onTestFinished, test } from 'vitest'
import { FIRST_SEED } from '../../../../tests/first-seed'
import { chipMarkdown, dateChipTarget, reminderChipTarget } from '../../../bridge/markdown/chip-links'
import { escapeBangBeforeMention } from '../../../bridge/markdown/link-text'
import { mentionMarkdown } from '../../../bridge/markdown/mention-links'
import { pageLinkMarkdown } from '../../../bridge/markdown/page-links'
import { buildWidgetEnvelope, scanWidgetLines } from '../../../bridge/markdown/widget-envelopes'
import { CortexWidgetsProvider, useCortexWidgets } from './cortex-widgets'
import { DOCUMENT_MARKDOWN_OPTIONS, WIDGET_ENVELOPE_TOKEN, widgetEnvelopeBlockRule } from './document-parser'

const ID = '0f3a9c1e-7b2d-4a58-b6c0-e9f1a2d3c4b5'
const WIDGET = buildWidgetEnvelope(ID)

type Node = {
  readonly type: string
  readonly url?: string
  readonly value?: string
  readonly children?: readonly Node[]
  readonly position?: { readonly start: { readonly line: number }; readonly end: { readonly line: number } }
}

/** Every node of the tree that react-markdown parses. */
function nodesOf(markdown: string): Node[] {
  const nodes: Node[] = []
  // Pushes a parent before its children, so nodes come out in document order.
  function collect(node: Node) {
    nodes.push(node)
    node.children?.forEach(collect)
  }
  // Called as a plain function, so nothing is mounted. The last plugin's transformer is `collect`,
  // which is handed the root of the finished tree.
  ReactMarkdown({ children: markdown, remarkPlugins: [remarkGfm, () => collect] })
  return nodes
}

/** Gives a function that picks up to `most` of the pieces at random. */
function randomPieces(pieces: readonly string[], most: number) {
  let state = FIRST_SEED
  function below(limit: number) {
    // The state stays below 2^31, so the product stays below 2^53 and is exact. It carries over
    // between calls, so each call draws a new list.
    state = (state * 48_271) % 2_147_483_647
    return state % limit
  }
  return () => Array.from({ length: 1 + below(most) }, () => pieces[below(pieces.length)] ?? '')
}

test('whatever the builders write, react-markdown reads as that same link', () => {
  const pieces = [...'[]()*_~`\\<>|!&#@: \t\n\rAø', '\n\n', '&amp;', '&#10;', '<b>', 'www.a.test', 'a@b.test', '](x)']
  const nextName = randomPieces(pieces, 6)
  const day = dateChipTarget({ day: '2026-10-09' })
  const reminder = reminderChipTarget({ chipId: ID, at: '2026-10-10T09:00:00Z' })

  for (let round = 0; round < 150; round++) {
    const name = nextName().join('')
    // The page id goes in as capitals and is expected back in lower case.
    const links = [
      mentionMarkdown(ID, name),
      chipMarkdown(name, day),
      chipMarkdown(name, reminder),
      pageLinkMarkdown({ kind: 'space-brief', id: ID.toUpperCase() }),
    ]
    // A bare "!" right before a link's "[" would turn the link into an image.
    const line = links.map((link) => escapeBangBeforeMention('Go!') + link).join(' ')
    const expected = [
      [`mention:${ID}`, `@${name}`],
      [day, `@${name}`],
      [reminder, `@${name}`],
      [`page:space-brief/${ID}`, 'Linked page'],
    ]
    // The line is read twice, as a paragraph and as a table's header cell, where a raw "|" or line
    // break in a name would split the row. Each link must hold its whole name in one text node, as
    // any markup in it would add entries.
    const read = nodesOf(`${line}\n\n| ${line} |\n|-|`)
      .filter(({ type }) => type === 'link')
      .map(({ url, children = [] }) => [url, ...children.map(({ value }) => value)])
    expect(read, `SEED=${FIRST_SEED}`).toEqual([...expected, ...expected])
  }
})

test('the scanner finds no widget where react-markdown sees code', () => {
  const fences = ['```', '````', '~~~', '```js', '```a`b', '~~~a`b', '   ```', '    ```', '``` ']
  const blocks = ['', ' ', 'Text', '    code', '# Title', '---', '===', '* * *', '| a |\n|---|', '<!-- note -->']
  const widgets = ['', '', '  ', '    ', '\t', ' \t'].map((indentation) => indentation + WIDGET)
  const nextBody = randomPieces([...fences, ...blocks, ...widgets], 8)

  for (let round = 0; round < 1_000; round++) {
    const body = nextBody().join(round % 5 === 0 ? '\r\n' : '\n')
    const lines = [...scanWidgetLines(body)]
    const inCode = nodesOf(body).flatMap(({ type, position }) =>
      type === 'code' && position ? lines.slice(position.start.line - 1, position.end.line) : [],
    )
    expect(
      inCode.filter(({ widgetId }) => widgetId !== null),
      `SEED=${FIRST_SEED} ${JSON.stringify(body)}`,
    ).toEqual([])
  }
})

test('the editor’s parser finds an envelope only where a block begins', () => {
  const editor = new Editor({ extensions: [StarterKit, Markdown.configure(DOCUMENT_MARKDOWN_OPTIONS)] })
  onTestFinished(() => editor.destroy())
  const parser = Reflect.get(editor.storage, 'markdown').parser.md
  parser.block.ruler.before('paragraph', WIDGET_ENVELOPE_TOKEN, widgetEnvelopeBlockRule)

  const tokens: { type: string }[] = parser.parse(`Text\n${WIDGET}\n\n  ${WIDGET}\nMore\n\n    ${WIDGET}`, {})
  expect(tokens.filter(({ type }) => type === WIDGET_ENVELOPE_TOKEN)).toMatchObject([
    { meta: { widgetId: ID }, map: [3, 4] },
  ])
})

test('the widget surface stays the same object while nothing in it changes, so that no widget renders again', () => {
  // Kept outside the wrapper, since a new array on each render would rebuild the map and with it
  // the context's value.
  const widgets = [] as const
  const wrapper = ({ children }: { children: ReactNode }) => (
    <CortexWidgetsProvider slug="plan" widgets={widgets}>
      {children}
    </CortexWidgetsProvider>
  )
  const { result, rerender } = renderHook(useCortexWidgets, { wrapper })
  const first = result.current
  rerender()
  // The slug proves that there is a value at all: two nulls would be identical too.
  expect([result.current?.slug, result.current === first]).toEqual(['plan', true])
})
