/*
 * Checks a page of the call list as the server sends it, and derives from the schemas the types
 * that readers of the list use. Marks that a newer server may extend fall back to a neutral value,
 * while a malformed id, count or month has no such fallback. The `Sent…` types hold member
 * records; the types built on them hold pictures instead. The schemas don't make that exchange, so
 * it has to happen between parsing and handing out a `CallListPage`.
 */
import { z } from 'zod'
import { orNull } from '../or-null'
import { readableList } from '../readable-list'
import type { ServiceAnswer } from '../service-answer'
import {
  count,
  id,
  member,
  milliseconds,
  moment,
  pictureAddress,
  shortText,
  tagSource,
  tagSummary,
} from './call-fields'
import { CALL_SOURCES, RECORDER_LIVE_STATES } from './call-values'

/**
 * An unknown or missing outcome becomes 'not_attempted' instead of failing the call that carries
 * it.
 */
const sectionOutcome = z.enum(['succeeded', 'failed', 'not_attempted', 'transcript_too_long']).catch('not_attempted')
/**
 * Checks the shape alone: "2026-03" passes and "2026-3" fails, but "2026-13" passes too.
 */
const monthKey = z.string().regex(/^\d{4}-\d{2}$/)
const named = z.object({ id, name: shortText })

/** A word that only a newer server knows costs a call that one mark, not the list its calls. */
export const listItem = z.object({
  id,
  startedAtISO: orNull(moment),
  scheduledStartISO: orNull(moment),
  title: orNull(shortText),
  meetingSource: z.enum(CALL_SOURCES).catch('generic'),
  durationMs: orNull(milliseconds),
  thumbnailUrl: pictureAddress.nullable().catch(null),
  isAudioOnly: z.boolean(),
  people: z
    .object({ name: orNull(shortText) })
    .array()
    .optional(),
  peopleMembers: member.nullable().array().optional(),
  peopleTotal: count,
  recorderName: orNull(shortText),
  recorderMember: member.nullish(),
  tag: tagSummary.nullish(),
  tagSource: tagSource.nullish().catch(null),
  capturedRecently: z.boolean(),
  viewerOwnsCall: z.boolean(),
  provider: orNull(shortText),
  recorderSourceKind: z.enum(['bot', 'desktop_upload']).nullish().catch(undefined),
  recordedByVemraRecorder: z.boolean().optional(),
  /** Why the notetaker never got in. */
  recorderJoinFailure: shortText.nullish(),
  recorderLive: z.enum(RECORDER_LIVE_STATES).nullish().catch(null),
  sections: z.object({ actionItems: sectionOutcome, decisions: sectionOutcome }),
  actionItemCount: count,
  decisionCount: count,
})
/**
 * Inferred from the parsed output, so the fallbacks have been applied: an unknown `tagSource` is
 * already null here.
 */
export type SentListItem = z.infer<typeof listItem>
/**
 * `name` is always there but may be null, whereas `picture` is left out when there is none.
 */
export type CallPerson = { readonly name: string | null; readonly picture?: string }
/** One recorded call, with member records replaced by their pictures. */
export type CallListItem = Omit<SentListItem, 'people' | 'peopleMembers' | 'recorderMember'> & {
  /**
   * The sent `people` is omitted above before it is declared anew, because a plain intersection
   * would demand both shapes at once.
   */
  readonly people?: readonly CallPerson[]
  readonly recorderPicture?: string
}

/**
 * The filters come out as null whether the server sent null or left them out, so readers have one
 * case to handle. A month key of the wrong shape in `monthCounts` or `monthOptions` fails the
 * whole page.
 */
export const callListPage = z.object({
  tab: z.enum(['my', 'team']),
  /** The filters that the page was read with. */
  capture: shortText.nullish().default(null),
  month: monthKey.nullish().default(null),
  tag: shortText.nullish().default(null),
  client: id.nullish().default(null),
  recorderEnabled: z.boolean(),
  comingUp: readableList(z.object({ id: shortText, title: orNull(shortText), scheduledStartISO: moment })),
  playlistCount: count,
  tagCount: count,
  canManageTags: z.boolean(),
  result: z.object({
    items: readableList(listItem),
    nextCursor: orNull(z.string()),
    totalCount: count,
    myCount: count,
    teamCount: count,
    monthCounts: z.record(monthKey, count),
    clientOptions: named.array(),
    clientOptionsOmitted: count,
    tagOptions: named.array().optional(),
    captureOptions: shortText.array(),
    monthOptions: monthKey.array(),
  }),
})
type SentListPage = z.infer<typeof callListPage>
export type CallListPage = Omit<SentListPage, 'result'> & {
  /**
   * `Omit` works one level deep, so `result` is taken out and rebuilt to exchange its `items`.
   */
  readonly result: Omit<SentListPage['result'], 'items'> & { readonly items: readonly CallListItem[] }
}
export type CallsTab = CallListPage['tab']

/** Absent, null and empty all mean "any". Without a tab the person's own calls are listed. */
export type CallListQuery = {
  readonly tab?: CallsTab
  readonly capture?: string | null
  readonly month?: string | null
  readonly tag?: string | null
  readonly client?: string | null
  readonly cursor?: string | null
}
/**
 * 'calls-off' carries no page, so callers have to rule it out before they read one.
 */
export type CallListAnswer = ServiceAnswer<{ readonly page: CallListPage }> | { readonly status: 'calls-off' }
