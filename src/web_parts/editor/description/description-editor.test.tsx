/*
 * Runs the description editor on a fake bridge and follows unsaved text through failed and slow
 * saves, newer descriptions, Cancel and versions set aside. `open` mounts the editor, and its
 * `store` renders it again with another value, as when the task changes elsewhere. Many tests end
 * by comparing the text kept for the place with the markdown in the editor, since the two must
 * agree while there is something to save. The last test renders the editor itself, because it
 * needs one that can't be edited.
 */
import { act, fireEvent, render, screen, waitFor } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { expect, onTestFinished, test, vi } from 'vitest'
import { fakeBridge } from '../../../../tests/fake-bridge'
import { pasteInto, pressIn, shownEditor, typeInto } from '../../../../tests/test-editor'
import { mentionMarkdown } from '../../../bridge/markdown/mention-links'
import { pageLinkMarkdown } from '../../../bridge/markdown/page-links'
import { keptBrief, noteBriefText } from '../../../renderer/shared/kept-text/kept-briefs'
import { markdownOf } from '../markdown/lossless-markdown'
import { DescriptionEditor } from './description-editor'

const ID = '0f3a9c1e-7b2d-4a58-b6c0-e9f1a2d3c4b5'
const button = (name: string) => screen.getByRole('button', { name })

/** `kept` was typed on `keptOn` in an earlier visit. */
async function open(value: string, earlier?: { kept: string; keptOn: string }, readStored?: () => Promise<string>) {
  fakeBridge()
  // A fresh id for each call, so that text kept by one test doesn't turn up in another.
  const place = { kind: 'task-description', placeId: crypto.randomUUID() } as const
  // Has to come before the render, as the editor looks for kept text when it starts.
  if (earlier) noteBriefText(place, earlier.kept, earlier.keptOn, false)
  const onSave = vi.fn(async (_markdown: string) => true)
  const onKeyAbove = vi.fn()
  const element = (stored: string) => (
    <div role="none" onKeyDown={onKeyAbove}>
      <DescriptionEditor taskId={place.placeId} title="Task" value={stored} canEdit focus {...{ onSave, readStored }} />
    </div>
  )
  const { rerender } = render(element(value))
  const editor = await shownEditor()
  // The focus is set in an effect, and `userEvent.keyboard` types into whatever has the focus.
  await waitFor(() => expect(document.activeElement).toBe(editor.view.dom))
  const keptText = () => keptBrief(place).text?.content
  return { editor, onSave, onKeyAbove, keptText, store: (stored: string) => rerender(element(stored)) }
}

test('a failed save keeps the text, and a save keeps pictures, mentions and page links', async () => {
  const value = `![Plan](/a.png) ${mentionMarkdown(ID, 'Ann')} ${pageLinkMarkdown({ kind: 'cortex', id: ID })} a.md`
  const { editor, onSave, keptText } = await open(value)
  screen.getByText('Picture (see it on the web): Plan')
  await pressIn(editor, 'Enter', { ctrlKey: true })
  // The text is still clean, so the save key has nothing to send.
  expect(onSave).not.toHaveBeenCalled()

  // Of the pasted mark and picture only the mark is expected to arrive, hence the `!` after the
  // value below.
  await pasteInto(editor, { html: '!<img src="/api/attachments/b.png">' })
  onSave.mockResolvedValueOnce(false)
  await pressIn(editor, 'Enter', { ctrlKey: true })
  await screen.findByRole('alert')
  expect(keptText()).toBe(`${value}!`)

  await userEvent.click(button('Save'))
  await screen.findByText('Saved')
  expect(onSave).toHaveBeenLastCalledWith(`${value}!`)
  // The successful save clears the kept text and leaves the editor as it was.
  expect([keptText(), markdownOf(editor)]).toEqual([undefined, `${value}!`])
})

test.each([
  ['typed', ' three', 'one two three'],
  ['undone', '{Control>}z{/Control}', 'one'],
])('what is %s during a save stays so, and is the next text to save', async (_what, keys, text) => {
  const { editor, onSave, store, keptText } = await open('one')
  // Holding on to `resolve` keeps the save pending until the test answers it.
  let answer = (_isSaved: boolean) => {}
  onSave.mockReturnValueOnce(new Promise((resolve) => (answer = resolve)))
  // Saves "one two", then sends the keys of the case while the answer is out: " three" gives "one
  // two three", and undo gives "one".
  await userEvent.keyboard(` two{Control>}{Enter}{/Control}${keys}`)
  store('one two') // The task shows it before the answer.
  await act(async () => answer(true))
  // The answer must neither start a second save nor clear the later text.
  expect(onSave.mock.calls).toEqual([['one two']])
  expect([keptText(), markdownOf(editor)]).toEqual([text, text])
  await userEvent.click(button('Save'))
  expect(onSave).toHaveBeenLastCalledWith(text)
})

test('a newer description replaces a clean text, and waits for Cancel behind an unsaved one', async () => {
  const { editor, store, keptText } = await open('one')
  // Nothing has been typed yet, so this replaces the text at once. The later "three" meets an
  // unsaved "!" and has to wait.
  store('one\n\ntwo')
  await typeInto(editor, '!') // In the same line as before.
  store('three')
  expect(markdownOf(editor)).toBe('one!\n\ntwo')
  await userEvent.click(button('Cancel'))
  // Cancel leaves no undo step, so the discarded text can't come back that way.
  expect(editor.commands.undo()).toBe(false)
  expect([keptText(), markdownOf(editor)]).toEqual([undefined, 'three'])
})

test('a save replaces only the colleague’s version that the person was told of', async () => {
  // `readStored` returns this variable's current value, so each round can change what a save
  // finds.
  let stored = 'one'
  const { editor, onSave, store } = await open('one', undefined, async () => stored)
  await typeInto(editor, '!')
  // Each version needs its own warning. Having been told of "two" doesn't permit replacing
  // "three", so the first Save of each round only shows the note.
  for (const theirs of ['two', 'three']) {
    stored = theirs
    store(theirs) // The panel reads it before the person saves.
    expect(screen.queryByText('Saving replaces the newer description.')).toBeNull()
    await userEvent.click(button('Save'))
    await screen.findByText('Saving replaces the newer description.')
    expect(onSave).not.toHaveBeenCalled()
  }
  // Nothing newer has come since the last note, so this click is the first that saves.
  await userEvent.click(button('Save'))
  expect(onSave.mock.calls).toEqual([['one!']])
})

test('Cancel shows the colleague’s version that the person was told of, and sets theirs aside', async () => {
  // The `value` prop stays "one" here, so only the read before saving reveals "two".
  const { editor } = await open('one', undefined, async () => 'two')
  await typeInto(editor, '!')
  await userEvent.click(button('Save'))
  await userEvent.click(button('Cancel'))
  expect(markdownOf(editor)).toBe('two')
  screen.getByText('one!')
})

test('kept text comes back, undo ends at it, and Cancel brings the stored text', async () => {
  // The text was typed on "base", which is still the stored text, so it returns to the editor
  // instead of being set aside.
  const { editor, keptText } = await open('base', { kept: 'mine', keptOn: 'base' })
  screen.getByText(/Your text from before is back/)
  await typeInto(editor, '!')
  await act(async () => editor.commands.undo())
  // The first undo took back the "!". A second must not go past the restored text to "base".
  expect(editor.commands.undo()).toBe(false)
  expect(markdownOf(editor)).toBe('mine')

  await userEvent.click(button('Cancel'))
  expect([keptText(), markdownOf(editor)]).toEqual([undefined, 'base'])
  expect(screen.queryByRole('button', { name: 'Save' })).toBeNull()
})

test('taking a version that was set aside sets the typed text aside in turn', async () => {
  // "mine" was typed on "older", but "newer" is stored now, so the editor shows "newer" and "mine"
  // waits in the notice.
  const { editor, keptText } = await open('newer', { kept: 'mine', keptOn: 'older' })
  await typeInto(editor, '!')
  await userEvent.click(button('Use my version'))
  expect(document.activeElement).toBe(editor.view.dom)
  expect(editor.commands.undo()).toBe(false)
  // The version taken counts as unsaved text, so it is kept as well.
  expect([keptText(), markdownOf(editor)]).toEqual(['mine', 'mine'])
  screen.getByText('newer!')

  // The first click only asks, and the version is still there; the second deletes it.
  await userEvent.click(button('Delete my version'))
  screen.getByText('newer!')
  await userEvent.click(button('Delete my version'))
  expect(screen.queryByText('newer!')).toBeNull()
  expect(document.activeElement).toBe(editor.view.dom)
})

test('Escape leaves the editor, and goes no further', async () => {
  const { editor, onKeyAbove } = await open('text')
  await pressIn(editor, 'Escape')
  expect(document.activeElement).not.toBe(editor.view.dom)
  // The wrapper's key handler stands for whatever surrounds the editor and would react to Escape
  // too.
  expect(onKeyAbove).not.toHaveBeenCalled()
})

test('a link to a document opens on the web also for those who may only read the description', async () => {
  const info = { version: '1', logsFolder: '', system: 'plain', webOrigin: 'https://app.vemra.test' } as const
  fakeBridge({ app: { getInfo: async () => info } })
  const openWindow = vi.spyOn(window, 'open').mockReturnValue(null)
  onTestFinished(() => openWindow.mockRestore())
  const description = { taskId: 'read-only', title: 'Task', value: '[Guide](/cortex/guide)', canEdit: false }
  render(<DescriptionEditor {...description} focus={false} onSave={async () => true} />)
  const { view } = await shownEditor()
  const link = screen.getByText('Guide')
  // Hands the click straight to the editor's `handleClick` handlers, without relying on mouse
  // coordinates. Position 1 is the start of the first paragraph, where the link begins.
  link.addEventListener('click', (event) => view.someProp('handleClick', (handle) => handle(view, 1, event)))
  fireEvent.click(link)
  // The origin comes from the asynchronous `getInfo`, so the window opens only some time after the
  // click.
  await waitFor(() => expect(openWindow.mock.calls[0]?.[0]).toBe('https://app.vemra.test/cortex/guide'))
})
