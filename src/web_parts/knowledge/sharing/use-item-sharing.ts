import { z } from 'zod'
import { useCortexDocumentMarks } from '../../editor/document/kept-document-writer'
import { describeFailure, describeWriteFailure, reportFailure } from '../../runtime/failures/describe-failure'
import { useAsync } from '../../runtime/query/use-async'
import { requestOk } from '../../runtime/relay/request-ok'
import * as copy from './share-copy'

const LOAD_CONTEXT = { context: 'cortex.item_share.load' }
const CHANGE_CONTEXT = 'cortex.item_share.change'

const text = z.string().nullish()
const flag = z.boolean().catch(false)
const personSchema = z.object({ userId: z.string(), name: text, email: text, isOwner: flag })
const memberSchema = z.object({ userId: z.string(), name: text, email: text, avatarUrl: text, role: text })
const driveSchema = z.object({
  restricted: z.boolean(),
  hasRead: z.boolean(),
  blockedReason: text,
  listUnreadable: flag,
  entriesUnreadable: flag,
  entries: z
    .object({ kind: z.string(), email: text, domain: text, member: z.object({ name: text }).nullish(), guest: flag })
    .array()
    .default([]),
  domain: text,
  lastSyncedAt: text,
  driveUrl: z
    .url({ protocol: /^https$/ })
    .nullish()
    .catch(null),
})
const ItemSharingSchema = z.object({
  mode: z.enum(['everyone', 'restricted']),
  source: text,
  canManage: flag,
  people: personSchema.array().default([]),
  drive: driveSchema.nullish(),
})

export const EMPTY_DRIVE_SHARING = driveSchema.parse({ restricted: true, hasRead: false })

export type ItemShareTarget =
  | { readonly kind: 'folder'; readonly folderId: string }
  | { readonly kind: 'document'; readonly slug: string; readonly documentId: string }
export type ShareMode = z.infer<typeof ItemSharingSchema>['mode']
export type SharePerson = z.infer<typeof personSchema>
export type DriveSharing = z.infer<typeof driveSchema>
export type ShareCandidate = ReturnType<typeof parseItemSharingCandidates>[number]
export type ShareChange = { readonly status: 'ok' } | { readonly status: 'failed'; readonly message: string }

export const sharePersonName = ({ name, email }: Pick<SharePerson, 'name' | 'email'>) =>
  name?.trim() || email || copy.SHARE_UNNAMED_PERSON

/** Who sees an item, as the server last said. A change shows only once it is read again. */
export function useItemSharing(target: ItemShareTarget, name: string) {
  const item = target.kind === 'folder' ? `folders/${target.folderId}` : `documents/${encodeURIComponent(target.slug)}`
  const path = `/api/cortex/${item}/sharing`
  const { data: sharing, error, refetch } = useAsync(() => loadSharing(path), { requestKey: path })
  const { mark } = useCortexDocumentMarks()

  async function change(method: string, tail: string, body?: object): Promise<ShareChange> {
    try {
      await requestOk(method, path + tail, body)
      mark(target.kind === 'document' ? target.documentId : null)
      return { status: 'ok' }
    } catch (failure) {
      return { status: 'failed', message: changeFailureText(name, failure) }
    }
  }

  return {
    sharing,
    error,
    refetch,
    setMode: (mode: ShareMode) => change('PUT', '', { mode }),
    addPeople: (userIds: readonly string[]) => change('POST', '/people', { userIds }),
    removePerson: (userId: string) => change('DELETE', `/people/${encodeURIComponent(userId)}`),
  }
}

async function loadSharing(path: string) {
  const response = await requestOk('GET', path).catch((error) => {
    throw new Error(describeFailure(copy.SHARE_LOAD_FAILED_HEADLINE, error, LOAD_CONTEXT))
  })
  const sharing = ItemSharingSchema.safeParse(await response.json().catch(() => null))
  if (sharing.success) return sharing.data
  reportFailure(new Error('the sharing answer did not parse'), LOAD_CONTEXT)
  throw new Error(copy.SHARE_LOAD_FAILED)
}

function changeFailureText(name: string, error: unknown): string {
  const options = { context: CHANGE_CONTEXT, byCode: copy.SHARE_CHANGE_CODE_COPY }
  return describeWriteFailure(
    copy.shareChangeFailedHeadline(name),
    copy.shareChangeMayNotHaveLanded(name),
    error,
    options,
  )
}

/** The members who can be put on an item's list. */
export function useItemSharingCandidates() {
  const { data, ...read } = useAsync(async () => {
    try {
      const response = await requestOk('GET', '/api/team/members')
      return parseItemSharingCandidates(await response.json())
    } catch (error) {
      reportFailure(error, { context: 'cortex.item_share.candidates' })
      throw new Error(copy.SHARE_CANDIDATES_FAILED)
    }
  })
  return { candidates: data ?? [], ...read }
}

function parseItemSharingCandidates(answer: unknown) {
  const rows = z.object({ members: z.unknown().array() }).safeParse(answer).data?.members ?? []
  return rows
    .flatMap((row) => memberSchema.safeParse(row).data ?? [])
    .filter(({ role }) => role !== 'external_collaborator')
    .map((member) => ({
      id: member.userId,
      name: sharePersonName(member),
      secondary: member.email,
      avatarUrl: member.avatarUrl,
    }))
}
