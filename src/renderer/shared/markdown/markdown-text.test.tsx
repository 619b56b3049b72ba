import { render } from '@testing-library/react'
import { expect, test, vi } from 'vitest'
import { MarkdownText } from './markdown-text'
import { PlainOnError } from './plain-on-error'

const shown = (text: string) => render(<MarkdownText components={{}}>{text}</MarkdownText>).container

function Broken(): never {
  throw new RangeError('Maximum call stack size exceeded')
}

test.each([
  ['- [4:05]: Budget\n- [Noor]: Drawings', '[4:05]: Budget [Noor]: Drawings'],
  ['See [the page][1].\n\n[1]: https://a.test', 'See the page.'],
])('a definition that no link uses is text: %j', (text, expected) => {
  expect(shown(text).textContent?.replace(/\s+/g, ' ').trim()).toBe(expected)
})

test('the footnotes have neither a heading nor an arrow back', () => {
  const container = shown('Measured.[^1]\n\n[^1]: In the hall.')
  expect(container.querySelector('h2')).toBeNull()
  expect(container.querySelector('ol')?.textContent?.trim()).toBe('In the hall.')
})

test('a text that breaks the renderer shows as it is, in its own place', () => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  const { container } = render(
    <>
      <p>Before</p>
      <PlainOnError text=">>>>">
        <Broken />
      </PlainOnError>
    </>,
  )
  expect(container.textContent).toBe('Before>>>>')
})
