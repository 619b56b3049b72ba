/*
 * Answers the requests that show and change who may see a folder or a document. Each one first
 * finds its item in the library of the caller's workspace, and a change then has to pass
 * `canManage` before it touches anything. The whole state is `restrictedTo` on the item itself:
 * undefined means everyone, and otherwise it is an ordered list of user ids whose first entry is
 * the manager. Changes write to that field directly, so the next read shows them. Documents listed
 * in `DRIVE_SHARING` report a fixed state instead and can't be changed here.
 */
import { z } from 'zod'
import { PEOPLE } from '../company/people'
import { type Answer, type Caller, json, type ProductRequest, type ProductRoute, refuse, withBody } from '../route'
import type { PlatformState } from '../state'
import { cortexStore } from './cortex-store'
import { canWrite, type Folder, type StoredDocument } from './create-library'

const DOMAIN = 'example.com'
/**
 * The base that the states below spread first, so that a field written after it wins.
 */
const READ = { restricted: true, hasRead: true, domain: DOMAIN }

/** The documents whose sharing follows Google Drive, by title: one for each state that it can be in. */
const DRIVE_SHARING = new Map<string, object>([
  ['Client presentation', { ...READ, restricted: false }],
  ['Conference talk draft', { ...READ, listUnreadable: true }],
  ['Survey report template', { ...READ, entriesUnreadable: true }],
  ['Fee proposal template', { ...READ, hasRead: false }],
  ['Absorption coefficients', { ...READ, hasRead: false, blockedReason: 'no_drive_connection' }],
  [
    'Tender pipeline',
    {
      ...READ,
      entries: [
        { kind: 'user', email: PEOPLE.noor.email, member: { name: PEOPLE.noor.name } },
        { kind: 'user', email: PEOPLE.chloe.email, member: { name: PEOPLE.chloe.name }, guest: true },
        { kind: 'user', email: 'niamh@museum-of-tides.example.com' },
        { kind: 'group', email: `tenders@${DOMAIN}` },
        { kind: 'domain', domain: DOMAIN },
        { kind: 'domain', domain: 'architects.example.org' },
        { kind: 'anyone' },
      ],
    },
  ],
])

const modeSchema = z.object({ mode: z.enum(['everyone', 'restricted']) })
const peopleSchema = z.object({ userIds: z.string().array().min(1) })

type Item = Folder | StoredDocument
type WithBody<Schema> = ProductRequest & { readonly body: z.infer<Schema> }

export function sharingRoutes(state: PlatformState): ProductRoute[] {
  const { company } = state

  // A route fills either `slug` or `id`, so one of the two lookups runs with undefined and has to
  // come back empty. The document is tried first, and 404 follows when neither finds anything.
  function withItem<Request extends ProductRequest>(answer: (item: Item, request: Request) => Answer) {
    return (request: Request) => {
      const library = cortexStore(state).libraryOf(request.workspace)
      const item = library.documentFor(request, request.params.slug) ?? library.folderFor(request, request.params.id)
      return item ? answer(item, request) : refuse(404, 'not_found')
    }
  }

  // A change returns an answer only to refuse. Undefined means that it went through and becomes `{
  // ok: true }`.
  function changing<Request extends ProductRequest>(change: (item: Item, request: Request) => Answer | undefined) {
    return withItem<Request>((item, request) =>
      canManage(request, item) ? (change(item, request) ?? json({ ok: true })) : refuse(403, 'forbidden'),
    )
  }

  // Looks at the caller's workspace only. An unknown person and one without a membership there
  // both give undefined.
  function roleOf(userId: string, { workspace }: Caller) {
    const person = company.people.find(({ id }) => id === userId)
    return person && company.membershipsOf(person).find((membership) => membership.workspace === workspace)?.role
  }

  const read = withItem((item, caller) => {
    const drive = driveSharingOf(item)
    // Keeps the order of the list, since the first person is shown as the owner. Ids that match
    // nobody in the company drop out.
    const people = (item.restrictedTo ?? [])
      .flatMap((userId) => company.people.filter(({ id }) => id === userId))
      .map(({ id, name, email }, index) => ({ userId: id, name, email, isOwner: index === 0 }))
    const lastSyncedAt = new Date(state.startedAt).toISOString()
    return json({
      mode: item.restrictedTo ? 'restricted' : 'everyone',
      source: drive ? 'drive' : 'own',
      canManage: canManage(caller, item),
      people,
      drive: drive && { ...drive, lastSyncedAt, driveUrl: `https://drive.google.com/file/d/${item.id}/view` },
    })
  })

  const setMode = withBody(
    modeSchema,
    changing<WithBody<typeof modeSchema>>((item, { body, person }) => {
      // Restricting twice keeps the list that is there. Going to everyone discards it, so
      // restricting again starts with the caller alone.
      item.restrictedTo = body.mode === 'everyone' ? undefined : (item.restrictedTo ?? [person.id])
      return undefined
    }),
  )

  const addPeople = withBody(
    peopleSchema,
    changing<WithBody<typeof peopleSchema>>((item, request) => {
      const { userIds } = request.body
      if (!item.restrictedTo) return refuse(409, 'not_restricted')
      // One guest or stranger among the ids refuses the whole request, before anybody is added.
      if (userIds.some((id) => (roleOf(id, request) ?? 'guest') === 'guest')) return refuse(422, 'not_a_member')
      // A set keeps the order of first appearance, so the manager stays in front: `[a, b]` with
      // `[b, c]` gives `[a, b, c]`.
      item.restrictedTo = [...new Set([...item.restrictedTo, ...userIds])]
      return undefined
    }),
  )

  const removePerson = changing((item, { params }) => {
    if (!item.restrictedTo) return refuse(409, 'not_restricted')
    // Keeps the list from running empty and the item from losing its manager. Removing somebody
    // who isn't on the list changes nothing and still succeeds.
    if (item.restrictedTo[0] === params.userId) return refuse(409, 'manager_stays')
    item.restrictedTo = item.restrictedTo.filter((id) => id !== params.userId)
    return undefined
  })

  // Folders and documents share the same four answers, which makes eight routes.
  return ['folders/:id', 'documents/:slug'].flatMap((item): ProductRoute[] => {
    const path = `/api/desktop/cortex/${item}/sharing`
    return [
      { method: 'GET', path, answer: read },
      { method: 'PUT', path, answer: setMode },
      { method: 'POST', path: `${path}/people`, answer: addPeople },
      { method: 'DELETE', path: `${path}/people/:userId`, answer: removePerson },
    ]
  })
}

/**
 * Folders have a name but no title, so they never follow a drive.
 */
const driveSharingOf = (item: Item) => ('title' in item ? DRIVE_SHARING.get(item.title) : undefined)

/** Whoever restricts an item is first on its list, and manages it together with the admins. */
function canManage(caller: Caller, item: Item): boolean {
  // Comes before the role check, so not even an admin changes a document that follows the drive.
  if (!canWrite(caller) || driveSharingOf(item)) return false
  // A member manages an item that is open to everyone, or one where they are first on the list.
  // Being further down the list isn't enough.
  return caller.role !== 'member' || !item.restrictedTo || item.restrictedTo[0] === caller.person.id
}
