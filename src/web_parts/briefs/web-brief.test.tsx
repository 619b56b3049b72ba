/*
 * Tests the brief's page from typing to the requests that it sends, over a fake bridge. A request
 * stays open until the test answers it, which leaves room to type, save or leave in between. Most
 * checks compare the full list of written bodies, so a write too many fails them as well as a
 * wrong base version.
 */
import { act, fireEvent, render, screen } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { afterEach, expect, test, vi } from 'vitest'
import { fakeBridge } from '../../../tests/fake-bridge'
import { shownEditor, typeInto } from '../../../tests/test-editor'
import { BRIEF_MAX_LENGTH, type BriefRecord } from '../../bridge/tasks/brief'
import { webJson } from '../../bridge/web-answer'
import { briefSaves } from '../../renderer/shared/kept-text/kept-saves'
import { markdownOf } from '../editor/markdown/lossless-markdown'
import { WebBrief } from './web-brief'

/**
 * Takes hours of two digits, since it adds no zero: 9 would give `T9:00`, which is no valid ISO
 * time.
 */
const at = (hour: number) => `2026-03-07T${hour}:00:00.000Z`
const REVISION = { id: crypto.randomUUID(), createdAt: at(10), isCurrent: false, source: 'edit', authorName: 'Ada' }

// Puts the real clock back even when a test fails halfway, so that the next one doesn't start with
// a stopped clock.
afterEach(() => void vi.useRealTimers())

async function openBrief(given: Partial<BriefRecord> = {}) {
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  const bridge = fakeBridge()
  const brief: BriefRecord = {
    ...{ kind: 'list', placeId: crypto.randomUUID(), title: 'Hall', contentMarkdown: 'Old', lastEditedAt: at(10) },
    ...{ frozenSections: [], marks: [], canEdit: true, canLead: false, ...given },
  }
  const { unmount } = render(<WebBrief brief={brief} workspaceId="w" appWorkspace="" />)
  const editor = await shownEditor()
  // With the caret at the end, typing "e" and then "r" turns "Old" into "Olde" and "Older", the
  // texts that the tests look for.
  act(() => void editor.commands.setTextSelection(editor.state.doc.content.size))
  const answer = (status: number, body: object) => bridge.answer('tasks.briefRequest', webJson(status, body))
  return {
    ...{ bridge, brief, editor, unmount, answer },
    // The bodies in the order they were sent. Requests without one, such as the reads of the
    // history, drop out.
    writes: () => bridge.requests('tasks.briefRequest').flatMap(([{ body }]) => (body ? JSON.parse(body) : [])),
    confirm: (contentMarkdown: string, lastEditedAt: string) =>
      answer(200, { brief: { contentMarkdown, lastEditedAt } }),
  }
}

/**
 * The async form lets promises settle between timers, and `act` has React apply what follows from
 * them.
 */
const wait = (ms: number) => act(() => vi.advanceTimersByTimeAsync(ms))
const press = (name: string | RegExp) => userEvent.click(screen.getByRole('button', { name }))

test.each(['space', 'list'] as const)(
  'a %s saves after a pause, and again for what was typed meanwhile',
  async (kind) => {
    const { editor, writes, confirm } = await openBrief({ kind })
    vi.useFakeTimers()
    await typeInto(editor, 'e')
    // One millisecond short of the autosave delay of 1,500. The next step completes it.
    await wait(1_499)
    expect(writes()).toEqual([])
    await wait(1)
    await typeInto(editor, 'r')
    // Far longer than the delay, yet the "r" isn't sent: no autosave timer runs while a save is
    // out. It starts when the answer comes, hence the further 1,500 below.
    await wait(5_000)
    screen.getByText('Saving…')
    await confirm('Olde', at(11))
    await wait(1_500)
    expect(writes()).toEqual([
      { contentMarkdown: 'Olde', baseLastEditedAt: at(10) },
      { contentMarkdown: 'Older', baseLastEditedAt: at(11) },
    ])
  },
)

test('neither opening a text nor one over the cap sends anything', async () => {
  // Markdown that an editor could well write in another style, with an underlined heading, a star
  // as bullet and underscores for bold. Opening it must not count as an edit.
  const { editor, writes, unmount } = await openBrief({ contentMarkdown: 'Title\n=====\n\n* __one__\n' })
  vi.useFakeTimers()
  await wait(5_000)
  act(() => void editor.commands.setContent('x'.repeat(BRIEF_MAX_LENGTH + 1_200)))
  await wait(5_000)
  expect(screen.getByRole('alert').textContent).toContain('Brief is 1,200 characters over')
  // Leaving hands unsaved text to the kept-text store, which must hold back a text over the cap
  // too.
  unmount()
  await wait(5_000)
  expect(writes()).toEqual([])
})

test('a conflict stops a list from saving, and lets a space write over the newer version', async () => {
  for (const kind of ['list', 'space'] as const) {
    const { bridge, brief, editor, writes, answer, unmount } = await openBrief({ kind })
    vi.useFakeTimers()
    await typeInto(editor, 'e')
    await wait(1_500)
    await answer(409, { error: 'conflict', serverLastEditedAt: at(12) })
    await bridge.answer('tasks.brief', { status: 'ok', brief: { ...brief, contentMarkdown: 'Theirs' } })
    await typeInto(editor, 'r')
    // The "r" would have been saved in this time if the conflict hadn't paused the autosave.
    await wait(5_000)
    screen.getByTestId('brief-conflict-banner')
    expect(writes()).toHaveLength(1)
    if (kind === 'space') {
      fireEvent.click(screen.getByRole('button', { name: 'Keep my version' }))
      await wait(0)
      // The refusal named 12 o'clock, while the brief read after it still says 10. So the base of
      // the second write comes from the refusal.
      expect(writes()[1]).toEqual({ contentMarkdown: 'Older', baseLastEditedAt: at(12) })
    }
    vi.useRealTimers()
    unmount()
  }
})

test.each(['space', 'list'] as const)(
  'after "Keep mine" a %s’s editor saves on, over the kept version',
  async (kind) => {
    const { bridge, brief, editor, writes, answer, confirm } = await openBrief({ kind })
    const theirs = { status: 'ok', brief: { ...brief, contentMarkdown: 'Theirs', lastEditedAt: at(11) } } as const
    await typeInto(editor, 'e')
    await press('Save')
    await answer(409, { error: 'conflict', serverLastEditedAt: at(11) })
    await bridge.answer('tasks.brief', theirs)
    // Saves past the editor, as the kept text's notice would. The promise is awaited further down
    // because it can't settle before the two answers that follow.
    const kept = briefSaves.keepMine(brief, 'Olde', null)
    await typeInto(editor, 'r')
    await bridge.answer('tasks.brief', theirs)
    await confirm('Olde', at(12))
    expect(await kept).toBe(true)
    await press('Save')
    // The editor has taken over "Olde" as its saved text and 12 o'clock as its base, though it
    // didn't send that save itself. Otherwise this write would name an older version.
    expect(writes().at(-1)).toEqual({ contentMarkdown: 'Older', baseLastEditedAt: at(12) })
  },
)

// Each row has the text and version in the title's answer, then the base expected of the next
// save. In the last row 11:00 at +02:00 is 09:00 UTC, which is before 10:00 although its text
// sorts after it.
test.each([
  ['adopted when it holds our text', 'Old', at(11), at(11)],
  ['not adopted when it holds a colleague’s text', 'Theirs', at(11), at(10)],
  ['not adopted when it is older', 'Old', '2026-03-07T11:00:00+02:00', at(10)],
])('the version of a new title is %s', async (_, answeredText, version, base) => {
  const { editor, writes, confirm } = await openBrief()
  await press('Hall')
  // The field opens with its text selected, so typing replaces "Hall". The spaces around the new
  // title are trimmed before it is sent.
  await userEvent.keyboard(' Stage {Enter}')
  await confirm(answeredText, version)
  await screen.findByRole('heading', { name: 'Stage' })
  await typeInto(editor, 'e')
  await press('Save')
  expect(writes()).toEqual([{ title: 'Stage' }, { contentMarkdown: 'Olde', baseLastEditedAt: base }])
})

test.each(['space', 'list'] as const)('a %s’s text waits for its title, and builds on its version', async (kind) => {
  const { editor, writes, confirm } = await openBrief({ kind })
  await press('Hall')
  await userEvent.keyboard('Stage{Enter}')
  await typeInto(editor, 'e')
  await press('Save')
  // Answers the title, the one request that is out so far. The text was saved before this, but
  // reads its base when its turn comes and so names 11 o'clock.
  await confirm('Old', at(11))
  await expect.poll(writes).toEqual([{ title: 'Stage' }, { contentMarkdown: 'Olde', baseLastEditedAt: at(11) }])
})

test('a title that is unchanged, empty, given up or refused stays as it was', async () => {
  const { writes, answer } = await openBrief()
  // In turn: the same title once trimmed, an empty one because Backspace deletes the selection,
  // and one given up. None of them may send a request.
  for (const keys of [' Hall {Enter}', '{Backspace}{Enter}', 'Stage{Escape}']) {
    await press('Hall')
    await userEvent.keyboard(keys)
  }
  expect(writes()).toEqual([])
  await press('Hall')
  await userEvent.keyboard('Stage{Enter}')
  await answer(403, { error: 'forbidden' })
  await screen.findByText("Couldn't save the title. You don't have permission to do this.")
  screen.getByRole('button', { name: 'Hall' })
})

/**
 * Opens the history and one old version in it. The two answers belong to two reads, first the list
 * and then the text, and must come in that order.
 */
async function openOldVersion({ answer }: Awaited<ReturnType<typeof openBrief>>) {
  await press('History')
  await answer(200, { brief: { lastEditedAt: at(10) }, revisions: [REVISION] })
  await userEvent.click(await screen.findByRole('button', { name: /Ada · Edited/ }))
  await answer(200, { revision: { contentMarkdown: 'Earlier' } })
  await screen.findByText('Earlier')
}

test('a refused restore changes nothing, and the next try names the newer version', async () => {
  const opened = await openBrief()
  const { editor, writes, answer } = opened
  await openOldVersion(opened)
  await press('Restore this version')
  await press('Restore')
  await answer(409, { error: 'conflict' })
  // After the refusal the history is read again. This answer brings the version that the second
  // try has to name.
  await answer(200, { brief: { lastEditedAt: at(12) }, revisions: [REVISION] })
  await screen.findByText(/nothing was restored/)
  expect(markdownOf(editor)).toBe('Old')

  await press('Restore this version')
  await press('Restore')
  await answer(200, { status: 'restored', brief: { contentMarkdown: 'Earlier', lastEditedAt: at(13), marks: [] } })
  await screen.findByText('Version restored.')
  expect(markdownOf(editor)).toBe('Earlier')
  expect(writes()).toEqual([{ expectedLastEditedAt: at(10) }, { expectedLastEditedAt: at(12) }])
})

test('a restore that is answered after the person left is told as one', async () => {
  const opened = await openBrief()
  await openOldVersion(opened)
  await press('Restore this version')
  await press('Restore')
  opened.unmount()
  // The answer is meant to find the editor gone, and tiptap's React hook destroys it a moment
  // after the unmount.
  await vi.waitUntil(() => opened.editor.isDestroyed)
  await opened.answer(200, {
    status: 'restored',
    brief: { contentMarkdown: 'Earlier', lastEditedAt: at(11), marks: [] },
  })
  await screen.findByText(/Version restored\./)
})

test('somebody who may only read gets the text and the history, and nothing that changes them', async () => {
  const opened = await openBrief({ kind: 'space', canEdit: false })
  expect(opened.editor.isEditable).toBe(false)
  // The full list of buttons, so it also proves that there is no Save and that the title can't be
  // clicked.
  expect(screen.getAllByRole('button').map(({ textContent }) => textContent)).toEqual(['History'])
  await openOldVersion(opened)
  expect(screen.queryByRole('button', { name: /Restore/ })).toBeNull()
})
