/*
 * Runs the autosave against a fake server on fake timers, and checks what is sent, when, and what
 * the person is told. Most tests follow one path: an edit, a wait, then a PATCH that names the
 * version it builds on. The server stores the text or answers 409, and the tests set its text and
 * version directly to play a colleague or another save. The last ones check the age label and the
 * building of a text from a summary and rules.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { fakeBridge } from '../../../../tests/fake-bridge'
import { buildWidgetEnvelope } from '../../../bridge/markdown/widget-envelopes'
import { type WebAnswer, webJson } from '../../../bridge/web-answer'
import { editingDocument } from '../../../renderer/shared/cortex/cortex-editor-answers'
import { createAutosave } from './create-autosave'
import { buildLegacyMarkdown } from './document-requests'
import { relativeAge } from './saved-indicator'

/**
 * The async variant also lets promises settle between timers, which a save needs in order to go
 * from its request to its answer.
 */
const pass = (ms: number) => vi.advanceTimersByTimeAsync(ms)

beforeEach(() => {
  vi.useFakeTimers()
  vi.spyOn(console, 'warn').mockImplementation(() => {})
})
afterEach(() => {
  vi.useRealTimers()
})

/** An editor of a document of its own, on a server that checks versions and takes `delayMs` for a save. */
function open(text = 'base') {
  const id = crypto.randomUUID()
  // `sent` lists the texts of all PATCH requests, stored or not. A `refusal` is given in place of
  // the version check.
  const server = { text, version: 1, delayMs: 0, refusal: null as WebAnswer | null, sent: [] as unknown[] }
  fakeBridge({
    cortex: {
      async editorRequest(request) {
        if (request.method === 'PATCH') {
          const { contentMarkdown, expectedUpdatedAt } = Object(request.save)
          // Noted before the delay, so a save that times out or is refused counts as sent too.
          server.sent.push(contentMarkdown)
          await new Promise((resolve) => setTimeout(resolve, server.delayMs))
          if (server.refusal) return server.refusal
          // As on a real server, a save is accepted only if it names the current version: after
          // one save, "v1" is refused and "v2" is accepted.
          if (expectedUpdatedAt !== `v${server.version}`) return webJson(409, { error: 'version_conflict' })
          Object.assign(server, { text: contentMarkdown, version: server.version + 1 })
        }
        // Reached by reads and by accepted saves alike, so a save's answer carries the new
        // version.
        return webJson(200, { document: { id, contentMarkdown: server.text, updatedAt: `v${server.version}` } })
      },
    },
  })
  editingDocument(id, id)
  const onConflict = vi.fn()
  const options = { docSlug: id, initialContent: text, initialSavedAtISO: 'v1', keptCopy: () => undefined, onConflict }
  const autosave = createAutosave(options)
  // The autosave is mounted at once, and `leave` is what `mount` returned. `reopen` mounts a
  // second autosave of the same document, with the same starting text and version.
  return { server, autosave, onConflict, leave: autosave.mount(), reopen: () => createAutosave(options).mount() }
}

test('each edit restarts the wait, and text typed during a save follows it', async () => {
  const { server, autosave } = open()
  server.delayMs = 3_000
  autosave.edit('a')
  await pass(1_000)
  autosave.edit('ab')
  // The edit at 1,000 ms restarted the wait of 1,500 ms, so nothing may go out until 2,500 ms.
  await pass(1_499)
  expect(server.sent).toEqual([])

  await pass(1)
  autosave.edit('abc')
  // The first save takes until 5,500 ms. "abc" must wait for its end, even though its own 1,500 ms
  // are over.
  await pass(2_000)
  expect(server.sent).toEqual(['ab'])
  await pass(10_000)
  expect(server.sent).toEqual(['ab', 'abc'])
  expect(autosave.view()).toMatchObject({ dirty: false, saving: false, error: null })
})

test('leaving sends at once, and sends nothing when nothing changed', async () => {
  const untouched = open()
  untouched.leave()
  await pass(5_000)
  expect(untouched.server.sent).toEqual([])

  const { server, autosave, leave } = open()
  autosave.edit('a')
  leave()
  // Far less than the usual wait, so the save must come from leaving.
  await pass(1)
  expect(server.text).toBe('a')
})

test('a leaving save stands down once the document was opened again', async () => {
  const { server, autosave, leave, reopen } = open()
  server.delayMs = 1_000
  autosave.edit('a')
  await pass(1_500)
  // "a" is still on its way here, so the leaving save of "ab" has to wait, and the document is
  // open again before its turn comes.
  autosave.edit('ab')
  leave()
  reopen()
  await pass(10_000)
  expect(server.sent).toEqual(['a'])
})

test.each([
  { text: 'x'.repeat(200_000), isSent: true },
  { text: 'é'.repeat(100_001), isSent: false },
])('the cap counts bytes (sent: $isSent)', async ({ text, isSent }) => {
  const { server, autosave } = open()
  autosave.edit(text)
  await pass(2_000)
  expect([server.sent.length > 0, autosave.view().overCap]).toEqual([isSent, !isSent])
})

test.each<[string, object, RegExp]>([
  ['too slow', { delayMs: 20_000 }, /timed out/],
  ['unreachable', { refusal: { kind: 'unreachable' } }, /may or may not/],
  ['refusing', { refusal: webJson(403, { error: 'forbidden' }) }, /^Couldn't save.*permission/],
  ['refusing with another 409', { refusal: webJson(409, { error: 'locked' }) }, /^Couldn't save/],
  ['always on another version', { refusal: webJson(409, { error: 'version_conflict' }) }, /changed again/],
])('a server that is %s leaves the text unsaved, and says so', async (_name, fault, message) => {
  const { server, autosave } = open()
  Object.assign(server, fault)
  autosave.edit('a')
  // Covers the wait of 1,500 ms and then the save's own time limit, which must run out before the
  // server's 20 seconds do.
  await pass(12_000)
  expect(autosave.view()).toMatchObject({ dirty: true, conflict: false, error: expect.stringMatching(message) })
})

test('a return to the saved text is sent too, after a save that may have landed', async () => {
  const { server, autosave } = open()
  server.refusal = { kind: 'unreachable' }
  autosave.edit('a')
  await pass(2_000)
  server.refusal = null
  // The text equals the one first loaded, but the server may hold "a" by now, so skipping the save
  // as unchanged could leave "a" stored.
  autosave.edit('base')
  autosave.savedByQueue('base', 'v1', true) // This was saved earlier.
  await pass(2_000)
  expect(server.sent).toEqual(['a', 'base'])
})

test('a new version with the same text is no conflict, and a colleague’s text is a final one', async () => {
  const { server, autosave, onConflict, leave } = open()
  // The first save names "v1" and is refused, but the stored text is still "base", so the edit may
  // go on top of the new version.
  server.version += 1
  autosave.edit('a')
  await pass(2_000)
  expect(server.text).toBe('a')

  // Clears the list of sent texts as well. "ab" is sent and meets the conflict. After that neither
  // "abc" nor leaving may send anything.
  Object.assign(server, { text: 'theirs', version: 9, sent: [] })
  for (const text of ['ab', 'abc']) {
    autosave.edit(text)
    await pass(2_000)
  }
  leave()
  await pass(2_000)
  expect(server).toMatchObject({ text: 'theirs', sent: ['ab'] })
  expect(onConflict).toHaveBeenCalledOnce()
})

test.each([true, false])('saves on after "Keep mine" (saved before the conflict was found: %s)', async (isEarlier) => {
  const { server, autosave, onConflict } = open()
  Object.assign(server, { text: 'theirs', version: 9 })
  function keepMine() {
    Object.assign(server, { text: 'a', version: 10 })
    autosave.savedByQueue('a', 'v10', false)
  }
  // Either "a" is stored while the conflict is being reported, or only after "ab" was typed and
  // held back.
  if (isEarlier) onConflict.mockImplementation(keepMine)
  for (const text of ['a', 'ab']) {
    autosave.edit(text)
    await pass(2_000)
  }
  if (!isEarlier) keepMine()
  // In the later case "ab" must follow at once, without another 1,500 ms.
  await pass(1)
  expect([server.text, autosave.view().conflict]).toEqual(['ab', false])
})

test('a colleague who goes back to the older text after "Keep mine" isn’t overwritten', async () => {
  const { server, autosave, onConflict } = open()
  autosave.edit('ab')
  autosave.savedByQueue('a', 'v2', true)
  // The stored text is "base" again, now as version 3. It must be compared with "a", the text last
  // saved, and not with the one first loaded, or it would pass for unchanged and be overwritten.
  server.version = 3
  await pass(2_000)
  expect(server.text).toBe('base')
  expect(onConflict).toHaveBeenCalledOnce()
})

test('a text undone while "Keep mine" is saved is stored as it was before', async () => {
  const { server, autosave } = open()
  // The editor still holds "base" while "a" was stored for it, so the autosave has to send "base"
  // without any edit.
  Object.assign(server, { text: 'a', version: 2 })
  autosave.savedByQueue('a', 'v2', true)
  await pass(1)
  expect(server.text).toBe('base')
})

test('a widget that was removed during a save is no conflict', async () => {
  const { server, autosave, onConflict } = open(`a\n\n${buildWidgetEnvelope(crypto.randomUUID())}\n\nb`)
  Object.assign(server, { text: 'a\n\nb', version: 2 })
  // The stored text is the starting one without its widget, and the edited text lacks that widget
  // too, so nobody's work would be lost.
  autosave.edit('a\n\nb!')
  await pass(2_000)
  expect(server.text).toBe('a\n\nb!')
  expect(onConflict).not.toHaveBeenCalled()
})

test('a colleague’s removal of a widget that the text still has is a conflict', async () => {
  const widget = buildWidgetEnvelope(crypto.randomUUID())
  const { server, autosave, onConflict } = open(`a\n\n${widget}\n\nb`)
  Object.assign(server, { text: 'a\n\nb', version: 2 })
  // Saving this would bring back the widget that the colleague removed.
  autosave.edit(`a\n\n${widget}\n\nb!`)
  await pass(2_000)
  expect(server.text).toBe('a\n\nb')
  expect(onConflict).toHaveBeenCalledOnce()
})

test.each([
  { stored: 'a\n\n\nb', ends: 'a\n\nb!' },
  { stored: 'a\n\nb\n\ntheirs', ends: 'a\n\nb\n\ntheirs' },
])('after a widget’s removal, takes the new version only for its own text: $stored', async ({ stored, ends }) => {
  const { server, autosave } = open(`a\n\n${buildWidgetEnvelope(crypto.randomUUID())}\n\nb`)
  Object.assign(server, { text: stored, version: 2 })
  autosave.edit('a\n\nb!')
  autosave.followWidgetRemoval()
  await pass(2_000)
  expect(server.text).toBe(ends)
})

// Ages are rounded down: 3,599 seconds are 59 minutes, not an hour. A time in the future, as from
// a clock that runs ahead, counts as now.
test.each([
  [-9, 'just now'],
  [4.9, 'just now'],
  [59, '59s ago'],
  [3_599, '59m ago'],
  [86_399, '23h ago'],
  [86_400, '1d ago'],
])('%d seconds are "%s"', (seconds, age) => {
  expect(relativeAge(new Date(0).toISOString(), seconds * 1_000)).toBe(age)
})

test('builds a text from a summary and rules', () => {
  // The summary is trimmed. Without rules, as below, their heading is left out too.
  expect(buildLegacyMarkdown('  Overview  ', ['a', 'b'])).toBe('Overview\n\n## Rules\n- a\n- b')
  expect(buildLegacyMarkdown('', [])).toBe('')
})
