/*
 * Pins down how mentions are found and replaced in a draft, and how documents are listed, searched
 * and linked. The functions get plain values, so no component is drawn.
 */
import { expect, test } from 'vitest'
import { cortexDocumentLink, cortexDocumentsIn, matchingDocuments } from './add/cortex-documents'
import { mentionAt, withCortexDocument, withPersonMention } from './draft-text'

// In the last row the 42 characters before the caret start at the at sign and leave out the "a",
// so the length of 41 is what rules the mention out.
test.each([
  ['@', { start: 0, query: '' }],
  ['Ask (@Lucí', { start: 5, query: 'Lucí' }],
  ['noor@tidewell', null],
  ['@noor ', null],
  [`a@${'x'.repeat(41)}`, null],
])('the mention at the end of "%s"', (text, mention) => {
  expect(mentionAt(text, text.length)).toEqual(mention)
})

test('a person’s name replaces the mention, and the caret lands after it', () => {
  expect(withPersonMention('Hi @no and all', { start: 3, query: 'no' }, 'Noor')).toEqual({
    text: 'Hi @Noor and all',
    caret: 9,
  })
})

test('a document’s title and address can’t break out of their link', () => {
  expect(withCortexDocument('See!', 'A\\](https://evil.example)\n[B', 'https://app.example/cortex/a(1)')).toBe(
    'See! [A\\\\\\](https://evil.example) \\[B](https://app.example/cortex/a%281%29) ',
  )
})

test('a document is listed at its first place, and found by words of its title and place in any order', () => {
  const plan = { name: 'Seating plan', opens: 'document', slug: 'plan', children: [] } as const
  const folder = <Child>(name: string, ...children: Child[]) =>
    ({ name, opens: 'container', slug: null, children }) as const
  const documents = cortexDocumentsIn([folder('Clients', folder('Hall', plan)), plan, { ...plan, slug: 'copy' }])
  // The second `plan` repeats a slug and is left out, while `copy` stays, at the top with an empty
  // place.
  expect(documents.map(({ place }) => place)).toEqual(['Clients › Hall', ''])
  expect(matchingDocuments(documents, ' HALL seat')).toEqual([documents[0]])
  expect(matchingDocuments(documents, '  ')).toEqual(documents)
})

test.each([
  ['https://app.example/cortex/?w=1', 'https://app.example/cortex/a%20b%2F?w=1'],
  ['https://app.example/cortexes', null],
  ['file:///cortex', null],
])('the document link under %s', (cortexLink, link) => {
  expect(cortexDocumentLink(cortexLink, 'a b/')).toBe(link)
})
