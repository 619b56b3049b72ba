/*
 * Checks what the board is sent and finds the answer that a card depends on. Parsing has two
 * stages. The first reads the frame of the draw and leaves the answers, `aiFirst` and `glance`
 * unknown; the second checks each of those against its own schema, so one misshapen answer can't
 * make the whole draw unreadable. After that a card's template key leads to one entry of the
 * checked data. The data types are inferred from the schemas, so a changed schema changes what the
 * cards may read.
 */
import { z } from 'zod'
import { orNull } from '../../../bridge/or-null'
import { readableList } from '../../../bridge/readable-list'
import { firstOfEach } from '../../../renderer/shared/first-of-each'
import { dashboardBrandSchema } from '../charts/board-theme-props'
import { type BoardAnswer, boardAnswerOf, NOT_SENT } from './board-answer'
import type { Decision, DecisionQueueItem, PulseFeedAnswer } from './unsent-answers'

/**
 * An empty text passes, so a required text is sure to be present but may still be blank.
 */
const text = z.string()
const count = z.number()

/**
 * A missing required count fails the whole rollup, while an unreadable client under `attention`
 * costs that client alone. As a key `count` is a field of the rollup, and as a value it is the
 * number schema from above.
 */
const clientsRollupSchema = z.object({
  totalCount: count,
  count: z
    .object({
      countTotal: count,
      countLabel: text,
      hiddenPrivateNote: text.nullish(),
      /** Active clients that the Clients page lists for this person. */
      listedActiveCount: count.optional(),
      inactiveCount: count,
    })
    .optional(),
  totalMrrCents: count.optional(),
  overdueOver30Count: count,
  quietCount: count,
  currentCount: count,
  mildlyOverdueCount: count,
  attention: readableList(
    z.object({
      id: text,
      /** None while the client has no space. */
      spaceId: text.nullish(),
      name: text,
      initials: text,
      tone: text,
      flag: text,
    }),
  ),
})
export type ClientsRollup = z.infer<typeof clientsRollupSchema>

const recurringTaskSchema = z.object({ id: text, name: text, cadence: text, status: text })
export type RecurringTask = z.infer<typeof recurringTaskSchema>

/**
 * Severity and finding type are open texts. A value that the cards don't know passes the check, so
 * whoever draws it needs a default.
 */
const anomalySchema = z.object({ id: text, severity: text, findingType: text, title: text })
export type Anomaly = z.infer<typeof anomalySchema>

const chatThreadSchema = z.object({ id: text, title: orNull(text), lastMessageAt: text })
export type ChatThread = z.infer<typeof chatThreadSchema>

/**
 * `total` is sent separately and needn't equal the length of `docs`, which also shrinks when an
 * unreadable entry is dropped.
 */
const pinnedDocumentsSchema = z.object({
  total: count,
  docs: readableList(z.object({ slug: text, title: text, trailing: text })),
})
export type PinnedDocuments = z.infer<typeof pinnedDocumentsSchema>

const workloadSchema = z.object({ total: count, byStatus: z.record(text, count) })
export type Workload = z.infer<typeof workloadSchema>
/** By space id. */
const workloadsSchema = z.record(text, workloadSchema).transform((spaces) => new Map(Object.entries(spaces)))

/**
 * `status` picks the shape. 'unavailable' is a valid state that the module draws itself, so it
 * counts as a ready answer and not as a failed one. Any other status fails the check.
 */
const aiFirstSchema = z.discriminatedUnion('status', [
  z.object({ status: z.literal('unavailable') }),
  z.object({
    status: z.literal('ready'),
    view: z.object({
      score: count,
      fillPercent: count,
      companyViewHref: text,
      rows: readableList(
        z.object({
          id: text,
          label: text,
          count: z.union([count, text]),
          href: orNull(text),
          comingSoon: orNull(text),
        }),
      ),
    }),
  }),
])
export type AiFirstState = z.infer<typeof aiFirstSchema>
/**
 * Only the 'ready' branch has a view, so Extract narrows the union before the field is read.
 */
export type ScoreView = Extract<AiFirstState, { status: 'ready' }>['view']

const glanceCountsSchema = z.object({
  activeAgentCount: count,
  approvalsWaitingCount: count,
  connectorsReadyCount: count,
})
export type GlanceCounts = z.infer<typeof glanceCountsSchema>

/**
 * Missing and null both come out as null. A colour of another type, such as a number, fails the
 * list or folder that holds it.
 */
const color = text.nullable().default(null)
const listSchema = z.object({ id: text, name: text, color, taskCount: count })
/**
 * Lists are read one by one: a bad list is left out and its folder stays, but a folder without a
 * name goes together with its lists. So `listCount` can be higher than the number of lists here.
 */
const folderSchema = z.object({ id: text, name: text, color, listCount: count, lists: readableList(listSchema) })
const spaceSchema = z.object({ id: text, name: text, folders: readableList(folderSchema) })
export type SourceSpace = z.infer<typeof spaceSchema>
export type SourceTree = readonly SourceSpace[]

/**
 * A missing or misshapen config becomes an empty one. With config 'none' the card is kept and has
 * no settings; without the catch it would be dropped from the board.
 */
const cardSchema = z.object({
  id: text,
  templateKey: text,
  config: z.record(text, z.unknown()).catch({}),
})
export type FixedCard = z.infer<typeof cardSchema>

/**
 * `answers` must be an object, or the draw as a whole is unreadable. Its entries are unknown at
 * this stage, so a bad one passes here and is caught by its own schema later.
 */
const drawSchema = z.object({
  /** A shared board without a generated layout. */
  shared: z.boolean().default(false),
  cards: readableList(cardSchema),
  answers: z.record(text, z.unknown()),
  aiFirst: z.unknown().optional(),
  glance: z.unknown().optional(),
  theme: z.unknown().optional(),
  brand: dashboardBrandSchema.nullish().transform((brand) => brand ?? null),
  sourceTree: readableList(spaceSchema).default([]),
})
export type FixedCardsDraw = z.infer<typeof drawSchema>

/**
 * safeParse reports a failure instead of throwing and then has no data, so any unreadable input
 * ends as null.
 */
export function readFixedCardsDraw(sent: unknown): FixedCardsDraw | null {
  return drawSchema.safeParse(sent).data ?? null
}

export type CardsData = ReturnType<typeof cardsDataOf>

/** What the cards can wait on. The last three are never part of a draw. */
export function cardsDataOf(answers: FixedCardsDraw['answers']) {
  // The answers are checked independently: with { ok: false } for the clients and an empty list of
  // tasks, the first fails and the second is ready.
  return {
    clientsRollup: boardAnswerOf(answers.clientsRollup, clientsRollupSchema),
    recurringTasks: boardAnswerOf(answers.recurringTasks, readableList(recurringTaskSchema)),
    anomalyFeed: boardAnswerOf(answers.anomalyFeed, readableList(anomalySchema)),
    recentChats: boardAnswerOf(answers.recentChats, readableList(chatThreadSchema)),
    sops: boardAnswerOf(answers.sops, pinnedDocumentsSchema),
    sows: boardAnswerOf(answers.sows, pinnedDocumentsSchema),
    workloadBySpaceId: boardAnswerOf(answers.workloadBySpaceId, workloadsSchema),
    decisionQueue: NOT_SENT as BoardAnswer<readonly DecisionQueueItem[]>, // Widened: the gallery has answers.
    recentDecisions: NOT_SENT as BoardAnswer<readonly Decision[]>,
    pulseFeed: NOT_SENT as BoardAnswer<PulseFeedAnswer>,
  }
}

/** Null for a board without the module. */
export const aiFirstAnswerOf = ({ aiFirst }: FixedCardsDraw) =>
  aiFirst === null || aiFirst === undefined ? null : boardAnswerOf(aiFirst, aiFirstSchema)
/**
 * Null means that the draw has no glance at all, and the row is left out. A glance of the wrong
 * shape still gives an answer, so the row is drawn and deals with it.
 */
export const glanceAnswerOf = ({ glance }: FixedCardsDraw) =>
  glance === null || glance === undefined ? null : boardAnswerOf(glance, glanceCountsSchema)

/** Of two cards with one id, the first. */
export const visibleFixedCards = (cards: readonly FixedCard[]) => firstOfEach(cards, ({ id }) => id)

/** The answer that a card waits on. Null for one that is drawn at once. */
export function cardAnswerOf(
  { templateKey }: FixedCard,
  data: CardsData,
  tiles: BoardAnswer<unknown>,
): BoardAnswer<unknown> | null {
  // A new template that waits on data needs a case here. Otherwise it falls to null, and the
  // board's loading status leaves it out.
  switch (templateKey) {
    case 'anomaly_feed':
      return data.anomalyFeed
    case 'team_activity':
      // The tiles have no entry in CardsData, so the caller decides what this card waits on.
      return tiles
    case 'recent_decisions':
      return data.recentDecisions
    case 'decision_queue':
      return data.decisionQueue
    case 'recent_chats':
      return data.recentChats
    case 'pulse_feed':
      return data.pulseFeed
    case 'sops':
      return data.sops
    case 'sows':
      return data.sows
    case 'workload_by_status':
      return data.workloadBySpaceId
    default:
      return null
  }
}

/** A card's setting, where it is a text. */
export function readStringConfig({ config }: FixedCard, key: 'spaceId' | 'folderId' | 'listId'): string | null {
  // Config values are unknown, so a number, a missing key and an empty text all become null.
  // Callers have one case to test for.
  const value = config[key]
  return typeof value === 'string' && value !== '' ? value : null
}
