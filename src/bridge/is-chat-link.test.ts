/*
 * Runs sample URLs through `isChatLink`, one rule at a time.
 */
import { expect, test } from 'vitest'
import { isChatLink } from './is-chat-link'

/**
 * Pads to an exact length, so that 2048 and 2049 sit on either side of the limit.
 */
const ofLength = (length: number) => 'https://vemra.test/'.padEnd(length, 'a')

// The URL parser drops the line break in the last one, leaving a `javascript:` address for the
// protocol check to refuse.
test.each([
  { url: 'https://vemra.test/a?b=c#d', link: true },
  { url: ofLength(2048), link: true },
  { url: ofLength(2049), link: false },
  { url: 'http://vemra.test', link: false },
  { url: 'mailto:ann@vemra.test', link: false },
  { url: 'https://bank.test@vemra.test', link: false },
  { url: 'https://:secret@vemra.test', link: false },
  { url: 'https://', link: false },
  { url: '/settings', link: false },
  { url: 'java\nscript:alert(1)', link: false },
])('$url', ({ url, link }) => {
  expect(isChatLink(url)).toBe(link)
})
