/*
 * Renders markdown and compares the text that comes out, since a line wrongly taken for a link
 * definition would vanish from it. The later tests cover texts that are shown unrendered, either
 * because of their shape or because drawing them throws.
 */
import { render } from '@testing-library/react'
import { expect, test, vi } from 'vitest'
import { MarkdownText } from './markdown-text'
import { PlainOnError } from './plain-on-error'

/**
 * An empty map leaves react-markdown's default elements in place, so the tests can look for plain
 * `del`, `h2` and `ol`.
 */
const shown = (text: string) => render(<MarkdownText components={{}}>{text}</MarkdownText>).container

function Broken(): never {
  throw new RangeError('Maximum call stack size exceeded')
}

// Each pair is a source and its visible text. In "[1][2]" the label before [2] has a definition of
// its own, so both are citations and "Maren" stays text. In "[4:05][12:10]" the second does stand
// behind link text, but after a moment only a scheme makes a link, and "Budget" has none.
test.each([
  [
    '- [4:05]: Budget\n- [Noor]: Drawings\n\nAt [4:05], ask [Noor].',
    '[4:05]: Budget [Noor]: Drawings At [4:05], ask [Noor].',
  ],
  ['- [4:05]: Intro/Budget\n- At [4:05]', '[4:05]: Intro/Budget At [4:05]'],
  ['- [Noor]: https://a.test', '[Noor]: https://a.test'],
  ['See [the page][1].\n\n[1]: https://a.test', 'See the page.'],
  ['See [the plan][1] of [4:05].\n\n[1]: plan.md\n[4:05]: https://a.test', 'See the plan of 4:05.'],
  ['See [the plan][1], [Guide][].\n\n[1]: Plan.PDF\n[guide]: handbook', 'See the plan, Guide.'],
  ['See [the plan][1].\n\n- [1]: Plan.PDF', 'See [the plan][1]. [1]: Plan.PDF'],
  ['See [the plan](docs) or [Guide][].\n\n[old]: docs\n[guide]: docs', 'See the plan or Guide.'],
  ['Both ask [1][2].\n\n[1]: Noor\n[2]: Maren', 'Both ask [1][2]. [1]: Noor [2]: Maren'],
  ['[MIT][mit]\n\n[mit]: license', 'MIT'],
  ['Write `[x](Maren)`, says [2].\n\n[2]: Maren', 'Write [x](Maren), says [2]. [2]: Maren'],
  ['\uFEFFCosts\n\n[Chairs]: 15/20', 'Costs [Chairs]: 15/20'],
  ['`m[i][j]`:\n\n[j]: column\n\nThen [j].', 'm[i][j]: [j]: column Then [j].'],
  ['At [4:05][12:10], [1].\n\n[12:10]: Budget\n[1]: https://a.test', 'At [4:05][12:10], 1. [12:10]: Budget'],
])('a line is the definition of a link only if it has an address and a link uses it: %j', (text, expected) => {
  // Line breaks between blocks count as single spaces here, so only the words are compared.
  expect(shown(text).textContent?.replace(/\s+/g, ' ').trim()).toBe(expected)
})

test('only two tildes strike out', () => {
  // If one tilde were enough, "8 bytes, a time 4" would be struck out as well.
  const struckOut = shown('A date takes 5~8 bytes, a time 4~7, ~~and a day 2~~').querySelectorAll('del')
  expect([...struckOut].map(({ textContent }) => textContent)).toEqual(['and a day 2'])
})

test('the footnotes have neither a heading nor an arrow back', () => {
  const container = shown('Measured.[^1]\n\n[^1]: In the hall.')
  expect(container.querySelector('h2')).toBeNull()
  // An exact match, because a link back would add its arrow to the note's text.
  expect(container.querySelector('ol')?.textContent?.trim()).toBe('In the hall.')
})

// The hyphens pass since a line of nothing else is a thematic break, which nests nothing. The
// quote marks and numbers open 101 levels.
test.each([
  ['> '.repeat(101), true],
  ['1. '.repeat(101), true],
  ['**a'.repeat(10_001), true],
  ['- '.repeat(101), false],
  ['* a\n'.repeat(10_001), false],
  ['| *a* |\n'.repeat(10_001), false],
])('only a text that would block the window shows as it is (%#)', (text, isPlain) => {
  // The child is a fixed word, so the container equals the source only if the child was left out.
  const { container } = render(<PlainOnError text={text}>rendered</PlainOnError>)
  expect(container.textContent === text).toBe(isPlain)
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
  // "Before" is still there: the error stops at the boundary around the broken text and leaves its
  // sibling alone.
  expect(container.textContent).toBe('Before>>>>')
})
