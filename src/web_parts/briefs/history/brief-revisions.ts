/*
 * Reads a brief's saved versions from the server and restores one of them. Two queries fetch the
 * list and a single version, each answer is checked against a schema, and the restore is a
 * mutation that turns every failed request into a `BriefRestoreRefused` with a kind. Once it
 * settles, the list is marked stale, because the list carries the `lastEditedAt` that the next
 * restore has to send. `readIfRestored` works outside the cache and answers whether a restore
 * without an answer went through after all.
 */
import { z } from 'zod'
import { readableList } from '../../../bridge/readable-list'
import { briefSchema } from '../../../bridge/tasks/brief'
import type { PlaceKind } from '../../../bridge/tasks/space-tree'
import { mayHaveLanded, reportFailure } from '../../runtime/failures/describe-failure'
import { queryKeys } from '../../runtime/query/query-keys'
import { useAppMutation, useAppQuery, useAppQueryCache } from '../../runtime/query/use-app-query'
import { useWorkspaceId } from '../../runtime/query/workspace-query-provider'
import { briefApiPath, isConflict, requestBrief } from '../brief-requests'
import { HISTORY_COPY } from './history-copy'

/** Offline, the cache would hold a request back without a word. This sends it, and its failure shows. */
const ALWAYS_SENT = { networkMode: 'always' } as const

/**
 * `source` is any string, so a kind of change unknown to the copy still parses and gets a general
 * phrase there.
 */
const entrySchema = z.object({
  id: z.string(),
  createdAt: z.string(),
  isCurrent: z.boolean(),
  source: z.string(),
  authorName: z.string().nullish(),
})
/**
 * `brief` is null where there is none, and then no `lastEditedAt` can be expected.
 */
const revisionsAnswer = z.object({
  brief: briefSchema.pick({ lastEditedAt: true }).nullable(),
  revisions: readableList(entrySchema),
})
const revisionAnswer = z.object({ revision: z.object({ contentMarkdown: z.string() }) })
const restoredBriefSchema = briefSchema.pick({ contentMarkdown: true, lastEditedAt: true, marks: true })
/**
 * `status` is open as well. The caller acts on the ones it knows and treats others as a failed
 * restore.
 */
const restoreAnswer = z.object({ status: z.string(), brief: restoredBriefSchema.optional() })

export type HistoryTarget = { readonly kind: PlaceKind; readonly parentId: string }
export type RevisionEntry = Readonly<z.infer<typeof entrySchema>>
export type RestoredBrief = Readonly<z.infer<typeof restoredBriefSchema>>

type Restore = { readonly revisionId: string; readonly expectedLastEditedAt: string | null }

/**
 * The keys are also the kinds of `BriefRestoreRefused`, so a new kind can't go without its
 * sentence.
 */
const REFUSALS = {
  conflict: HISTORY_COPY.conflict,
  failed: HISTORY_COPY.restoreFailed,
  unanswered: HISTORY_COPY.restoreNotKnown,
}

/** Its message is the sentence to show. */
export class BriefRestoreRefused extends Error {
  override readonly name = 'BriefRestoreRefused'
  readonly kind: keyof typeof REFUSALS

  constructor(kind: keyof typeof REFUSALS) {
    super(REFUSALS[kind])
    this.kind = kind
  }
}

export function useBriefRevisions(target: HistoryTarget, enabled = true) {
  return useAppQuery({
    ...ALWAYS_SENT,
    queryKey: queryKeys.briefs.revisions(useWorkspaceId(), target.kind, target.parentId),
    queryFn: async () => revisionsAnswer.parse(await requestBrief(revisionsPath(target))),
    enabled,
  })
}

/**
 * With a null id the query stays off, which keeps the word "null" out of the address.
 */
export function useBriefRevision(target: HistoryTarget, revisionId: string | null) {
  return useAppQuery({
    ...ALWAYS_SENT,
    queryKey: queryKeys.briefs.revision(useWorkspaceId(), target.kind, target.parentId, revisionId),
    queryFn: async () => revisionAnswer.parse(await requestBrief(`${revisionsPath(target)}/${revisionId}`)).revision,
    enabled: revisionId !== null,
  })
}

export function useRestoreBriefRevision(target: HistoryTarget) {
  const markStale = useMarkRevisionsStale(target)
  return useAppMutation({
    ...ALWAYS_SENT,
    async mutationFn({ revisionId, expectedLastEditedAt }: Restore) {
      try {
        const address = `${revisionsPath(target)}/${revisionId}/restore`
        // The server gets the version that the person saw, to compare with its own. An answer of
        // the wrong shape throws inside this `try` as well, and so becomes a refusal like any
        // other.
        return restoreAnswer.parse(await requestBrief(address, { method: 'POST', body: { expectedLastEditedAt } }))
      } catch (error) {
        reportFailure(error, { context: 'briefs.history.restore' })
        const isUnanswered = mayHaveLanded(error)
        // A conflict is a definite answer, so it is tested first. Both tests need the original
        // error, which is reported above because the new one doesn't carry it.
        throw new BriefRestoreRefused(isConflict(error) ? 'conflict' : isUnanswered ? 'unanswered' : 'failed')
      }
    },
    onSettled: markStale,
  })
}

/** The brief as the server holds it, if `text` is its text by now. Null also when that can't be read. */
export async function readIfRestored(target: HistoryTarget, text: string): Promise<RestoredBrief | null> {
  try {
    // The list says which version is current but holds no texts, so a second request fetches that
    // one's text.
    const { brief, revisions } = revisionsAnswer.parse(await requestBrief(revisionsPath(target)))
    const current = revisions.find(({ isCurrent }) => isCurrent)
    if (!brief || !current) return null
    const { revision } = revisionAnswer.parse(await requestBrief(`${revisionsPath(target)}/${current.id}`))
    // The texts must match exactly. Any other text means that the restore can't be confirmed.
    if (revision.contentMarkdown !== text) return null
    // Neither answer contains marks, so the brief comes back without highlights.
    return { contentMarkdown: text, lastEditedAt: brief.lastEditedAt, marks: [] }
  } catch (error) {
    reportFailure(error, { context: 'briefs.history.look_up' })
    return null
  }
}

/** The list names the version that a restore expects. Left fresh after a write, a restore would conflict with that. */
export function useMarkRevisionsStale({ kind, parentId }: HistoryTarget): () => void {
  const cache = useAppQueryCache()
  // `void` drops the promise, so a restore counts as settled without waiting for the list to load
  // again.
  return () => void cache.invalidateQueries(queryKeys.briefs.revisions(cache.workspaceId, kind, parentId))
}

const revisionsPath = ({ kind, parentId }: HistoryTarget) => `${briefApiPath(kind, parentId)}/revisions`
