/*
 * Checks what a reader sees of chat markdown: which words stay, and what becomes a link. Most
 * cases are rows of markdown and expected text that must leave neither an anchor nor an image
 * behind. Ordinary links and timestamps drawn by the caller have tests of their own.
 */
import { render } from '@testing-library/react'
import { expect, test } from 'vitest'
import { ChatMarkdown } from './chat-markdown'
import { chipMomentText, writerTimeZone } from './dates/chip-times'

const ID = '0f3a9c1e-7b2d-4a58-b6c0-e9f1a2d3c4b5'
/** Whatever time its writer saw. */
const OWN_TIME = chipMomentText('2026-10-10T09:00:00Z', writerTimeZone())

const rendered = (text: string) => render(<ChatMarkdown>{text}</ChatMarkdown>).container

// A page link never shows its label, even when malformed. A day keeps its label and falls back to
// the date if that is empty, while a moment's label gives way to the reader's own time.
test.each([
  [`[@Ann **Lee**](mention:${ID})`, '@Ann Lee'],
  [`[Salaries](page:cortex/${ID})`, 'Linked page'],
  ['[Salaries](PAGE:nonsense)', 'Linked page'],
  ['[@  Oct   9 ](date:2026-10-09)', 'Oct 9'],
  ['[@](date:2026-10-09)', 'Oct 9, 2026'],
  ['[@3:00 PM](date:2026-10-10T09:00:00Z)', OWN_TIME],
  ['[@@Friday](Date:2026-10-09)', '@Friday'],
  ['[@](date:soon)', ''],
  [`[@Friday](remind:${ID}?at=2026-10-10T09:00:00Z)`, `Reminder: ${OWN_TIME}`],
  ['[@Friday](remind:soon)', 'Friday'],
  ['[@Ann](mention:ann)', '@Ann'],
  ['[run](javascript:alert(1)) [spy](//spy.test)', 'run spy'],
  ['![cat](https://spy.test/cat.png)', 'Image not shown: https://spy.test/cat.png'],
  ['![cat](date:2026-10-09)', 'Image not shown'],
  ['At [12:34]', 'At [12:34]'],
])('%s reads "%s", and neither links nor loads', (markdown, text) => {
  const container = rendered(markdown)
  expect([container.textContent, container.querySelector('a, img')]).toEqual([text, null])
})

test('ordinary links can be followed', () => {
  const links = rendered('https://vemra.test/a and [the board](/spaces)').querySelectorAll('a')
  // `getAttribute` gives `/spaces` as written, where the `href` property would give a full
  // address. `target` and `rel` are empty strings when absent.
  expect([...links].map((link) => [link.getAttribute('href'), link.target, link.rel])).toEqual([
    ['https://vemra.test/a', '_blank', 'noreferrer noopener'],
    ['/spaces', '', ''],
  ])
})

test('timestamps are rendered by the caller', () => {
  // The callback gets the moment without its square brackets.
  const { container } = render(<ChatMarkdown renderTimestamp={(moment) => `<${moment}>`}>At [1:02:03]</ChatMarkdown>)
  expect(container.textContent).toBe('At <1:02:03>')
})
