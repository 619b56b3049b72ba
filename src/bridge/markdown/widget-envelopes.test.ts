import { expect, test } from 'vitest'
import { buildWidgetEnvelope, scanWidgetLines, splitMarkdownByWidgetEnvelopes } from './widget-envelopes'

const ID = '0f3a9c1e-7b2d-4a58-b6c0-e9f1a2d3c4b5'
const WIDGET = buildWidgetEnvelope(ID)

test.each([
  { name: 'right under text', lines: ['Text', WIDGET], isFound: true },
  { name: 'indented under text', lines: ['Text', `    ${WIDGET}`], isFound: true },
  { name: 'indented after a blank line', lines: ['Text', '', `    ${WIDGET}`], isFound: false },
  { name: 'indented under a heading', lines: ['# Title', `\t${WIDGET}`], isFound: false },
  { name: 'after a longer closing fence', lines: ['~~~', '~~~~ ', WIDGET], isFound: true },
  { name: 'after a shorter closing fence', lines: ['````', '```', WIDGET], isFound: false },
  { name: 'after inline code that looks like a fence', lines: ['```a`b', WIDGET], isFound: true },
  { name: 'with Windows line ends', lines: ['```js\r', '```\r', `${WIDGET}\r`], isFound: true },
  { name: 'in a list item', lines: ['- One', '', `  ${WIDGET}`], isFound: true },
  { name: 'in a nested item', lines: ['1. One', '   - Two', '', `     ${WIDGET}`], isFound: true },
  { name: 'right behind a marker', lines: [`- ${WIDGET}`], isFound: true },
  { name: 'in a quote', lines: ['> One', '>', `> ${WIDGET}`], isFound: true },
  { name: 'in the code of a list item', lines: ['- ```', `  ${WIDGET}`], isFound: false },
  { name: 'indented in a list item', lines: ['- One', '', `      ${WIDGET}`], isFound: false },
  { name: 'with text beside it', lines: [`${WIDGET} and more`], isFound: false },
  { name: 'with markup for an id', lines: ['<!-- vemra:widget:"><img/src=x> -->'], isFound: false },
])('an envelope $name is a widget: $isFound', ({ lines, isFound }) => {
  expect([...scanWidgetLines(lines.join('\n'))].at(-1)?.widgetId).toBe(isFound ? ID : null)
})

test('a body splits at its widgets, without blank segments', () => {
  const widget = { type: 'widget', widgetId: ID }
  expect(splitMarkdownByWidgetEnvelopes([' ', WIDGET, '', WIDGET, 'One', '', 'Two'].join('\n'))).toEqual([
    widget,
    widget,
    { type: 'markdown', text: 'One\n\nTwo' },
  ])
})

test('text after a widget in a list item doesn’t become code, and real code stays', () => {
  const lines = [
    '1. One',
    '   - Two',
    '',
    `     ${WIDGET}`,
    '',
    '     More',
    '',
    '         code',
    '   - Three',
    '2. Four',
  ]
  expect(splitMarkdownByWidgetEnvelopes(lines.join('\n')).at(-1)).toEqual({
    type: 'markdown',
    text: '\nMore\n\n    code\n- Three\n2. Four',
  })
  expect(splitMarkdownByWidgetEnvelopes(`${WIDGET}\n    code`).at(-1)).toEqual({ type: 'markdown', text: '    code' })
})

test('a line of nothing but markers is read at once', { timeout: 2_000 }, () => {
  expect(splitMarkdownByWidgetEnvelopes(`${'- '.repeat(50_000)}x\n\n${WIDGET}`)).toHaveLength(2)
})
