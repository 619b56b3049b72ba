/*
 * Checks which addresses `chatLinks` picks from a message, how it trims them and in what order
 * they come.
 */
import { expect, test } from 'vitest'
import { chatLinks } from './chat-links'

const A = 'https://a.example/'

// In the fourth case a Markdown link stands between bare ones: the order is by position, and the
// repeated page counts once.
test.each([
  [`See ${A}x.`, [`${A}x`]],
  [`(see ${A}hall_(north)).`, [`${A}hall_(north)`]],
  [`**${A}x&amp;**`, [`${A}x`]],
  [`${A}2 then [one](<${A}1> "Title") and ${A}1`, [`${A}2`, `${A}1`]],
  [`HTTPS://A.Example/x#first ${A}x#second`, [`${A}x#first`]],
  [`${A}1 ${A}2 ${A}3 ${A}4`, [`${A}1`, `${A}2`, `${A}3`]],
  [`\`${A}inline\`\n\`\`\`js\n${A}fenced\n\`\`\`\n${A}after\n~~~\n${A}never-closed`, [`${A}after`]],
  [`![wall](${A}wall.png)`, []],
  [`http://a.example [mail](mailto:a@a.example) https://user@a.example ${A}${'x'.repeat(2048)}`, []],
])('the cards of %j', (markdown, links) => {
  expect(chatLinks(markdown)).toEqual(links)
})
