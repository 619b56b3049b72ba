/*
 * Runs the sharing code with its index, file, repair, route and tus parts against one platform
 * that serves the tests in turn, and checks both what the app reports and what the store holds.
 * setUp clears the platform, seeds two clips in a temporary folder and starts an app whose
 * requests pass a hook first. Tests set faults with run, or use the hook to act at an exact
 * request. Since share returns once a job has started, they wait on ended or poll before they
 * judge the outcome.
 */
import { mkdtempSync, readFileSync, rmSync, truncateSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, expect, onTestFinished, test } from 'vitest'
import { SAMPLE_FILES, seedClips } from '../../../../stand_in/clips/seed-clips'
import { apiClientFor } from '../../../../stand_in/platform/api-client-for'
import { clipStore } from '../../../../stand_in/platform/clips/clip-store'
import { runCommand } from '../../../../stand_in/platform/commands'
import { PEOPLE } from '../../../../stand_in/platform/company/people'
import { startPlatform } from '../../../../stand_in/platform/start-platform'
import { fakeScanner } from '../../../../tests/fake-scanner'
import { FIRST_SEED } from '../../../../tests/first-seed'
import { seededRandom } from '../../../../tests/seeded-random'
import type { ClipShareChange, ClipShareState } from '../../../bridge/clips/clip'
import { createCallsRequests } from '../../backend/api/create-calls-requests'
import type { Fetch } from '../../backend/api/create-net-fetch'
import { type ClipRecord, titleFor } from '../library/clip-record'
import { createClipFiles } from '../library/create-clip-files'
import { createClipRepair } from '../library/create-clip-repair'
import { loadClipIndex } from '../library/load-clip-index'
import { CLIP_SHARE_MESSAGES } from './clip-share-messages'
import { createClipRemoteRoutes } from './create-clip-remote-routes'
import { createClipSharing } from './create-clip-sharing'
import { createClipTus } from './create-clip-tus'

const ROUTES = '/api/desktop/clips'
const BYTES = readFileSync(SAMPLE_FILES.webm)

const platform = await startPlatform({ plain: true })
const store = clipStore(platform)
const run = (command: string) => void runCommand(command, platform)
afterAll(platform.stop)

/** One clip of five pieces, on an empty platform. `hooks.before` runs ahead of each request, given "PATCH /path". */
async function setUp() {
  // The platform outlives each test, so clips, faults, a switched-off sharing and the byte count
  // left by the test before must be reset here.
  for (const clip of store.all()) store.remove(clip)
  for (const command of ['clear', 'clips on']) run(command)
  store.receivedBytes = 0
  const userData = mkdtempSync(join(tmpdir(), 'vemra-sharing-'))
  onTestFinished(() => rmSync(userData, { recursive: true }))
  const dir = join(userData, 'clips')
  const seeds = [{ from: SAMPLE_FILES.webm }, { from: SAMPLE_FILES.plain }]
  const [{ id, file }, other] = seedClips(userData, seeds) as [ClipRecord, ClipRecord] // A record for each seed.
  const { log, logged, vemra, workspace, isStorageAddress, fetch } = apiClientFor(platform, PEOPLE.priya)
  // Both request paths read hooks.before at each call, so a test may swap it in mid-upload, and it
  // stays in force across a restart.
  const hooks = { before(_request: string) {} }
  // Only the answer of userId follows this object. Requests still go out through the client made
  // above, whichever id is set.
  const person = { id: 'priya' }
  // The arrays are shared by reference, so a test sees entries that are pushed later. Waits are
  // recorded but resolve at once.
  const seen = { copied: [] as string[], changes: [] as ClipShareChange[], waits: [] as number[], logged }

  async function startApp() {
    const files = createClipFiles(dir)
    const index = await loadClipIndex({ files, titleFor, log })
    const send: typeof vemra.send = (request) => {
      hooks.before(`${request.method} ${request.path}`)
      return vemra.send(request)
    }
    const hookedFetch: Fetch = (address, init) => {
      hooks.before(`${init?.method} /storage`)
      return fetch(address, init)
    }
    const sharing = createClipSharing({
      index,
      dir,
      repair: createClipRepair({ index, files, log }),
      routes: createClipRemoteRoutes(createCallsRequests({ vemra: { send }, workspace, log })),
      tus: createClipTus({ isStorageAddress, fetch: hookedFetch, log }),
      pageUrl: (remoteId) => `https://app.example/clips/${remoteId}`,
      userId: async () => person.id,
      writeClipboard: async (text) => void seen.copied.push(text),
      wait: async (ms) => void seen.waits.push(ms),
      log,
    })
    sharing.onChanged((change) => seen.changes.push(change))
    sharing.setActive(true)
    return { sharing, index }
  }

  const app = await startApp()
  const state = () => app.sharing.stateOf(id)
  return {
    ...seen,
    id,
    otherId: other.id,
    person,
    workspace,
    path: join(dir, file),
    app,
    hooks,
    state,
    async restart() {
      // The old app's last turns must be over before another app uses the same folder. The new
      // parts go into the same object, so that app, state and ended then refer to the new app.
      await app.sharing.shutDown()
      Object.assign(app, await startApp())
    },
    /** Runs `action` once, ahead of the nth request that begins like this. */
    beforeRequest(start: string, nth: number, action: () => unknown) {
      // Counts attempts, so a dropped request and its retry are two. Each call replaces the hook
      // set before it. The action isn't awaited: only its synchronous part is sure to precede the
      // request.
      let count = 0
      hooks.before = (request) => request.startsWith(start) && ++count === nth && void action()
    },
    async ended(): Promise<ClipShareState> {
      // A parked upload also has the status "uploading", so this times out unless something
      // resumes it. Tests of parked uploads poll the state instead.
      await expect.poll(() => state().status, { interval: 2 }).not.toBe('uploading')
      return state()
    },
  }
}

const isStored = () => store.all().some((clip) => clip.status === 'ready' && store.bytesOf(clip).equals(BYTES))

test('uploads a clip once, reports each step, and copies its link', async () => {
  const { app, id, ended, changes, copied } = await setUp()
  // The first call starts a job before it returns; the second finds that job and only renews its
  // press, so there is one upload and one copied link.
  await Promise.all([app.sharing.share(id), app.sharing.share(id)])
  await ended()
  const url = `https://app.example/clips/${store.all()[0]?.id}`

  expect(isStored()).toBe(true)
  expect(store.receivedBytes).toBe(BYTES.length)
  const percents = changes.flatMap(({ share }) =>
    share.status === 'uploading' ? Math.floor(share.progress * 100) : [],
  )
  // A full piece is 16,384 bytes, a little over 21% of the clip. Rounded down, four of them give
  // 21, 42, 64 and 85, and the shorter fifth completes it.
  expect(percents).toEqual([0, 21, 42, 64, 85, 100])
  expect(changes.at(-1)).toEqual({ clipId: id, share: { status: 'shared', url }, copied: true })
  run('drop')
  expect(await app.sharing.share(id)).toEqual({ status: 'copied', url })
  expect(copied).toEqual([url, url])
})

test('a slow upload doesn’t replace the link that was copied after it was asked for', async () => {
  const { app, id, otherId, ended, copied, changes, beforeRequest } = await setUp()
  await app.sharing.share(otherId)
  await expect.poll(() => copied).toHaveLength(1)
  // Presses are numbered: the other clip took 1, this upload takes 2, and the repeated press takes
  // 3. When the upload ends, 2 is less than 3, so tryToCopy leaves the clipboard alone.
  beforeRequest('PATCH', 3, () => app.sharing.share(otherId))
  await app.sharing.share(id)
  expect(await ended()).toMatchObject({ status: 'shared' })
  expect(copied).toEqual([copied[0], copied[0]])
  expect(changes.at(-1)).toMatchObject({ clipId: id, copied: false })
})

test('why an upload failed is told only in its workspace, and to its person', async () => {
  const { app, id, workspace, state, ended } = await setUp()
  const { tidewell, quietSchools } = platform.company.workspaces
  workspace.offer([tidewell, quietSchools])
  workspace.choose(tidewell.id)
  run(`refuse 413 too_large ${ROUTES}`)
  await app.sharing.share(id)
  expect(await ended()).toMatchObject({ status: 'failed' })
  // The failure is kept with its workspace, so it reads as "not-shared" in another one but isn't
  // erased, and shows again after the switch back.
  workspace.choose(quietSchools.id)
  expect(state()).toEqual({ status: 'not-shared' })
  workspace.choose(tidewell.id)
  expect(state()).toMatchObject({ status: 'failed' })
  app.sharing.setActive(false)
  app.sharing.setActive(true)
  expect(state()).toEqual({ status: 'not-shared' })
})

test('waits longer and longer for a connection, and goes on from half a piece', async () => {
  const { app, id, ended, waits, beforeRequest } = await setUp()
  run('drop /storage x5')
  beforeRequest('PATCH', 3, () => run('half PATCH x1'))
  await app.sharing.share(id)
  await ended()
  // Five dropped requests climb the steps and stay at the last, 30 seconds. Progress starts the
  // steps anew, so the piece that is cut in half waits 2 seconds.
  expect(waits).toEqual([2000, 5000, 10_000, 30_000, 30_000, 2000])
  expect([isStored(), store.receivedBytes]).toEqual([true, BYTES.length])
})

test('a clip that is renamed while it waits for a connection is shared under its new name', async () => {
  const { app, id, ended, beforeRequest } = await setUp()
  run(`drop ${ROUTES} x1`)
  // The first creation is dropped, so the stored title shows that the retry reads the record again
  // rather than repeating the first request.
  beforeRequest('POST', 1, () => app.index.update(id, { title: 'Survey' }))
  await app.sharing.share(id)
  await ended()
  expect(store.all()).toMatchObject([{ title: 'Survey' }])
})

test('another program may hold the clip for a moment between two pieces', async () => {
  const { app, id, path, ended, beforeRequest } = await setUp()
  const scanner = fakeScanner(path)
  beforeRequest('PATCH', 2, () => scanner.hold(1))
  await app.sharing.share(id)
  expect(await ended()).toMatchObject({ status: 'shared' })
})

// The last column counts the copies in the store after the second try. A mismatch leaves the
// refused copy there and the next try makes a new one, hence 2.
test.each([
  ['refuse 400 PATCH', 'failed', 1],
  ['refuse 409 PATCH', 'failed', 1],
  ['refuse 404 PATCH', 'failed', 1],
  [`refuse 409 upload_incomplete ${ROUTES}/`, 'failed', 1],
  [`refuse 403 not_clip_creator ${ROUTES}/`, 'notYours', 1],
  [`refuse 409 upload_mismatch ${ROUTES}/`, 'mismatch', 2],
  [`refuse 403 forbidden ${ROUTES}`, 'notMember', 1],
  [`refuse 422 workspace_required ${ROUTES}`, 'needsWorkspace', 1],
  [`refuse 401 unauthenticated ${ROUTES}`, 'signedOut', 1],
] as const)('"%s" ends as %s, and another try works', async (fault, key, copies) => {
  const { app, id, ended } = await setUp()
  run(fault)
  await app.sharing.share(id)
  expect(await ended()).toEqual({ status: 'failed', message: CLIP_SHARE_MESSAGES[key] })
  run('clear')
  await app.sharing.share(id)
  expect(await ended()).toMatchObject({ status: 'shared' })
  expect(store.all()).toHaveLength(copies)
})

test.each([
  [0, 'fileMissing'],
  [6 * 1024 ** 3, 'tooBig'],
] as const)('a file of %i bytes fails before any request', async (size, key) => {
  const { app, id, path, ended } = await setUp()
  // The length changes after the index was loaded, so the limits have to be checked against the
  // file as it is now.
  truncateSync(path, size)
  await app.sharing.share(id)
  expect(await ended()).toEqual({ status: 'failed', message: CLIP_SHARE_MESSAGES[key] })
  expect(store.all()).toEqual([])
})

test('refuses to share while sharing is off or nobody is signed in', async () => {
  const { app, id } = await setUp()
  run('clips off')
  // This call must come first: share doesn't ask the platform itself but relies on what
  // availability last learned for this workspace. The sign-out below clears that, and share checks
  // for a sign-in before it.
  expect(await app.sharing.availability()).toEqual({ status: 'off' })
  expect(await app.sharing.share(id)).toEqual({ status: 'off' })
  app.sharing.setActive(false)
  expect(await app.sharing.share(id)).toEqual({ status: 'signed-out' })
})

test('completes when the grant expires just after the last piece arrived', async () => {
  const { app, id, ended, beforeRequest } = await setUp()
  // The fifth piece is the last. Its reply is lost, so the app has to ask for the offset with
  // HEAD, and the grant expires just before that request.
  beforeRequest('PATCH', 5, () => {
    run('lose PATCH x1')
    beforeRequest('HEAD', 1, () => run('clips expire'))
  })
  await app.sharing.share(id)
  expect(await ended()).toMatchObject({ status: 'shared' })
})

test('a sign-out parks the upload, and the next sign-in finishes it without copying the link', async () => {
  const { app, id, state, ended, copied, beforeRequest } = await setUp()
  beforeRequest('PATCH', 3, () => app.sharing.setActive(false))
  await app.sharing.share(id)
  await expect.poll(state).toEqual({ status: 'uploading', progress: 32_768 / BYTES.length, waiting: 'sign-in' })
  app.sharing.setActive(true)
  await ended()
  // A resumed job has no press, so nothing is copied. The byte count shows that no piece arrived
  // twice.
  expect([isStored(), store.receivedBytes, copied]).toEqual([true, BYTES.length, []])
})

test('an upload waits for the person who asked, whoever signs in meanwhile', async () => {
  const { app, id, person, state, ended, beforeRequest } = await setUp()
  beforeRequest('PATCH', 3, () => app.sharing.setActive(false))
  await app.sharing.share(id)
  await expect.poll(state).toMatchObject({ waiting: 'sign-in' })
  person.id = 'chloe'
  app.sharing.setActive(true)
  await expect.poll(state).toEqual({ status: 'uploading', progress: 0, waiting: 'its-person' })
  app.sharing.setActive(false)
  person.id = 'priya'
  app.sharing.setActive(true)
  expect(await ended()).toMatchObject({ status: 'shared' })
  expect(store.all()).toHaveLength(1)
})

test('an upload that waits for its person can be cancelled by anybody, who can then share the clip', async () => {
  const { app, id, person, state, ended, beforeRequest } = await setUp()
  beforeRequest('PATCH', 3, () => app.sharing.setActive(false))
  await app.sharing.share(id)
  await expect.poll(state).toMatchObject({ waiting: 'sign-in' })
  person.id = 'chloe'
  app.sharing.setActive(true)
  await expect.poll(state).toMatchObject({ waiting: 'its-person' })
  await app.sharing.cancel(id)
  expect(state()).toEqual({ status: 'not-shared' })
  await app.sharing.share(id)
  expect(await ended()).toMatchObject({ status: 'shared' })
})

test('a clip is created in the workspace in which its link was asked for', async () => {
  const { app, id, workspace, ended, beforeRequest } = await setUp()
  const { tidewell, quietSchools } = platform.company.workspaces
  workspace.offer([tidewell, quietSchools])
  workspace.choose(tidewell.id)
  run(`drop ${ROUTES} x1`)
  beforeRequest('POST', 2, () => workspace.choose(quietSchools.id))
  await app.sharing.share(id)
  expect(await ended()).toMatchObject({ status: 'shared' })
  expect(store.all()).toMatchObject([{ workspaceId: tidewell.id }])
})

test('a parked upload that the next person’s workspace doesn’t know is not published there unasked', async () => {
  const { app, id, state, ended, beforeRequest } = await setUp()
  beforeRequest('PATCH', 3, () => app.sharing.setActive(false))
  await app.sharing.share(id)
  await expect.poll(state).toMatchObject({ waiting: 'sign-in' })
  // A resumed job has no press, so wasAsked answers false. When its copy isn't found the job ends
  // as failed, and the store still holds only the first copy.
  run(`refuse 404 not_found ${ROUTES}/ x1`)
  app.sharing.setActive(true)
  expect(await ended()).toMatchObject({ status: 'failed' })
  expect(store.all()).toHaveLength(1)
})

test('a sign-out before the clip was created falls back to "not-shared"', async () => {
  const { app, id, changes } = await setUp()
  void app.sharing.share(id)
  app.sharing.setActive(false)
  // Polls the changes and not the state, which reads "not-shared" as soon as the job is stopped;
  // listeners are told only when the clip's turn comes.
  await expect.poll(() => changes.at(-1)?.share).toEqual({ status: 'not-shared' })
})

test('a cancel while the clip is being created leaves nothing behind', async () => {
  const { app, id, state, beforeRequest } = await setUp()
  // The removal waits for the stopped job's turn to end. As share returns once the job starts, the
  // test must await the cancel itself.
  const cancelled = new Promise((resolve) => beforeRequest('POST', 1, () => resolve(app.sharing.cancel(id))))
  await app.sharing.share(id)
  await cancelled
  expect([state(), store.all()]).toEqual([{ status: 'not-shared' }, []])
})

test('any history ends with the same bytes stored, with a message, or with nothing left behind', async () => {
  for (let seed = FIRST_SEED; seed < FIRST_SEED + 20; seed++) {
    const random = seededRandom(seed * 7919)
    const { app, id, hooks, ended, restart, logged } = await setUp()
    const faults = ['drop PATCH x2', 'drop HEAD x1', 'half PATCH x1', 'lose PATCH x1', `lose POST ${ROUTES}/ x1`]
    const events = [
      ...[...faults, 'clips expire', 'clips vanish', 'clips fail'].map((command) => () => run(command)),
      () => app.sharing.cancel(id),
      () => Promise.all([app.sharing.cancel(id), app.sharing.share(id)]),
      restart,
      () => {
        app.sharing.setActive(false)
        app.sharing.setActive(true)
      },
    ]
    // Each event starts while a request is in flight, and after the event before it.
    let history: Promise<unknown> = Promise.resolve()
    let eventsLeft = 6
    hooks.before = () => {
      // Four requests in ten add an event, until six are spent. There are twelve events, so a
      // second draw of 0.5 gives index 6, "clips vanish".
      if (random() < 0.4 && eventsLeft-- > 0) history = history.then(events[Math.floor(random() * events.length)])
    }
    await app.sharing.share(id)
    const label = `SEED=${seed}`
    // The history can grow while it or the upload is awaited, so the loop goes round until the
    // promise last awaited is still the newest.
    for (let awaited: unknown; awaited !== history; ) {
      awaited = history
      await history
      await ended().catch((error) => expect.fail(`${label}: ${error}`))
    }

    // What a stopped job's last request created only shows afterwards, so the outcome is judged after a restart.
    eventsLeft = 0
    await restart()
    const { status } = await ended()
    const liveCopies = store.all().filter((clip) => clip.status !== 'failed')
    if (status === 'shared') expect([isStored(), liveCopies.length], label).toEqual([true, 1])
    if (status === 'not-shared') expect(liveCopies, label).toEqual([])
    // Addresses and tokens must stay out of the log, and "share_errored" would mean that a job
    // threw something other than JobEnded.
    expect(logged.join('\n'), label).not.toMatch(/https?:|resumable|token|share_errored/)
  }
})
