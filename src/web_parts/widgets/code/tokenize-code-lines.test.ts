/*
 * Checks which stretches count as comments, including delimiters inside strings and comments left
 * open.
 */
import { expect, test } from 'vitest'
import { tokenizeCodeLines } from './tokenize-code-lines'

// Each comment stands in «».
test.each([
  ['js', 'a = "http://b" «// c»\nd'],
  ['js', "'it\\'s // a' «// b»"],
  ['js', '`a\n/* b` «/* c */»'],
  ['js', '"open\\\n«/* a»\n«b»\n\n«*/» c\n'],
  ['css', 'a{} «/* b */» c // d "/*" `«/*/ e»'],
  ['html', '"«<!-- a»\n«b»'],
  ['html', ''],
] as const)('finds the comments in %s: %j', (language, marked) => {
  // The marks are stripped for the input and put back around the found comments, so one string is
  // both input and expectation.
  const lines = tokenizeCodeLines(marked.replace(/[«»]/g, ''), language)
  const found = lines.map((line) => line.map(({ text, isComment }) => (isComment ? `«${text}»` : text)).join(''))
  expect(found).toEqual(marked.split('\n'))
})
