/*
 * Runs the whole knowledge base module against a platform started for the test, with different
 * people as its users. cortexFor builds the app's side for one person, and calling it again gives
 * a second user or a later session on the same platform. Tests make a change through one instance
 * and often look at it through another, so they check what the platform has stored and not what
 * one instance remembers. Faults added to the platform stand for refusals and broken connections.
 */
import { afterEach, beforeEach, describe, expect, test } from 'vitest'
import { apiClientFor } from '../../../stand_in/platform/api-client-for'
import { PEOPLE, type Person } from '../../../stand_in/platform/company/people'
import { cortexStore } from '../../../stand_in/platform/cortex/cortex-store'
import { type Platform, startPlatform } from '../../../stand_in/platform/start-platform'
import type { CortexSearchPiece } from '../../bridge/cortex/cortex-search'
import type { CortexTreeNode } from '../../bridge/cortex/cortex-tree'
import { CORTEX_UNSUPPORTED_TYPE_MESSAGE } from '../../bridge/cortex/cortex-upload'
import type { FileUploadNote } from '../../bridge/cortex/file-upload-note'
import { createCallsRequests } from '../backend/api/create-calls-requests'
import { fakeKeptTexts } from '../backend/fake-kept-texts'
import { fakeQuit } from '../backend/fake-quit'
import type { IsStorageAddress } from '../backend/links/is-recording-link'
import { CORTEX_ARGUMENTS } from './cortex-arguments'
import { createCortex } from './create-cortex'
import { createCortexIntake } from './create-cortex-intake'

const WEB = 'https://vemra.example.com'
const COMPANY = { agencyClientId: null }

let platform: Platform
beforeEach(async () => {
  // A new platform for each test, so folders, renames and faults from one can't reach the next.
  platform = await startPlatform({ plain: true })
})
afterEach(() => platform.stop())

/**
 * Sharing one unsent store between calls plays a restart of the app: the later instance finds what
 * the earlier one kept.
 */
function cortexFor(person: Person, isStorageAddress?: IsStorageAddress, unsent = fakeKeptTexts()) {
  const quit = fakeQuit()
  const client = apiClientFor(platform, person)
  const cortex = createCortex({
    ...client,
    vemraOrigin: WEB,
    storageOrigin: platform.backendUrl,
    ...(isStorageAddress && { isStorageAddress }),
    fetch,
    // Neither saves a file nor opens a browser, so a test leaves no trace on the machine.
    saveFile: async () => 'cancelled',
    openInBrowser: async () => {},
    unsent,
    ...quit.hooks,
  })
  cortex.setActive(true, 'lost', person.id)

  // Looks through the tree at any depth, a parent before its children, and may find several nodes,
  // since a document can stand in more than one place. A read that is not ok gives an empty list
  // as well.
  async function nodesNamed(name: string) {
    const read = await cortex.tree()
    const walk = (nodes: readonly CortexTreeNode[]): CortexTreeNode[] =>
      nodes.flatMap((node) => [node, ...walk(node.children)])
    return read.status === 'ok' ? walk(read.tree.nodes).filter((node) => node.name === name) : []
  }
  // Gives an empty string when no folder has the name, so a wrong name shows up in the call that
  // uses the id.
  const folderId = async (name: string) => (await nodesNamed(name))[0]?.folderId ?? ''
  // Writes need the slug together with the id, so tests open a document first and pass both on. A
  // failed read throws with its status as the message.
  async function opened(slug: string) {
    const read = await cortex.document(slug)
    if (read.status !== 'ok') throw new Error(read.status)
    return { ...read.document, documentId: read.document.documentId ?? '' }
  }
  // Resolves at the ended piece, which comes after errors and cancels too. onPiece runs after a
  // piece is stored, so a test can step in while the search is still going. The fixed id allows
  // one search at a time per instance.
  async function search(query: string, onPiece = () => {}) {
    const pieces: CortexSearchPiece[] = []
    await new Promise<void>((resolve) => {
      cortex.searchStart({ requestId: 'r1', body: { query } }, ({ piece }) => {
        pieces.push(piece)
        onPiece()
        if (piece.kind === 'ended') resolve()
      })
    })
    // The ended piece carries no event and is dropped here.
    return pieces.flatMap((piece) => (piece.kind === 'event' ? piece.event : []))
  }
  return { ...client, cortex, quit, nodesNamed, folderId, opened, search }
}

/**
 * The type is left empty, so the ending of the name is what tells the kind of file.
 */
const textFile = (name: string, text: string) => ({ name, type: '', bytes: new TextEncoder().encode(text) })

describe('reading', () => {
  test('links carry the workspace once one is chosen, and panes keep their web link', async () => {
    expect(await cortexFor(PEOPLE.priya).cortex.tree()).toMatchObject({ workspaceId: '', webLink: `${WEB}/cortex` })

    const { cortex, workspace, nodesNamed } = cortexFor(PEOPLE.maren)
    const { id } = platform.company.workspaces.tidewell
    // Maren has to choose a workspace before the tree can be read, while Priya above gets hers
    // without one and with an empty workspaceId.
    expect(await cortex.tree()).toMatchObject({ status: 'needs-workspace' })
    await workspace.choose(id)
    const [memory] = await nodesNamed('Agent memory')
    expect(memory).toMatchObject({ opens: 'pane', webLink: `${WEB}/cortex?workspace=${id}` })
    // treeNodeOf turns webPath into webLink, and the raw path must not reach the pages.
    expect(memory).not.toHaveProperty('webPath')
    expect(await nodesNamed('Project photos')).toMatchObject([{ webLink: expect.stringContaining('https://drive.') }])
    expect(await cortex.document('glossary')).toMatchObject({ webLink: `${WEB}/cortex/glossary?workspace=${id}` })
  })

  test('a restricted folder is hidden from those it is not shared with', async () => {
    const { cortex, nodesNamed } = cortexFor(PEOPLE.priya)
    expect(await nodesNamed('Leadership')).toEqual([])
    // The answer is the same as for a slug that doesn't exist, so it doesn't give away that there
    // is a document.
    expect(await cortex.document('salary-bands')).toEqual({ status: 'not-found' })
  })

  test('a 404 for the tree means that there is no knowledge base', async () => {
    platform.faults.add({ kind: 'refuse', status: 404, code: 'not_found' })
    expect(await cortexFor(PEOPLE.priya).cortex.tree()).toEqual({ status: 'not-available', webLink: `${WEB}/cortex` })
  })

  // These would change the address that they are put into: dots climb a level, a slash adds a
  // segment, and an empty one leaves the parent route. URL parsers read %2e%2e as two dots, so the
  // encoded form has to fail as well.
  test.each(['..', '.', 'a/b', '', '%2e%2e'])('"%s" is neither a slug nor a folder id', (segment) => {
    expect(CORTEX_ARGUMENTS.document.safeParse([segment]).success).toBe(false)
    expect(CORTEX_ARGUMENTS.deleteFolder.safeParse([{ folderId: segment }]).success).toBe(false)
  })
})

describe('writing', () => {
  test('a colleague sees a new folder, which can be deleted only while it is empty', async () => {
    const { cortex, logged } = cortexFor(PEOPLE.priya)
    expect(await cortex.createFolder({ place: COMPANY, name: 'Secret plans' })).toEqual({ status: 'ok' })
    // createFolder answers without an id, so it is looked up in the tree. Doing that as Samuel
    // also proves that a colleague sees the folder.
    const folderId = await cortexFor(PEOPLE.samuel).folderId('Secret plans')
    expect(await cortex.renameFolder({ folderId, name: 'Handbook' })).toMatchObject({
      status: 'refused',
      message: expect.stringContaining('already a folder'),
    })
    expect(await cortex.createDocument({ place: { folderId } })).toEqual({ status: 'ok', slug: 'untitled' })
    // The folder still holds the untitled document, so it can't be deleted until the next line
    // removes that. After that the same call succeeds once and then finds nothing.
    expect(await cortex.deleteFolder({ folderId })).toEqual({ status: 'refused', message: null })
    await cortex.delete(await cortexFor(PEOPLE.priya).opened('untitled'))
    expect(await cortex.deleteFolder({ folderId })).toEqual({ status: 'ok' })
    expect(await cortex.deleteFolder({ folderId })).toEqual({ status: 'not-found' })
    // Names that people give to folders must stay out of the log.
    expect(logged.join()).not.toContain('Secret')
  })

  test('a forbidden write keeps the chosen workspace, a forbidden read drops it', async () => {
    const { cortex, workspace } = cortexFor(PEOPLE.maren)
    await cortex.tree()
    await workspace.choose(platform.company.workspaces.tidewell.id)
    // One fault answers both calls below with the same 403, so the difference in what happens to
    // the workspace comes from the app.
    platform.faults.add({ kind: 'refuse', status: 403, code: 'forbidden' })
    expect(await cortex.createDocument({ place: COMPANY })).toEqual({ status: 'refused', message: null })
    expect(workspace.get()).not.toBeNull()
    expect(await cortex.tree()).toEqual({ status: 'forbidden' })
    // Polled, because the choice may be dropped a moment after the read has answered.
    await expect.poll(workspace.get).toBeNull()
  })

  test('the guest can add nothing', async () => {
    const { cortex, nodesNamed } = cortexFor(PEOPLE.chloe)
    expect(await nodesNamed('Handbook')).toMatchObject([{ canAdd: false, canAddSubfolder: false }])
    expect(await cortex.uploadFile({ place: COMPANY, file: textFile('a.md', 'a') })).toMatchObject({
      status: 'refused',
    })
  })

  test('a write names the document it expects', async () => {
    const { cortex, opened } = cortexFor(PEOPLE.priya)
    const { slug, documentId } = await opened('glossary')
    // The slug is right and the id is wrong, which is what happens when a slug has passed to
    // another document.
    expect(await cortex.rename({ slug, documentId: 'other', title: 'Terms' })).toMatchObject({ status: 'refused' })
    expect(await cortex.rename({ slug, documentId, title: 'Terms' })).toMatchObject({ status: 'ok', title: 'Terms' })
    await cortex.setCategory({ slug, documentId, category: 'Lab' })
    expect(await opened(slug)).toMatchObject({ title: 'Terms', category: 'Lab' })
  })

  test('a move out of a restricted folder is confirmed first, and refused from a stale place', async () => {
    const { cortex, opened, folderId } = cortexFor(PEOPLE.daniel)
    // The folder in which the document was opened becomes the one that the move expects it to be
    // in.
    const { slug, documentId, placementFolderId: expectedFolderId } = await opened('salary-bands')
    const move = { slug, documentId, expectedFolderId, toFolderId: await folderId('Handbook') }
    // The first move only asks and changes nothing. The second, with the same expected folder,
    // goes through. The third still names the old folder, where the document no longer is, and is
    // refused in spite of the confirmation.
    expect(await cortex.move({ ...move, confirmVisibilityChange: false })).toMatchObject({ status: 'confirm' })
    expect(await cortex.move({ ...move, confirmVisibilityChange: true })).toEqual({ status: 'ok' })
    expect(await cortex.move({ ...move, confirmVisibilityChange: true })).toMatchObject({ status: 'refused' })
  })

  test('a document is duplicated, and removed from its second place only', async () => {
    const { cortex, nodesNamed } = cortexFor(PEOPLE.priya)
    const slug = 'measuring-reverberation-time'
    // The document has two nodes of the same name. Those without a copyPlace are dropped, which
    // leaves the place that can be removed.
    const [place] = (await nodesNamed('Measuring reverberation time')).flatMap(({ copyPlace }) => copyPlace ?? [])
    // If no such place was found, this compares undefined with the answer and fails, instead of
    // calling with nothing.
    expect(place && (await cortex.removeFromPlace({ slug, place }))).toEqual({ status: 'ok' })
    expect(await nodesNamed('Measuring reverberation time')).toMatchObject([{ copyPlace: null }])
    expect(await cortex.duplicate({ slug })).toEqual({ status: 'ok', slug: `${slug}-copy` })
  })

  test('the editor reads and saves, and a save over a newer version is a conflict', async () => {
    const { cortex, opened } = cortexFor(PEOPLE.priya)
    const { slug, documentId, updatedAt } = await opened('glossary')
    async function ask(request: Parameters<typeof cortex.editorRequest>[0]) {
      const answer = await cortex.editorRequest(request)
      return answer.kind === 'answer' ? [answer.status, JSON.parse(answer.body ?? '')] : answer
    }
    // Both saves use this one time. The first moves the document on to a newer version, so the
    // second is out of date and gets the 409.
    const save = { contentMarkdown: 'New', expectedUpdatedAt: updatedAt }
    expect(await ask({ method: 'PATCH', slug, documentId, save })).toMatchObject([200, { document: { slug } }])
    expect(await ask({ method: 'PATCH', slug, documentId, save })).toEqual([409, { error: 'version_conflict' }])
    expect(await ask({ method: 'GET', slug })).toMatchObject([
      200,
      { document: { id: documentId, contentMarkdown: 'New' } },
    ])
  })
})

describe('intake', () => {
  // Gives undefined for a file that was announced to the storage but whose bytes never came.
  const storedBytes = () => [...cortexStore(platform).files.values()].map(({ bytes }) => bytes?.toString())

  test('files that a quit has cut off are named to the person who was adding them, until they say so', async () => {
    const unsent = fakeKeptTexts()
    const { cortex, quit } = cortexFor(PEOPLE.priya, undefined, unsent)
    const [landed, cutOff] = ['Landed.md', 'Cut off.md'].map((fileName) => ({
      ...{ uploadId: fileName, fileName, workspaceId: '' },
    })) as [FileUploadNote, FileUploadNote]
    // Both files are noted before anything is sent, and one is then uploaded under its uploadId.
    // Its note goes once it has landed, so the quit leaves just the other.
    cortex.noteUploads([landed, cutOff])
    const file = textFile(landed.fileName, 'a')
    expect(await cortex.uploadFile({ place: COMPANY, file, uploadId: landed.uploadId })).toMatchObject({ status: 'ok' })
    await quit.shutDown()

    // Noor uses the same store and is told nothing, because the notes belong to the person who was
    // adding the files.
    expect(await cortexFor(PEOPLE.noor, undefined, unsent).cortex.cutOffUploads()).toEqual([])
    const next = cortexFor(PEOPLE.priya, undefined, unsent)
    expect(await next.cortex.cutOffUploads()).toEqual([cutOff])
    // Reading the list doesn't clear it; this call does. The shutdown after it lets the change be
    // kept before the next session looks.
    next.cortex.uploadsEnded([cutOff.uploadId])
    await next.quit.shutDown()
    expect(await cortexFor(PEOPLE.priya, undefined, unsent).cortex.cutOffUploads()).toEqual([])
  })

  test('a file goes to the storage and is filed', async () => {
    const { cortex, opened } = cortexFor(PEOPLE.priya)
    // The ending is in capitals to show that case doesn't matter. The title loses the ending, and
    // the slug is in small letters.
    const answer = await cortex.uploadFile({ place: COMPANY, file: textFile('Echo.MD', 'Hello') })
    expect(answer).toEqual({ status: 'ok', slug: 'echo' })
    expect(storedBytes()).toEqual(['Hello'])
    expect(await opened('echo')).toMatchObject({ title: 'Echo', body: { markdown: 'Hello' } })
  })

  test('empty and unsupported files and unencrypted links are never sent', async () => {
    const { cortex } = cortexFor(PEOPLE.priya)
    // Any request would now fail on the connection, so the answers below can only have been given
    // before one was sent.
    platform.faults.add({ kind: 'drop' })
    expect(await cortex.uploadFile({ place: COMPANY, file: textFile('a.md', '') })).toEqual({ status: 'empty' })
    expect(await cortex.uploadFile({ place: COMPANY, file: textFile('a.exe', 'a') })).toEqual({
      status: 'refused',
      message: CORTEX_UNSUPPORTED_TYPE_MESSAGE,
    })
    const link = { place: COMPANY, url: 'http://example.com', privateImportAcknowledged: false }
    expect(await cortex.addLink(link)).toMatchObject({ status: 'refused' })
  })

  test('no bytes go to an address outside the storage', async () => {
    // No address counts as storage here. The platform still hands out an upload address, which is
    // why one entry exists, but its bytes stay undefined.
    const { cortex } = cortexFor(PEOPLE.priya, () => false)
    expect(await cortex.uploadFile({ place: COMPANY, file: textFile('a.md', 'a') })).toEqual({
      status: 'upload-failed',
    })
    expect(storedBytes()).toEqual([undefined])
  })

  // An upload has three steps, and the path picks the one that fails: asking for an address,
  // sending the bytes, and filing the document. Trouble with the bytes reads as upload-failed
  // whether the storage refuses or the connection drops.
  test.each([
    [{ kind: 'refuse', status: 413, code: 'too_large', path: '/api/desktop/cortex/intake/upload-url' }, 'too-large'],
    [{ kind: 'refuse', status: 500, code: 'down', path: '/storage' }, 'upload-failed'],
    [{ kind: 'drop', path: '/storage' }, 'upload-failed'],
    [{ kind: 'refuse', status: 415, code: 'unreadable', path: '/api/desktop/cortex/intake/finalize' }, 'refused'],
    [{ kind: 'lose', path: '/api/desktop/cortex/intake/finalize' }, 'unavailable'],
  ] as const)('an upload that meets %j answers "%s"', async (fault, status) => {
    const { cortex, logged } = cortexFor(PEOPLE.priya)
    platform.faults.add(fault)
    expect(await cortex.uploadFile({ place: COMPANY, file: textFile('a.md', 'a') })).toMatchObject({ status })
    // The upload address carries a token that would let others use it, so it must not be logged
    // even when the upload fails.
    expect(logged.join()).not.toContain('token=')
  })

  test('a private link is imported only after the person has agreed', async () => {
    const { cortex } = cortexFor(PEOPLE.priya)
    const link = { place: COMPANY, url: 'https://docs.google.com/document/d/1' }
    expect(await cortex.addLink({ ...link, privateImportAcknowledged: false })).toMatchObject({ status: 'confirm' })
    expect(await cortex.addLink({ ...link, privateImportAcknowledged: true })).toMatchObject({ status: 'ok' })
  })

  test('a link counts as added when the reply has no body', async () => {
    const { workspace, ...client } = apiClientFor(platform, PEOPLE.priya)
    // Takes the platform's place with a success that has no body. The link has been added all the
    // same, so the answer is ok with a null slug and not an error.
    const vemra = { send: async () => ({ kind: 'ok', status: 204, body: null }) as const }
    const requests = createCallsRequests({ vemra, workspace, log: client.log })
    const intake = createCortexIntake({ ...client, requests, noted: (_, adding) => adding })
    const link = { place: COMPANY, url: 'https://example.com/echo', privateImportAcknowledged: false }
    expect(await intake.addLink(link)).toEqual({ status: 'ok', slug: null })
  })
})

describe('search', () => {
  test('the answer streams in pieces and quotes the document it cites', async () => {
    const events = await cortexFor(PEOPLE.priya).search('When are invoices due?')
    const answer = events.map((event) => (event.type === 'answer_delta' ? event.text : '')).join('')
    expect(answer).toContain('due within 30 days')
    // The final result repeats the complete answer, which has to equal the joined deltas.
    expect(events.at(-1)).toMatchObject({ result: { answer, citations: [{ documentSlug: 'invoicing' }] } })
  })

  // One question meets sources that disagree, the other concerns a document that Priya can't see.
  // Both give a single result event and no deltas, and the second doesn't hint that something was
  // held back.
  test.each([
    ['daily travel allowance', { conflict: true, answer: null }],
    ['salary bands', { conflict: false, answer: null, citations: [] }],
  ])('"%s" gets no answer', async (query, result) => {
    expect(await cortexFor(PEOPLE.priya).search(query)).toMatchObject([{ type: 'result', result }])
  })

  test('signing out ends a running search without an error', async () => {
    const { cortex, search, logged } = cortexFor(PEOPLE.priya)
    // Signs out at the first piece, while the stream is still running. The search has to send its
    // ended piece even so, or this would never resolve.
    const events = await search('reverberation time', () => cortex.setActive(false))
    expect(events.map(({ type }) => type)).not.toContain('error')
    expect(logged).toContain('cortex.search_cancelled {"requestId":"r1","reason":"signed-out"}')
  })
})
