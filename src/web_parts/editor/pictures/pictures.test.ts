/*
 * Checks how pictures are pasted, uploaded, shown and saved through an editor, then the clipboard,
 * address and naming rules by table. An upload here ends only when a test says so:
 * `uploadingEditor` keeps its resolver under the file name, and `finish` calls it with a result.
 * Saved content is read as markdown and shown content from the DOM, because markers and chips must
 * appear in the second and not in the first.
 */
import { act, fireEvent, screen } from '@testing-library/react'
import { expect, test, vi } from 'vitest'
import { pasteInto, testEditor, typeInto } from '../../../../tests/test-editor'
import { EDITOR_IMAGE_MESSAGES, refusal } from '../../kit/pictures/editor-image-rules'
import type { EditorImageResult } from '../../kit/pictures/upload-editor-image'
import { documentEditorExtensions } from '../extensions/document-editor-extensions'
import { loadMarkdown, markdownOf } from '../markdown/lossless-markdown'
import { pastedAttachmentImagePath } from './paste-guard'
import { DISCARD_META } from './pending-uploads'
import { altTextForFile, clipboardCarriesContent } from './read-clipboard'

const png = (name: string) => new File(['x'], name, { type: 'image/png' })
const markers = () => screen.queryAllByText('Uploading picture…')

function uploadingEditor(markdown = '') {
  // Keyed by name, so files that are to upload in one test need different names, or the later one
  // hides the earlier one's resolver.
  const uploads = new Map<string, { signal: AbortSignal; resolve: (result: EditorImageResult) => void }>()
  const imageUpload = {
    upload: ({ name }: File, signal: AbortSignal) =>
      new Promise<EditorImageResult>((resolve) => uploads.set(name, { signal, resolve })),
    onUploadError: vi.fn(),
    onPendingChange: vi.fn(),
  }
  const editor = testEditor(markdown, documentEditorExtensions({ placeholder: '', imageUpload }))
  // The async `act` lets the work that follows the promise run before the next assertion. Without
  // a result, `a.png` succeeds with the address `/a.png`.
  const finish = (name: string, result: EditorImageResult = { ok: true, src: `/${name}` }) =>
    act(async () => uploads.get(name)?.resolve(result))
  return { editor, uploads, finish, ...imageUpload }
}

test('pictures land in the order of their files, before what was typed meanwhile', async () => {
  const { editor, finish, onPendingChange } = uploadingEditor('See')
  await pasteInto(editor, { files: [png('a.png'), png('b.png'), png('c.png')] })
  await typeInto(editor, ' here')
  // The markers are decorations, so three are on screen while the markdown holds only the text.
  expect(markers()).toHaveLength(3)
  expect(markdownOf(editor)).toBe('See here')

  // The three places start at one position. When c lands, those of a and b stay before it; when a
  // lands, b's place moves behind it, because its file came later.
  for (const name of ['c.png', 'a.png', 'b.png']) await finish(name)
  expect(markdownOf(editor)).toBe('See![a](/a.png)![b](/b.png)![c](/c.png) here')
  // One call for the whole paste with 3, then one for each upload that ends.
  expect(onPendingChange.mock.calls.flat()).toEqual([3, 2, 1, 0])
})

test('refused files and a failed upload are each reported once, and leave no marker', async () => {
  const { editor, finish, onUploadError } = uploadingEditor()
  const pdf = new File(['x'], 'a.pdf', { type: 'application/pdf' })
  // Two refused files surround an accepted one, and the two share a single message.
  await pasteInto(editor, { files: [pdf, png('a.png'), pdf] })
  await finish('a.png', refusal('network'))
  expect(onUploadError.mock.calls.flat()).toEqual([EDITOR_IMAGE_MESSAGES.not_an_image, EDITOR_IMAGE_MESSAGES.network])
  expect(markers()).toEqual([])
})

// Two uploads are dropped in each case, yet a newer text gives one message, not two. The other
// cases are silent because the loss was asked for.
test.each([
  { by: 'a newer text', messages: 1 },
  { by: 'the writer', messages: 0 },
  { by: 'a host that discarded them', messages: 0 },
])('uploads whose text is replaced by $by are dropped', async ({ by, messages }) => {
  const { editor, finish, onUploadError } = uploadingEditor('old')
  await pasteInto(editor, { files: [png('a.png'), png('b.png')] })
  // Replacing a text that was selected from end to end counts as the writer's wish, so no place is
  // counted as lost.
  if (by === 'the writer') editor.commands.selectAll()
  // This goes out as a transaction of its own, so no upload is pending any more when the new text
  // arrives.
  if (by === 'a host that discarded them') editor.commands.setMeta(DISCARD_META, true)
  loadMarkdown(editor, 'new')
  // The upload still resolves after its place has gone, and must neither insert a picture nor add
  // a message.
  await finish('a.png')
  expect(markdownOf(editor)).toBe('new')
  expect(onUploadError).toHaveBeenCalledTimes(messages)
})

test('leaving cancels the running uploads', async () => {
  const { editor, uploads } = uploadingEditor()
  await pasteInto(editor, { files: [png('a.png')] })
  await act(async () => editor.destroy())
  expect(uploads.get('a.png')?.signal.aborted).toBe(true)
})

test('a paste keeps only the app’s own pictures, and only where there is an uploader', async () => {
  // The second address is absolute but on the page's own origin. It is kept as its path alone,
  // which also drops the `?c`.
  const html = `<p>a<img src="https://outside.test/a.png"><img src="${location.origin}/api/attachments/b.png?c"></p>`
  const [{ editor }, without] = [uploadingEditor(), testEditor()]
  await pasteInto(editor, { html })
  await pasteInto(without, { html })
  expect([markdownOf(editor), markdownOf(without)]).toEqual(['a![](/api/attachments/b.png)', 'a'])
})

test('a picture that fails to load shows a chip, and is saved unchanged', async () => {
  const editor = testEditor('![Plan](https://outside.test/a.png)')
  fireEvent.error(screen.getByAltText('Plan'))
  await typeInto(editor, '.')
  // `textContent` includes the part of the chip that is meant for screen readers only.
  expect(editor.view.dom.textContent).toBe('Plan (image unavailable).')
  expect(markdownOf(editor)).toBe('![Plan](https://outside.test/a.png).')
})

// The first two name another host, since a URL parser reads the backslash as a slash. The third
// resolves to `/api/secret`. The fourth hides its slash as `%2F`, which the parser leaves alone,
// so a pattern refuses it. The last has the right path on another origin.
test.each([
  '//outside.test/api/attachments/a.png',
  '/\\outside.test/api/attachments/a.png',
  '/api/attachments/../secret',
  'https://app.test/api/attachments/..%2Fsecret',
  'https://outside.test/api/attachments/a.png',
])('%s is no picture of the app', (src) => {
  expect(pastedAttachmentImagePath(src, 'https://app.test')).toBeNull()
})

// Text is no content when it is empty, names the pasted file by path, or repeats the address of
// the only picture. A different address, a sentence, a table or a second picture is content.
test.each([
  { plain: '', html: '', isContent: false },
  { plain: 'C:\\Shots\\my shot.png', html: '', isContent: false },
  { plain: 'file:///shots/my%20shot.png', html: '', isContent: false },
  { plain: 'https://a.test/b', html: '<meta charset="utf-8"><a><img src="https://a.test/b"></a>', isContent: false },
  { plain: 'https://a.test/other', html: '<img src="https://a.test/b">', isContent: true },
  { plain: 'A sentence.', html: '', isContent: true },
  { plain: '', html: '<table></table>', isContent: true },
  { plain: '', html: '<img src="a"><img src="b">', isContent: true },
])('a file with $plain and $html is content: $isContent', ({ isContent, ...texts }) => {
  expect(clipboardCarriesContent({ ...texts, files: [png('my shot.png')] })).toBe(isContent)
})

// The extension goes first, then a name such as "image" gives way to the general text. Brackets
// and outer underscores become spaces that are collapsed and trimmed, while the underscore inside
// `my_photo` stays.
test.each([
  ['IMAGE.PNG', 'Pasted picture'],
  ['my_photo.jpeg', 'my_photo'],
  ['_summer_.png', 'summer'],
  ['shot [1].png', 'shot 1'],
])('%s gets the alternative text "%s"', (name, alt) => {
  expect(altTextForFile(name)).toBe(alt)
})
