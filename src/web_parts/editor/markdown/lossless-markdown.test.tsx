/*
 * Loads markdown into an editor, changes it by transaction, typing or paste, and checks what would
 * be saved. Blocks that nobody edited must keep their stored bytes, an edited block must render in
 * the reader as before, and a paste must give the expected markdown or text. Results are often
 * loaded a second time to prove that they survive the round trip. Some tests send one editor
 * through many documents, so a load must leave nothing behind of the one before.
 */
import type { Editor } from '@tiptap/core'
import { renderToStaticMarkup } from 'react-dom/server'
import Markdown from 'react-markdown'
import { expect, test, vi } from 'vitest'
import { clientDocuments } from '../../../../stand_in/platform/cortex/seed/client-documents'
import {
  CHARITY_DOCUMENTS,
  COMPANY_DOCUMENTS,
  SPACE_DOCUMENTS,
} from '../../../../stand_in/platform/cortex/seed/company-documents'
import type { Entry } from '../../../../stand_in/platform/cortex/seed/outline'
import { pasteInto, pressIn, testEditor, typeInto } from '../../../../tests/test-editor'
import { REMARK_PLUGINS } from '../../../renderer/shared/markdown/markdown-components'
import { loadMarkdown, markdownOf } from './lossless-markdown'

/**
 * Loads as a widget node of its own, even with just a line feed between it and the text above.
 */
const ENVELOPE = '<!-- vemra:widget:0f3a9c1e-7b2d-4a58-b6c0-e9f1a2d3c4b5 -->'

/** What the reader shows. */
const read = (markdown: string) =>
  renderToStaticMarkup(
    <Markdown remarkPlugins={REMARK_PLUGINS} urlTransform={(address) => address}>
      {markdown}
    </Markdown>,
  )

/**
 * Bodies that are easy to damage when written anew, because the same meaning has other spellings
 * or a lost escape changes it. One test wants their exact bytes back after an edit elsewhere,
 * another the same rendering after an edit in the body itself. A new entry joins both, with its
 * key as the name in a failure.
 */
const AWKWARD = {
  table: '| a | b |\n|:--|--:|\n| 1 | 2 \\| 3 |',
  'table in a list': '- item\n\n  | a |\n  |---|\n  | 1 |',
  tasks: '- [x] done\n- [ ] open\n- plain',
  'single line feeds': 'one\ntwo **three**\nfour',
  'lines that look like blocks': 'one\n\\- two\n\\===\n1\\) three\n\\# four',
  'hard break': 'one\\\ntwo',
  links: 'See [`code`](https://a.test) [rel](docs/a.md) [app](notes://x) [**b**](https://b.test) <https://c.test/a_b_>',
  'bare address': 'See https://a.test/_x_y/~z and a_b',
  'bare addresses beside brackets': 'See [https://a.test/b], [[www.a.test/c]] or https://a.test/<d>/e',
  'an address in the words of a link': '[See \\[https://a.test/b\\]](https://a.test/c)',
  'reference link': 'See [the page][1].\n\n[1]: https://a.test "Title"',
  'reference link below text': 'See [the page][1] of [Noor].\n\n[Noor]: **Drawings**\n[1]: https://a.test',
  footnotes: 'Measured[^1] twice[^注1].\n\n[^1]: In the hall.\n\n[^注1]: In May.',
  'sources side by side': 'Both ask [1][2].\n\n[1]: Noor\n[2]: Maren',
  'reference link to a file': '[MIT][license] by Noor\n\n[license]: license',
  'nested fence': '````md\n```js\nx\n```\n````',
  'indented code': 'Before\n\n    code\n\n    more',
  'nested lists': '3. a\n   - b\n     1. c\n4. d',
  'list that counts from 0': '0. a\n1. b',
  'blanks in code': "- `a('  b')` c\n- d `e  `",
  'loose list': '* a\n\n* b',
  'neighbouring lists': '- a\n\n* b\n\n- c',
  'list that begins with a list': '- a\n- - b',
  'items that begin with other blocks': '- a\n  1. ### b\n  2. c\n\n> - ```\n>   d\n>   ```',
  'marks inside a struck text': '~~**Old:** `a` b~~ ~~*c* ![d](/d.png)~~',
  quote: '> a\n>\n> - b',
  'underlined heading': 'Title\n=====',
  'heading that ends in a hash': '## Order \\#',
  emphasis: 'a **b *c*** d ~~e~~ **`f`** _g_',
  markup: 'Use <b> &amp;copy; 1 < 2 > 0',
  pictures: 'a ![2024](https://a.test/a\\(1\\).png "say \\"hi\\"") [![b](/b.png)](https://b.test)',
  'Windows line ends': 'one\r\ntwo\r\n\r\n- a\r\n- b\r\n',
}

test('quotes that are nested too deeply for the parser show as their source', () => {
  const editor = testEditor()
  const markdown = `Before\n\n${'>'.repeat(3_000)} deep`
  loadMarkdown(editor, markdown)
  // The last marker is part of the visible text, which shows that the quote was kept as source.
  // Nested quote nodes would leave just "deep".
  expect(editor.getText()).toContain('> deep')
  expect(markdownOf(editor)).toBe(markdown)
})

/**
 * Flattens the tree: an entry that holds others gives way to its contents, and its own name is
 * dropped. The result is pairs, not an object, so two documents with the same name both stay.
 */
const textsOf = (entries: readonly Entry[]): [string, string][] =>
  entries.flatMap((entry) => ('holds' in entry ? textsOf(entry.holds) : [[entry.name, entry.markdown]]))
const COMPANY = textsOf([
  ...clientDocuments({ name: 'Harbour Hall', city: 'Bergen', contact: { name: 'Ann Lee' } }),
  ...CHARITY_DOCUMENTS,
  ...COMPANY_DOCUMENTS,
  ...Object.values(SPACE_DOCUMENTS).flat(),
])

test('an edit of one paragraph leaves every other byte as it was', () => {
  const editor = testEditor()
  for (const [name, body] of [...Object.entries(AWKWARD), ['envelope', `Text\n${ENVELOPE}`], ...COMPANY]) {
    const text = `First\n\n${body}`
    loadMarkdown(editor, text)
    // Before the edit the document equals the loaded one, so the loaded markdown comes back as a
    // whole, white space at its end included.
    expect(markdownOf(editor), name).toBe(text)
    editor.view.dispatch(editor.state.tr.insertText('!', 6))
    // After the edit the text is joined from blocks and the gaps between them. White space behind
    // the last block belongs to no gap, so both sides are trimmed before they are compared.
    expect(markdownOf(editor).trimEnd(), name).toBe(`First!\n\n${body}`.trimEnd())
  }
})

/** Puts a letter that no text holds after the first character of each block. */
function editEveryBlock({ state: { doc, tr }, view }: Editor) {
  doc.forEach((block, offset) => {
    // A sourceBlock counts as edited from the start and is thus left alone.
    let isEdited = block.type.name === 'sourceBlock'
    block.descendants((node, position) => {
      // Once a letter is in, the rest of the block is passed over. A text node with no fitting
      // place leaves the search to the next one.
      if (isEdited || !node.isText) return
      // Looks for two letters in a row, or one at the end of the node, so that the new letter
      // touches a word: "one" gives 0 and becomes "oжne".
      const at = node.textContent.search(/\p{L}{2}|\p{L}$/u)
      // The first 1 steps over the opening token of the block, the last one behind the letter
      // found. The sum is a position in the old document, and earlier insertions have moved it:
      // for paragraphs "one" and "two" the second gives 5 + 1 + 0 + 0 + 1 = 7, which maps to 8.
      if (at >= 0) tr.insertText('ж', tr.mapping.map(offset + 1 + position + at + 1))
      isEdited = at >= 0
    })
  })
  view.dispatch(tr)
}

test.each(Object.entries(AWKWARD))('an edited block reads as before: %s', (_name, body) => {
  const editor = testEditor(body)
  editEveryBlock(editor)
  // The edit forces the changed blocks to be serialised. Their bytes may differ from the source,
  // so the rendering is compared, with the saved text as the message on failure.
  const saved = markdownOf(editor)
  expect(read(saved.replaceAll('ж', '')), saved).toBe(read(body))
})

test('every edited block of the company’s documents reads as before', () => {
  const editor = testEditor()
  // Documents with an HTML comment are left out here, but the byte-for-byte test above does take
  // them.
  for (const [name, body] of COMPANY.filter(([, text]) => !text.includes('<!--'))) {
    loadMarkdown(editor, body)
    editEveryBlock(editor)
    expect(read(markdownOf(editor).replaceAll('ж', '')), name).toBe(read(body))
  }
})

test.each([
  ['front matter', '---\nname: trace\ntags:\n  - halls\n---\n\n# Trace', 'name'],
  ['front matter with a comment and a gap', '---\n# Checked\nlinks:\n  - /halls\n\nname: trace\n---\n\nText', 'halls'],
  ['lines above a row of dashes', 'Opened: May\nClosed: June\n---', 'May'],
  ['a list with the address of a link', '- [2]: https://a.test\n- Other\n\nSee [the page][2].', 'Other'],
  ['text beside a bold link', 'から[**b**](https://a.test)です', 'か'],
])('a letter typed into %s is all that changes in the stored text', (_name, markdown, words) => {
  const editor = testEditor(markdown)
  // Correct only where the words stand in the first block with no inner node before them, because
  // textContent counts no tokens. The row with "Other" therefore also demands that its list is
  // held as one block of text.
  const at = 1 + editor.state.doc.textContent.indexOf(words) + words.length
  editor.view.dispatch(editor.state.tr.insertText('ж', at))
  expect(markdownOf(editor)).toBe(markdown.replace(words, `${words}ж`))
})

// A first line that looks like a key with a value is not enough. As front matter, the mail would
// lose its paragraphs.
test('a mail between two rules is no front matter', () => {
  const { doc } = testEditor('---\nSubject: Halls\n\nHi Noor\n\n---').state
  expect(doc.firstChild?.type.name).toBe('horizontalRule')
})

// Left in place, the mark would be a character in front of the hash, and the line would be a
// paragraph.
test('a heading behind a byte order mark is a heading', () => {
  expect(testEditor('\uFEFF# Halls').state.doc.firstChild?.type.name).toBe('heading')
})

test('a list in a list begins right below its item', () => {
  expect(testEditor('- a\n  - b').getHTML()).toContain('<p>a</p><ul')
})

test('an envelope right under an edited line stays an envelope', () => {
  const editor = testEditor(`Text\n${ENVELOPE}`)
  editor.view.dispatch(editor.state.tr.insertText('!', 5))
  // The edited paragraph no longer has a source, so the single line feed that was loaded as the
  // gap is not reused, and a blank line takes its place.
  expect(markdownOf(editor)).toBe(`Text!\n\n${ENVELOPE}`)
})

test('an envelope right above a rule is a widget, not a heading', () => {
  const { doc } = testEditor(`${ENVELOPE}\n---`).state
  // Dashes right below plain text would underline it as a heading. The last paragraph is the empty
  // one that a document gets when it ends in another block.
  expect(doc.children.map(({ type }) => type.name)).toEqual(['widget', 'horizontalRule', 'paragraph'])
})

test('text after a fence that was never closed is not code', async () => {
  const editor = testEditor('```\ncode')
  await typeInto(editor, 'after')
  // The closing fence appears because a block follows the open one. Without it, "after" would be
  // read as code.
  expect(markdownOf(editor)).toBe('```\ncode\n```\n\nafter')
})

// Markdown doesn't take a marker at any place: in "**Note:**text" the closing stars stand between
// a colon and a letter, so they close nothing. The rows put marks beside letters, an emoji,
// Japanese text and line breaks, and the HTML must be the same after writing and loading.
test.each([
  '<b>Note:</b>text',
  'a<b>😀</b>b',
  '練習は<b><s>月曜日</s></b>です',
  'a<i><a href="https://a.test">b</a></i>c',
  '<i>a <b>b</b></i>c',
  '<b>Costs<br>- one<br>&gt; two</b>',
])('emphasis survives beside a letter and over a line break: %s', async (html) => {
  const editor = testEditor()
  await pasteInto(editor, { html })
  expect(testEditor(markdownOf(editor)).getHTML()).toBe(editor.getHTML())
})

test('a bold line that is indented with blanks does not become code', async () => {
  const editor = testEditor()
  await typeInto(editor, 'Plan')
  await pressIn(editor, 'Enter')
  editor.commands.toggleBold()
  await typeInto(editor, '     Costs')
  // Four or more blanks at the start of a line make code, and stars with a blank right behind them
  // open no bold. The codec therefore cuts the five typed blanks.
  expect(markdownOf(editor)).toBe('Plan\n\n**Costs**')
})

test('an empty nested item does not turn its parent into a heading', async () => {
  const editor = testEditor()
  await typeInto(editor, '- a')
  await pressIn(editor, 'Enter')
  await pressIn(editor, 'Tab')
  // A lone "-" below "a" would be read as the underline of a heading. The rendering is checked, so
  // the markdown may take any form that keeps the list.
  expect(read(markdownOf(editor))).toMatch(/<p>a<\/p>\s*<ul>/)
})

test('pasted text is read as markdown, and a table in it stays whole', async () => {
  const editor = testEditor()
  await pasteInto(editor, { plain: `1. **one**\n2. two\n\n${AWKWARD.table}` })
  expect(markdownOf(editor)).toBe(`1. **one**\n2. two\n\n${AWKWARD.table}`)
})

test('a pasted list that defines its link stays a list', async () => {
  const editor = testEditor()
  await pasteInto(editor, { plain: '- See [x][2]\n\n  [2]: https://a.test' })
  // The link takes over the address from the definition, which is then not written any more.
  expect(markdownOf(editor)).toBe('- See [x](https://a.test)')
})

test('opening and clicking are no edits, and undoing an edit gives the stored bytes back', async () => {
  const editor = testEditor('_a_\n\n\n# Heading\n')
  const onUpdate = vi.fn()
  editor.on('update', onUpdate)
  // The document ends in a heading, and the editor wants a paragraph behind it. That paragraph has
  // to be there from loading on, or this click would add it and count as an update.
  editor.commands.setTextSelection(2)
  expect(onUpdate).not.toHaveBeenCalled()

  await typeInto(editor, 'x')
  editor.commands.undo()
  // Undo restores an equal document, not the same object. Comparing by content finds the loaded
  // markdown again, with its three line feeds and the one at the end.
  expect(markdownOf(editor)).toBe('_a_\n\n\n# Heading\n')
})

test('undo does not bring back the text from before a load', async () => {
  const editor = testEditor('old')
  await typeInto(editor, 'er')
  loadMarkdown(editor, 'new')
  // Loading has to clear the history as well. Otherwise one undo would put the old document into
  // the new one.
  expect(editor.commands.undo()).toBe(false)

  await typeInto(editor, '!')
  editor.commands.undo()
  expect(markdownOf(editor)).toBe('new')
})

// The number is a place in the document, less one. It therefore counts the opening tokens of lists
// and items as well as letters.
test.each([
  ['a quote whose later line begins with a mark', '> one\n> **two** three\n\nAfter', 1],
  ['blanks to fill in', 'Name: \\_\\_\\_\\_ Date: \\_\\_\\_\\_', 1],
  ['points that look like definitions', '- [4:05]: Budget\n- [Noor]: Drawings', 3],
  ['a point whose name is used elsewhere', '- Ask [Noor]\n- [Noor]: Drawings\n- [4:05]:\n  Budget\n- At [4:05]', 3],
  ['footnotes that are just addresses', 'It holds 400[^1][^2].\n\n[^1]: https://a.test\n[^2]: https://b.test', 2],
  ['points that explain code', 'Read `m[i][j]`:\n\n- [i]: row\n- [j]: column', 19],
])('one letter typed into %s changes nothing else', (_name, markdown, position) => {
  const editor = testEditor()
  loadMarkdown(editor, markdown)
  const before = editor.state.doc.textContent
  editor.view.dispatch(editor.state.tr.insertText('ж', position + 1))
  const written = markdownOf(editor)
  // Brackets written anew could turn into definitions or footnotes and vanish from view. Loading
  // the result shows whether the words survive in the editor, and the rendering below shows the
  // same for the markup in the reader.
  loadMarkdown(editor, written)
  expect(editor.state.doc.textContent.replace('ж', '')).toBe(before)
  expect(read(written).replace('ж', '')).toBe(read(markdown))
})

test.each(['2 * 4 * 5', '2*4*5 = 40', '\\\\server\\_new\\plans', 'C:\\_old\\*.txt'])(
  'what is no markup stays, typed and pasted: %s',
  async (text) => {
    const [typed, pasted] = [testEditor(), testEditor()]
    await typeInto(typed, text)
    await pasteInto(pasted, { plain: text })
    for (const editor of [typed, pasted]) {
      expect(editor.getText()).toBe(text)
      // The first look can't show a missing escape. Written as it stands, "\_new" would load as
      // "_new", without its backslash.
      loadMarkdown(editor, markdownOf(editor))
      expect(editor.getText()).toBe(text)
    }
  },
)

// Read strictly as markdown, "__init__.py" is a bold "init" and the name loses its underscores. A
// paste has to tell such names, globs and comments from emphasis.
test.each([
  ...['(*) required (*) fields', 'src/*, lib/*/*.ts, src/*test/*', '/* one */ and /* two */', '["**/a/**", "**/b/**"]'],
  ...['See __init__.py and __main__.py', 'src/__tests__/a.ts', 'if __name__ == "__main__": self.__dict__'],
  'int *p; /* why */',
])('pasted stars and underscores that are no markup stay: %s', async (plain) => {
  const editor = testEditor()
  await pasteInto(editor, { plain })
  expect(editor.getText()).toBe(plain)
  loadMarkdown(editor, markdownOf(editor))
  expect(editor.getText()).toBe(plain)
})

test.each([
  '*“Yes.”* he said',
  '(*"No."*)',
  '**Note:** *this*/*that*',
  '_**all**_',
  '__bold__ text, __more__.',
  '**src/** is (**net (all)**)',
])('pasted emphasis stays emphasis: %s', async (plain) => {
  const editor = testEditor()
  await pasteInto(editor, { plain })
  // Works because each star and underscore in these rows is a marker: one that remains in the text
  // was not read as emphasis.
  expect(editor.getText()).toBe(plain.replace(/[*_]/g, ''))
})

// A colspan of 2 leaves an empty cell beside "Hall" and a rowspan of 2 one below "A", so the rows
// keep three columns. A bar in a cell is escaped, even in code. Of the two pictures, the one from
// another host is dropped. A weight of 600 on a heading or 500 on a paragraph is not bold, but 700
// on a span is. An address on the page's own origin is cut to its path.
test.each([
  [
    '<table><tr><th>Row</th><th>Level</th></tr><tr><td>1</td><td><b>154</b> dB | A</td></tr></table>',
    '| Row | Level |\n| --- | --- |\n| 1 | **154** dB \\| A |',
  ],
  [
    '<table><tr><td colspan="2">Hall</td><td>dB</td></tr><tr><td rowspan="2">A</td><td>1</td><td>5</td></tr><tr><td><code>x_|*</code></td><td>7</td></tr></table>',
    '| Hall |  | dB |\n| --- | --- | --- |\n| A | 1 | 5 |\n|  | `x_\\|*` | 7 |',
  ],
  [
    '<table><tr><td>A<img data-vemra-src="https://spy.test/a.png"></td><td><img alt="Hall" data-vemra-src="/api/attachments/a"></td></tr></table>',
    '| A | ![Hall](/api/attachments/a) |\n| --- | --- |',
  ],
  ['<ul><li><input type="checkbox" checked> Done</li></ul>', '- [x] Done'],
  ['<ol><li><h3>Plan</h3></li><li>Build</li></ol>', '1. ### Plan\n2. Build'],
  ['<p><b>Costs</b><i> </i>rise</p>', '**Costs** rise'],
  ['<h3 style="font-weight:600">Plan <b>B</b></h3>', '### Plan **B**'],
  ['<p style="font-weight:500">Closed on <b>Tuesday</b></p>', 'Closed on **Tuesday**'],
  ['<p>Replace <code>https://a.test</code></p>', 'Replace `https://a.test`'],
  ['<b style="font-weight:normal"><span style="font-weight:700">Costs</span> rise</b>', '**Costs** rise'],
  [
    '<p>See <a href="https://a.test/123456">https://a.test/123…</a> or https://b.test</p>',
    'See [https://a.test/123…](https://a.test/123456) or <https://b.test>',
  ],
  ['<p>Seehttps://a.test/b<br>Next</p>', 'Seehttps://a.test/b  \nNext'],
  ['<p>On <span data-chip-href="date:2026-10-09">Oct 9</span></p>', 'On [@Oct 9](date:2026-10-09)'],
  [
    `<p>See <button data-vemra-href="/cortex/a">the <b>A</b></button> or <a href="${location.origin}/cortex/b">B</a></p>`,
    'See [the **A**](/cortex/a) or [B](/cortex/b)',
  ],
  [
    '<table><tr data-vemra-href="/cortex/a"><td>A</td><td><button data-vemra-href="/cortex/b">B</button></td></tr></table>',
    '| A | [B](/cortex/b) |\n| --- | --- |',
  ],
])('pasted markup stays what it is: %s', async (html, markdown) => {
  const editor = testEditor()
  await pasteInto(editor, { html })
  expect(markdownOf(editor)).toBe(markdown)
})

// What is pasted decides whether it joins the line: a table or front matter becomes a block of its
// own, while unused definitions and a single word continue "Halls:".
test.each([
  [
    'a table stays whole',
    { html: '<table><tr><td>Row</td><td>dB</td></tr><tr><td>1</td><td>54</td></tr></table>' },
    'Halls:\n\n| Row | dB |\n| --- | --- |\n| 1 | 54 |',
  ],
  ['front matter stays whole', { plain: '---\nname: trace\n---' }, 'Halls:\n\n---\nname: trace\n---'],
  [
    'addresses that no reader would see by themselves join the line',
    { plain: '[1]: https://a.test\n[2]: https://b.test' },
    'Halls:\\[1\\]: <https://a.test>\n\\[2\\]: <https://b.test>',
  ],
  ['a word of a table joins the line', { html: '<pre data-source-block>Row</pre>' }, 'Halls:Row'],
])('pasted behind a line of text, %s', async (_name, clipboard, markdown) => {
  const editor = testEditor('Halls:')
  editor.commands.focus('end')
  await pasteInto(editor, clipboard)
  expect(markdownOf(editor)).toBe(markdown)
})

test('a pasted address stays whole where the text in its place ended alike', async () => {
  const editor = testEditor('Here as html')
  editor.commands.selectAll()
  // Old and new text both end in "html". A comparison of the two could take those letters for
  // unchanged and end the address too early.
  await pasteInto(editor, { plain: 'Or https://a.test/news.html' })
  expect(markdownOf(editor)).toBe('Or https://a.test/news.html')
})

test('pasted sources that no link uses can be read', async () => {
  const editor = testEditor()
  await pasteInto(editor, { plain: 'It holds 400.\n\n[1]: https://a.test' })
  // A definition that no link uses renders as nothing. Escaped brackets turn it into text, and the
  // address becomes a link.
  expect(markdownOf(editor)).toBe('It holds 400.\n\n\\[1\\]: <https://a.test>')
})

test.each([
  ['', 'See [x](https://a.test).\n\n[1]: https://a.test', 'So'],
  ['Done', 'See [x](https://a.test).\n\n[1]: https://a.test', 'SoDone'],
  ['', AWKWARD.table, 'So'],
  ['# Halls', AWKWARD.table, '# SoHalls'],
])('what is typed behind a paste in front of "%s" has a line of its own: %j', async (text, pasted, line) => {
  const editor = testEditor(text)
  editor.commands.focus('start')
  // The clipboard gets "[x][1]", while the expected text has the address inside the link. The
  // definition below it is kept here, and the table rows pass through unchanged.
  await pasteInto(editor, { plain: pasted.replace('(https://a.test)', '[1]') })
  await typeInto(editor, 'So')
  expect(markdownOf(editor)).toBe(`${pasted}\n\n${line}`)
})

test('what is typed behind a pasted divider does not join the text below', async () => {
  const editor = testEditor('Halls\n\nRooms')
  editor.commands.setTextSelection('Halls'.length + 1)
  await pasteInto(editor, { plain: '---' })
  // An empty paragraph at the caret would not show here, since blocks without text are not
  // written. The letters typed next prove that the caret has a line of its own.
  expect(markdownOf(editor)).toBe('Halls\n\n---\n\nRooms')
  await typeInto(editor, 'So')
  expect(markdownOf(editor)).toBe('Halls\n\n---\n\nSo\n\nRooms')
})

test('a pasted cell leaves the row of its table whole, and a pasted row has a line of its own', async () => {
  const editor = testEditor('| a |  |\n| --- | --- |\n| 1 | 2 |')
  editor.commands.setTextSelection('| a | '.length + 1)
  // The line end that follows a copied cell must not break the row in two. The second paste is
  // nothing but that line end, and both together add "b" and one blank.
  for (const cell of ['b', '']) await pasteInto(editor, { plain: `${cell}\r\n` })
  editor.commands.setTextSelection(editor.state.doc.textContent.indexOf('| 1') + 1)
  await pasteInto(editor, { plain: '| 0 | 0 |\r\n' })
  expect(markdownOf(editor)).toBe('| a | b  |\n| --- | --- |\n| 0 | 0 |\n| 1 | 2 |')
})

test('copied text is as plain as it looks, with an item of a list in each line', () => {
  const { state, view } = testEditor('Run `npm test`:\n\n- **one**\n  - two\n- three\n\nDone')
  // Takes the plain text half of the clipboard, which carries no markers for code, bold or lists.
  const copied = (from: number, to: number) => view.serializeForClipboard(state.doc.slice(from, to)).text
  expect(copied(0, state.doc.content.size)).toBe('Run npm test:\none\ntwo\nthree\n\nDone')
  // "Run " fills positions 1 to 5, so the eight letters of the code run from 5 to 13, and no
  // backticks come along.
  expect(copied(5, 13)).toBe('npm test')
})
