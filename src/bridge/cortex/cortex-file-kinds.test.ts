/*
 * Checks which evidence decides a document's kind when its MIME type, link and storage path
 * disagree.
 */
import { expect, test } from 'vitest'
import { resolveCortexFileKind } from './cortex-file-kinds'

// "sweep.mp4" stays text because audio/mp4 settles it before any extension is read, while
// application/json is in no MIME table, so "deck.KEY" decides.
test.each([
  [{ mimeType: 'Application/PDF; version=2', storagePath: 'a/b.csv' }, 'pdf'],
  [{ mimeType: 'application/vnd.openxmlformats-officedocument.spreadsheetml.sheet' }, 'csv'],
  [{ mimeType: 'audio/mp4', storagePath: 'sweep.mp4' }, 'markdown'],
  [{ mimeType: 'application/json', storagePath: 'files/deck.KEY' }, 'presentation'],
  [{ sourceUrl: 'https://DOCS.google.com./spreadsheets/d/1/edit' }, 'google-sheet'],
  [{ sourceUrl: 'https://docs.google.com/documentary' }, 'markdown'],
  [{ sourceUrl: 'https://drive.google.com/file/d/1/a.pdf' }, 'drive'],
  [{ sourceUrl: 'https://example.com/plan.png?as=a.pdf' }, 'image'],
  [{}, 'markdown'],
])('%j is of the kind %s', (source, kind) => {
  expect(resolveCortexFileKind(source)).toBe(kind)
})
