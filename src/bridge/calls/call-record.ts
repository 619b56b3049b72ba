/*
 * Checks one call's full record as it arrives from the server, and derives the types that pages
 * read. `callPage` wraps `callDetail`, whose items and section states first pass through
 * `inKnownSections`: entries of unknown sections vanish, while malformed ones of known sections
 * fail the parse. The derived types put pictures in the place of member records. The schemas don't
 * make that exchange, so a parsed call has to be converted before it is a `CallPageData`.
 */
import { type ZodType, z } from 'zod'
import { orNull } from '../or-null'
import {
  clientSource,
  count,
  documentText,
  id,
  longText,
  member,
  milliseconds,
  moment,
  pictureAddress,
  shortText,
  tagSource,
  tagSummary,
} from './call-fields'
import { CALL_SECTIONS, CALL_SOURCES, RECORDER_LIVE_STATES } from './call-values'

/**
 * The nullable fields must still be present: an explicit null passes, a missing key fails the row.
 */
export const transcriptRow = z.object({
  /** The row's place in the transcript. */
  index: count,
  startMs: milliseconds.nullable(),
  timestampLabel: shortText.nullable(),
  speaker: shortText.nullable(),
  text: longText,
})
export type TranscriptRow = Readonly<z.infer<typeof transcriptRow>>

/** A line that the notetaker writes while the meeting runs. */
export const liveLine = z.object({
  id: shortText,
  order: z.number(),
  speaker: shortText.nullable(),
  startMs: milliseconds.nullable(),
  text: longText,
})
export type LiveLine = Readonly<z.infer<typeof liveLine>>

/** Sent back to the server unchanged. Never parse and reformat it. */
export const pauseStart = z.string().min(1).max(100)

const anchor = z.object({
  speaker: orNull(shortText),
  startMs: orNull(milliseconds),
  timestampLabel: orNull(shortText),
})
/** The agent's action that waits for a decision. */
const review = z.object({
  actionId: id,
  status: z.enum(['pending', 'approved', 'applied', 'rejected']),
  heldWithoutList: z.boolean().optional(),
  applyFailed: z.boolean().optional(),
})
/**
 * Spread into each variant below, so that all sections agree on text and anchor. The anchor may be
 * null or absent.
 */
const anyItem = { text: longText, anchor: anchor.nullish() }
/**
 * `section` picks the variant. The last one takes whatever `CALL_SECTIONS` holds besides the first
 * two, so a section added there is accepted without a change here. Loose objects keep keys that
 * aren't listed, where `z.object` would drop them.
 */
const structuredItem = z.discriminatedUnion('section', [
  z.looseObject({
    section: z.literal('actionItems'),
    ...anyItem,
    ownerName: orNull(shortText),
    ownerMember: member.nullish(),
    /** An agent wrote it, so it may be no real day. The page then shows none. */
    dueDate: shortText.nullable(),
    review: review.nullish(),
    reviewState: shortText.nullish(),
    reviewApplyFailed: z.boolean().optional(),
  }),
  z.looseObject({ section: z.literal('decisions'), ...anyItem, review: review.nullish() }),
  z.looseObject({ section: z.enum(CALL_SECTIONS).exclude(['actionItems', 'decisions']), ...anyItem }),
])

/**
 * There is no fallback here: an unknown status in a known section fails the whole call.
 */
const sectionStatus = z.object({
  section: z.enum(CALL_SECTIONS),
  status: z.enum(['ok', 'empty', 'failed', 'not_attempted', 'transcript_too_long']),
  flags: shortText.array().max(100),
})
export type SectionStatus = Readonly<z.infer<typeof sectionStatus>>

/** One call as the server sends it. */
export const callDetail = z.object({
  callId: id,
  sessionStatus: z.enum(['scheduled', 'live', 'processing', 'ready', 'failed']),
  title: shortText.nullable(),
  provider: shortText.nullable(),
  recorderSourceKind: z.enum(['bot', 'desktop_upload']).nullish().catch(undefined),
  recordedByVemraRecorder: z.boolean().optional(),
  recorderLive: z.enum(RECORDER_LIVE_STATES).nullish(),
  recorderFailureReason: shortText.nullish(),
  recorderNeverJoined: z.boolean().optional(),
  recorderStoppable: z.boolean().optional(),
  recorderPausable: z.boolean().optional(),
  recorderPauseStartedAt: pauseStart.nullish(),
  recorderLeftForPause: z.boolean().optional(),
  recordingWithheldForPause: z.boolean().optional(),
  partial: z.boolean().optional(),
  liveLines: liveLine.array().max(20_000).optional(),
  liveLinesEarlierOmitted: z.boolean().optional(),
  startedAtISO: moment.nullable(),
  durationMs: milliseconds.nullable(),
  meetingPlatform: shortText.nullable(),
  meetingSource: z.enum(CALL_SOURCES),
  /** The call's page at the outside recorder. */
  shareUrl: z.unknown().transform(httpsLink),
  mediaState: z.enum(['stored', 'fetching', 'denied', 'no_media']),
  mediaMimeType: z.string().max(255).nullable(),
  mediaThumbnailUrl: pictureAddress.nullable(),
  recordingSharedWith: z.enum(['nobody', 'team', 'all_teams']),
  agencyClientId: id.nullable(),
  clientName: shortText.nullable(),
  agencyClientSource: clientSource.nullable(),
  callTag: tagSummary.nullable(),
  callTagSource: tagSource.nullable(),
  viewerOwnsCall: z.boolean(),
  participants: shortText.array().max(1_000),
  participantMembers: member.nullable().array().max(1_000).optional(),
  summaryMarkdown: documentText.nullable(),
  transcriptRows: transcriptRow.array().max(100_000),
  cortexCopyTruncated: z.boolean(),
  structuredItems: inKnownSections(structuredItem, 10_000),
  sectionStatuses: inKnownSections(sectionStatus, 4 * CALL_SECTIONS.length),
  unattributedStagedTodoCount: count,
  viewerMayReview: z.boolean().optional(),
})
/**
 * The type after parsing, so `shareUrl` is a text or null although the schema accepts anything for
 * it.
 */
export type SentCallDetail = z.infer<typeof callDetail>

export const callPage = z.object({
  dto: callDetail,
  callsAreaOff: z.boolean(),
  scorecardLink: z.object({ href: z.string(), boardName: shortText, grade: orNull(shortText) }).nullish(),
  denialConnectionNote: orNull(shortText),
  callTags: orNull(tagSummary.array()),
})

/**
 * One element of the parsed list, still a union, so `section` has to be checked before fields such
 * as `dueDate` are read.
 */
type SentItem = SentCallDetail['structuredItems'][number]
/** Main takes `ownerMember` out, and puts that member's picture in its place. */
export type StructuredItem = SentItem & { readonly ownerPicture?: string }
/**
 * Both fields are omitted first, so that the type offers no `participantMembers` and the items
 * appear only in their extended form.
 */
export type CallDetail = Omit<SentCallDetail, 'participantMembers' | 'structuredItems'> & {
  readonly structuredItems: readonly StructuredItem[]
  /** One for each participant. Absent when nobody has a picture. */
  readonly participantPictures?: readonly (string | null)[]
}
export type ScorecardLink = { readonly href: string; readonly boardName: string; readonly grade: string | null }

/** One call with all that its page shows. */
export type CallPageData = Omit<z.infer<typeof callPage>, 'dto' | 'scorecardLink'> & {
  readonly dto: CallDetail
  /**
   * The server may leave the link out or send null. Here it is null in both cases, so whoever
   * builds this value has to turn undefined into null.
   */
  readonly scorecardLink: ScorecardLink | null
  /** The call's page in the web app. */
  readonly webLink: string | null
}

/** The platform may have further sections, which no page shows. */
function inKnownSections<Entry>(entry: ZodType<Entry>, limit: number) {
  // Compares with the known names one by one, since `section` is any string here and not yet one
  // of the listed words.
  const isOther = (section: string) => !CALL_SECTIONS.some((known) => known === section)
  // Matches only an object whose `section` is a string outside the known ones. An entry with no
  // section, or with a number for it, doesn't match and so reaches the strict check, where it
  // fails.
  const inOtherSection = z.object({ section: z.string().refine(isOther) })
  // The order matters. Entries come in unchecked, the limit counts them all, then other sections
  // are dropped, and only the rest meets `entry`. With a limit of 20, 19 unknown entries and one
  // known give a list of one, but 21 unknown entries fail although none would remain. Checking
  // `entry` first would reject the call for a section that nobody shows.
  return z
    .unknown()
    .array()
    .max(limit)
    .transform((sent) => sent.filter((one) => !inOtherSection.safeParse(one).success))
    .pipe(entry.array())
}

/**
 * Turns whatever was sent into an https address or null, so a bad link costs the call its link and
 * not the whole parse.
 */
function httpsLink(value: unknown): string | null {
  const address = typeof value === 'string' ? value.trim() : ''
  // `canParse` has to come first, because `new URL` throws on a text that is no address. The
  // trimmed text itself is returned, not the parser's normalised form.
  return URL.canParse(address) && new URL(address).protocol === 'https:' ? address : null
}
