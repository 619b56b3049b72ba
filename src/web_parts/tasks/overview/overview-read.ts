/*
 * Checks an Overview's body and turns it into cards and figures the canvas can draw. Strict fields
 * decide whether their object can be read; fields with `catch` fall back, so one odd value costs
 * only itself. The cards are strict as a list: one without a numeric `position` makes the whole
 * body unreadable. `overviewOf` is the way in, and it also drops the cards that have no id yet.
 */
import { z } from 'zod'
import { readableList } from '../../../bridge/readable-list'
import { TASK_PRIORITIES } from '../../../bridge/tasks/task'
import { sentRecord } from '../sent-records'

const text = z.string()
/**
 * A missing key or a value of another type also becomes null.
 */
const textOrNone = text.nullable().catch(null)
const count = z.number()

/**
 * `id` may be null here, for cards the server hasn't kept.
 */
const sentCard = z.object({
  id: text.nullable().catch(null),
  cardType: text,
  position: z.number(),
  config: sentRecord.catch({}),
})

const stat = z.object({
  key: text,
  label: text,
  value: count,
  /** "critical" is a figure that should be 0. */
  tone: text.catch(''),
})

const listRow = z.object({
  id: text,
  name: text,
  color: textOrNone,
  folderColor: textOrNone,
  folderId: textOrNone,
  folderName: textOrNone,
  totalTaskCount: count,
  doneTaskCount: count,
  activeTaskCount: count,
  overdueTaskCount: count.catch(0),
  startedAt: textOrNone,
  endsAt: textOrNone,
  priority: z.enum(TASK_PRIORITIES).nullable().catch(null),
  owner: z.object({ id: text, name: textOrNone, email: textOrNone }).nullable().catch(null),
})

/**
 * Each part falls back by itself, so a `workload` that can't be read leaves `lists` as it is.
 */
const data = z.object({
  glanceStats: readableList(stat).nullable().catch(null),
  lists: readableList(listRow).nullable().catch(null),
  workload: z
    .object({ byStatus: z.record(text, count) })
    .nullable()
    .catch(null),
})

const readSchema = z.object({
  overview: z.union([
    z.object({ redesign: z.literal(false) }),
    z.object({
      redesign: z.literal(true),
      cards: sentCard.array(),
      layoutSaved: z.unknown().optional(),
      canCreateList: z.unknown().optional(),
      data: data.catch({ glanceStats: null, lists: null, workload: null }),
    }),
  ]),
})

export type CardConfig = Readonly<Record<string, unknown>>
/**
 * The added `id` rules out the null that the schema allows. `overviewOf` makes that true.
 */
export type OverviewCard = Readonly<z.infer<typeof sentCard>> & { readonly id: string }
/** A part is null when the server couldn't give it. */
export type OverviewData = Readonly<z.infer<typeof data>>
export type GlanceStat = Readonly<z.infer<typeof stat>>
export type OverviewListRow = Readonly<z.infer<typeof listRow>>

export type OverviewRead =
  /** The earlier Overview, which the app doesn't draw. */
  | { readonly redesign: false }
  | {
      readonly redesign: true
      readonly cards: readonly OverviewCard[]
      readonly data: OverviewData
      readonly canCreateList: boolean
    }

/** `saved`: the server has kept the cards. Before that, some have no id. Null for a body that can't be read. */
export function overviewOf(body: unknown): { readonly read: OverviewRead; readonly saved: boolean } | null {
  // `data` is undefined after a failed parse, so nothing is thrown.
  const overview = readSchema.safeParse(body).data?.overview
  if (!overview) return null
  if (!overview.redesign) return { read: { redesign: false }, saved: true }
  // A card without an id can't be named in a request's path, so it is left out.
  const cards = overview.cards.flatMap(({ id, ...card }) => (id === null ? [] : [{ ...card, id }]))
  // The flags have to be exactly true; any other value counts as false. If 3 cards came and one
  // had no id, 2 are left and `saved` is false, whatever `layoutSaved` says.
  return {
    read: { redesign: true, cards, data: overview.data, canCreateList: overview.canCreateList === true },
    saved: overview.layoutSaved === true && cards.length === overview.cards.length,
  }
}
