/*
 * Checks what pasted widget markup is refused for, what passes unchanged, and how a whole page is
 * unwrapped. Most cases go through `preparePastedWidgetHtml`, whose messages quote the offending
 * part; two tests call `findWidgetExternalRefs` directly. The last one guards the running time of
 * the patterns.
 */
import { expect, test } from 'vitest'
import { findWidgetExternalRefs } from './external-refs'
import { preparePastedWidgetHtml } from './prepare-pasted-widget-html'

/**
 * Matches a part of the message, so that a row needs to name only the quoted snippet and a few
 * words around it.
 */
const refused = (part: string) => ({ ok: false, message: expect.stringContaining(part) })

// The second row pins the cut: its tag has 95 characters, over the limit of 80, so 77 remain, 13
// up to the quote and 64 of the address, followed by "…". The row with "&amp;#x2f;" needs entities
// decoded twice before its slashes appear.
test.each([
  ['<link a><SCRIPT\n defer  SRC = "a.js"></script>', 'remove <SCRIPT defer SRC = "a.js"> and paste the script'],
  [`<script src="${'a'.repeat(80)}">`, `remove <script src="${'a'.repeat(64)}… and`],
  ['<link rel=icon>', 'remove <link rel=icon> and'],
  ['<object data = " https://a.example/b">', 'the reference data = " https://a.example/b. Use'],
  ['<img src="&#x2F;&#47;a.example">', 'src="//a.example'],
  ['<img alt="&#x110000;" src="https&colon;&amp;#x2f;&sol;a.example">', 'src="https://a.example'],
  ['<use href="#a"/><use xlink:href="//a.example" x="1"/>', 'reference <use xlink:href="//a.example. Use'],
  ['<base href="/">', 'remove <base href="/">.'],
  ['<meta charset=a><meta http-equiv=refresh content=1>', 'remove <meta http-equiv=refresh content=1>.'],
  ['<style>@import "a.css";</style>', 'remove @import "a.css" and'],
  [`<p style="background:url( '//a.example' )">`, `remove url( '//a.example' ). Use`],
  ['<script>fetch(`https://a.example`)</script>', 'remove fetch(`https://a.example`.'],
  [' \n', 'Paste some HTML first.'],
  ['<html><head><style>p{}</style></head></html>', 'nothing to show'],
  ['<!doctype html><body> </body>', 'nothing to show'],
])('refuses %s', (html, part) => {
  expect(preparePastedWidgetHtml(html)).toEqual(refused(part))
})

// Addresses that load nothing from outside: a `data-src`, a link to click, a namespace, a data
// address. "<body>" inside a script's string must not count as a page to unwrap, nor
// `<linked-list>` as a `<link>`.
test.each([
  '<img data-src="https://a.example" src="data:image/png;base64,//AA">',
  '<a href="https://a.example">a</a><svg xmlns="http://www.w3.org/2000/svg"><use href="#icon"/></svg>',
  '<script>image.src = "data:,"; note = "<body>"</script><linked-list></linked-list>',
])('takes %s as it is', (html) => {
  // Only the white space around the markup is removed.
  expect(preparePastedWidgetHtml(` ${html}\n`)).toEqual({ ok: true, html })
})

test('unwraps a whole page: styles, body, then the head’s scripts', () => {
  // The script stands before the style here but ends up after the body in the result, while the
  // title is dropped.
  const head = '<head><title>T</title><script>a()</script><style>p{}</style></head>'
  expect(preparePastedWidgetHtml(`<!DOCTYPE html><html>${head}<body class="x">\n<header></header>\n</body>`)).toEqual({
    ok: true,
    html: '<style>p{}</style>\n<header></header>\n<script>a()</script>',
  })
})

test('reports one violation for each text, the markup’s first', () => {
  // The markup breaks two rules, yet "html" is expected once.
  const code = { html: '<base><link>', css: 'a{background:url(//a.example)}', js: 'new WebSocket("wss://a.example")' }
  expect(findWidgetExternalRefs(code).map(({ buffer }) => buffer)).toEqual(['html', 'css', 'js'])
})

// A quadratic pattern would need minutes for these, and so run into the test's time limit.
test('reads hostile text in one pass', () => {
  // Openings followed by 500,000 blanks tempt a pattern to backtrack over the blanks. The repeated
  // ones, 100,000 times each, tempt it to search to the end again from every start.
  const openings = ['url(', ' src=', '<use href=', '<meta http-equiv=', 'fetch(', '<script></script']
  const repeated = ['<script src=', '<link ', '<use href', '<meta ', 'url(//', '<body ', '<head ', '<style ']
  const texts = [...openings.map((text) => text + ' '.repeat(5e5)), ...repeated.map((text) => text.repeat(1e5))]
  for (const text of texts) {
    // None of these texts completes a reference, so nothing may be reported.
    expect(findWidgetExternalRefs({ html: text, css: text, js: text })).toEqual([])
    // The result isn't compared. This call is here for its running time.
    preparePastedWidgetHtml(`<html>${text}x`)
  }
})
