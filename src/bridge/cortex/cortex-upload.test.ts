/*
 * Checks the three things a file chooser and an upload rely on: the type a file is sent as, the
 * reason it is refused, and that everything on offer would be accepted.
 */
import { expect, test } from 'vitest'
import {
  CORTEX_AUDIO_OVERSIZE_MESSAGE,
  CORTEX_OVERSIZE_MESSAGE,
  CORTEX_UNSUPPORTED_TYPE_MESSAGE,
  CORTEX_UPLOAD_ACCEPT,
  CORTEX_VIDEO_OVERSIZE_MESSAGE,
  cortexFileRefusal,
  cortexUploadMime,
} from './cortex-upload'

const MB = 1024 * 1024

// "a.constructor" must find nothing, as an inherited property name would if the types were kept in
// a plain object.
test.each([
  ['notes.MD', '', 'text/markdown'],
  ['notes.txt', 'Text/Markdown; charset=utf-8', 'text/markdown'],
  ['tour.mov', 'application/octet-stream', 'video/quicktime'],
  ['setup.exe', 'application/octet-stream', 'application/octet-stream'],
  ['pdf', '', ''],
  ['a.constructor', '', ''],
])('%s declared as "%s" is sent as "%s"', (name, declared, type) => {
  expect(cortexUploadMime(name, declared)).toBe(type)
})

// The cap itself still passes, and one byte more doesn't. Size is judged before type, so a 21 MB
// "a.exe" is called too large, not unsupported.
test.each([
  ['report.pdf', 20 * MB, '', null],
  ['report.pdf', 20 * MB + 1, '', CORTEX_OVERSIZE_MESSAGE],
  ['tour.mp4', 100 * MB, '', null],
  ['tour.mp4', 100 * MB + 1, '', CORTEX_VIDEO_OVERSIZE_MESSAGE],
  ['sweep.m4a', 100 * MB, 'audio/x-m4a', null],
  ['sweep.mp3', 100 * MB + 1, '', CORTEX_AUDIO_OVERSIZE_MESSAGE],
  ['logo.png', 10, 'image/svg+xml', CORTEX_UNSUPPORTED_TYPE_MESSAGE],
  ['a.exe', 21 * MB, '', CORTEX_OVERSIZE_MESSAGE],
])('%s of %i bytes, declared as "%s"', (name, size, declared, refusal) => {
  expect(cortexFileRefusal(name, size, declared)).toBe(refusal)
})

test('the file chooser is offered only what will be accepted', () => {
  const offered = CORTEX_UPLOAD_ACCEPT.split(',')
  // 18 extensions and 17 distinct types.
  expect(offered).toHaveLength(35)
  for (const entry of offered) {
    // An entry such as ".pdf" serves as a file name, the others as a declared type.
    expect(entry.startsWith('.') ? cortexFileRefusal(entry, 1, '') : cortexFileRefusal('', 1, entry)).toBeNull()
  }
})
