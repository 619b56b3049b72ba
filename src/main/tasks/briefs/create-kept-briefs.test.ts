/*
 * Tests that unsaved texts outlive failed writes, restarts and sign-outs, and stay with the person
 * who typed them. `setUp` builds the keeper over a store in memory, with a switchable user, a disk
 * that can be full and a count of the writes. A restart is played by handing the disk of one
 * set-up to the next.
 */
import { expect, test, vi } from 'vitest'
import type { KeepRequest, KeptBrief } from '../../../bridge/tasks/kept-brief'
import { fakeQuit } from '../../backend/fake-quit'
import { createKeptBriefs, KEPT_BRIEFS_TOTAL_MAX } from './create-kept-briefs'

/**
 * Null content makes a record without a text, which is how an editor reports that nothing is left
 * to keep. `since` is 400 and the clock stands at 1000, so the logged age is 600.
 */
function brief(placeId: string, content: string | null, kind: KeptBrief['kind'] = 'space'): KeptBrief {
  const text = content === null ? null : ({ content, baseContent: '', sent: [], why: 'failed', since: 400 } as const)
  return { kind, placeId, workspace: 'w', slug: null, title: 'Title', text, aside: [] }
}

/** Like the session store: a write changes the memory first, and the disk only if it works. */
function setUp(stored: Record<string, string> = {}) {
  const memory = new Map(Object.entries(stored))
  const state = { userId: 'ada' as string | null, isDiskFull: false, disk: stored, writes: 0 }
  // On a full disk the memory already holds the change when the error comes, while `disk` and
  // `writes` stay as they were. The test of unchanged entries depends on this gap.
  async function save(change: () => void) {
    change()
    if (state.isDiskFull) throw new Error('Disk full')
    state.writes += 1
    state.disk = Object.fromEntries(memory)
  }
  const write = vi.fn()
  const onPaused = vi.fn()
  const quit = fakeQuit()
  const kept = createKeptBriefs({
    onShutdown: quit.hooks.onShutdown,
    store: {
      getItem: async (key) => memory.get(key) ?? null,
      setItem: (key, value) => save(() => memory.set(key, value)),
      removeItem: (key) => save(() => memory.delete(key)),
    },
    onDisk: async () => true,
    userId: async () => state.userId,
    onPaused,
    log: { debug: write, info: write, warn: write, error: write },
    now: () => 1_000,
  })
  // Keeps as Ada with the `typed` event unless a test overrides it.
  const keep = (record: KeptBrief, more: Partial<KeepRequest> = {}) =>
    kept.keep({ userId: 'ada', brief: record, event: 'typed', ...more })
  return { kept, quit, keep, state, logged: write.mock.calls, onPaused }
}

// The description is kept first but listed last. Record `a` gets a null text and has nothing
// aside, so it disappears, while the description has no text either but stays for the copy beside
// it.
test('gives the texts back after a restart, briefs first, and drops a record that holds nothing', async () => {
  const { keep, state } = setUp()
  const description = { ...brief('t', null, 'task-description'), aside: [{ id: '1', content: 'earlier' }] }
  await keep(description)
  await keep(brief('a', 'one'))
  await keep(brief('b', 'two'))
  await keep(brief('a', null))
  expect(await setUp(state.disk).kept.list()).toEqual([brief('b', 'two'), description])
})

// Both records have the id `t` and differ by kind, so this fails if records are matched by id
// alone.
test("a deleted task's text goes, and that of a place with the same id stays", async () => {
  const { kept, keep } = setUp()
  await keep(brief('t', 'typed', 'task-description'))
  await keep(brief('t', 'one'))
  await kept.dropDescription('t')
  expect(await kept.list()).toEqual([brief('t', 'one')])
})

test('writes waiting keeps together, the later one winning, and settles after them', async () => {
  const { kept, quit, keep, state } = setUp()
  // Makes Ada known first. Both keeps then join the queue at once, before the write that the first
  // one started takes it, which is why `writes` is 1.
  await kept.list()
  void keep(brief('a', 'one'))
  void keep(brief('a', 'two'))
  await quit.shutDown()
  expect(state).toMatchObject({ writes: 1, disk: { ada: JSON.stringify([brief('a', 'two')]) } })
})

// After the failure the memory already holds the text, so comparing with it alone would skip the
// retry and leave the disk without it. The count of 1 comes from the second keep: the first failed
// and the third changed nothing.
test('skips an unchanged entry, unless its last write failed', async () => {
  const { keep, state } = setUp()
  state.isDiskFull = true
  await expect(keep(brief('a', 'one'))).rejects.toThrow('Disk full')
  state.isDiskFull = false
  expect(await keep(brief('a', 'one'))).toEqual({ onDisk: true })
  await keep(brief('a', 'one'))
  expect(state).toMatchObject({ writes: 1, disk: { ada: expect.stringContaining('one') } })
})

// Bob is refused while Ada is signed in. After she signs out, her late keep still works because
// she was seen earlier, but listing needs someone signed in now.
test('keeps text only for people who signed in during this run, and shows each only their own', async () => {
  const { kept, keep, state } = setUp()
  await expect(keep(brief('a', 'one'), { userId: 'bob' })).rejects.toThrow('Not a person signed in here')
  await kept.list()
  state.userId = null
  await keep(brief('a', 'one'))
  await expect(kept.list()).rejects.toThrow('Nobody is signed in')
  state.userId = 'bob'
  expect(await kept.list()).toEqual([])
})

// The long text alone is over the cap once its JSON is counted. Adding `b` makes the records
// longer and is refused; clearing `a` makes them shorter and goes through, although the total is
// still too large.
test('over the cap, refuses only the keeps that make the records larger', async () => {
  const long = 'x'.repeat(KEPT_BRIEFS_TOTAL_MAX)
  const { kept, keep } = setUp({ ada: JSON.stringify([brief('long', long), brief('a', 'one')]) })
  await kept.list()
  const [grown, cleared] = await Promise.allSettled([keep(brief('b', 'two')), keep(brief('a', null))])
  expect(grown).toMatchObject({ reason: { message: 'More unsaved text than the app keeps' } })
  expect(cleared.status).toBe('fulfilled')
  expect((await kept.list()).map(({ placeId }) => placeId)).toEqual(['long'])
})

// Text that isn't JSON moves to `ada:put-by` before its entry is overwritten. A record of an
// unknown shape stays in its entry, after the new one.
test('loses nothing that it cannot read', async () => {
  const { kept, keep, state } = setUp({ ada: '{broken', 'ada:documents': '[{"from":"a newer app"}]' })
  await kept.list()
  await keep(brief('a', 'one'))
  await keep(brief('d', 'two', 'document'))
  expect(state.disk).toEqual({
    ada: JSON.stringify([brief('a', 'one')]),
    'ada:documents': JSON.stringify([brief('d', 'two', 'document'), { from: 'a newer app' }]),
    'ada:put-by': '{broken',
  })
})

// `now` equals the kept text and adds nothing, `older` becomes a copy beside it, and `lost` gets a
// record of its own with no current text. What can't be read stays put by. The first `list`
// already shows the result, because the recovery is queued ahead of its read.
test('recovers texts that were put by as copies beside what is kept now', async () => {
  const found = [brief('a', 'now'), brief('a', 'older'), brief('b', 'lost'), { from: 'a newer app' }]
  const { kept, state } = setUp({
    ada: JSON.stringify([brief('a', 'now')]),
    'ada:put-by': `{broken\n${JSON.stringify(found)}`,
  })
  expect(await kept.list()).toMatchObject([
    { placeId: 'a', text: { content: 'now' }, aside: [{ content: 'older', since: 400 }] },
    { placeId: 'b', text: null, aside: [{ content: 'lost' }] },
  ])
  expect(state.disk['ada:put-by']).toBe('{broken\n[{"from":"a newer app"}]')
})

// The `typed` keep leaves no log line. The paused one logs 6 characters, the length of `secret`.
test('reports a pause, and logs lengths but no text', async () => {
  const { keep, logged, onPaused } = setUp()
  await keep(brief('a', 'typed'))
  await keep(brief('a', 'secret'), { event: 'paused' })
  expect(onPaused).toHaveBeenCalledOnce()
  expect(logged).toEqual([
    [
      'tasks.brief_kept',
      { event: 'paused', kind: 'space', why: 'failed', chars: 6, aside: 0, asideChars: 0, sinceMs: 600 },
    ],
  ])
})
