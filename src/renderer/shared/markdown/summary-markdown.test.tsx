/*
 * Renders markdown into a page and checks what a person gets: which timestamps become moments,
 * which markup stays text and which links can be followed.
 */
import { render } from '@testing-library/react'
import { expect, test } from 'vitest'
import { SummaryMarkdown } from './summary-markdown'

const renderMarkdown = (text: string, props?: Partial<Parameters<typeof SummaryMarkdown>[0]>) =>
  render(<SummaryMarkdown {...props}>{text}</SummaryMarkdown>).container

// [4:65] and [1:02:99] fail because minutes and seconds after a colon stop at 59, [4:5] lacks a
// digit, and [123:00] has one too many before the colon.
test.each([
  { text: 'At [4:05] and [1:02:09].', moments: ['4:05', '1:02:09'] },
  { text: '- **bold [12:00]**\n\n| a |\n|---|\n| [0:07] |', moments: ['12:00', '0:07'] },
  { text: 'No time: [4:65], [4:5], [123:00], 4:05, [1:02:99]', moments: [] },
  { text: '`[4:05]`\n\n```\n[4:05]\n```', moments: [] },
  { text: '[see [4:05]](https://vemra.test) and [4:05][ref]\n\n[ref]: https://vemra.test', moments: [] },
])('moments of $text', ({ text, moments }) => {
  const found = renderMarkdown(text, { renderMoment: (moment) => <button type="button">{moment}</button> })
  expect([...found.querySelectorAll('button')].map((button) => button.textContent)).toEqual(moments)
})

test('without a moment renderer, timestamps stay plain text', () => {
  expect(renderMarkdown('At [4:05].').textContent).toBe('At [4:05].')
})

test('markdown cannot run scripts, load images or navigate', () => {
  // The last image has neither a description nor an address, so its notice ends without one.
  const text = '<img src=x onerror=alert(1)> ![cat](https://spy.test/cat.png) [site](https://vemra.test) ![](<>)'
  const found = renderMarkdown(text)
  expect(found.querySelector('img, a')).toBeNull()
  expect(found.textContent).toBe(
    '<img src=x onerror=alert(1)> Image not shown: https://spy.test/cat.png site Image not shown',
  )
})

test.each(['', '> '])('markup that stands by itself behind "%s" keeps its lines and its stars', (marker) => {
  const lines = ['<ul>', '<li>**One**</li>', '</ul>']
  const found = renderMarkdown(lines.map((line) => marker + line).join('\n'))
  // The quote adds line breaks around its paragraph, hence the trim.
  expect(found.textContent?.trim()).toBe(lines.join('\n'))
  // Three lines have two breaks between them.
  expect(found.querySelectorAll('br')).toHaveLength(2)
})

// The http and mailto links leave only their labels. The browser's `href` adds the closing slash
// to the address.
test('with links on, only safe ones can be followed', () => {
  const text = '[safe](https://vemra.test) [plain](http://vemra.test) [mail](mailto:ann@vemra.test) https://bare.test'
  const links = [...renderMarkdown(text, { links: true }).querySelectorAll('a')]
  expect(links.map((link) => [link.href, link.target, link.rel])).toEqual([
    ['https://vemra.test/', '_blank', 'noreferrer noopener'],
    ['https://bare.test/', '_blank', 'noreferrer noopener'],
  ])
})
