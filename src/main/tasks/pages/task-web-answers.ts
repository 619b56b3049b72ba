/*
 * Sets what a reply must contain before a task page gets it, with one schema per route, and says
 * which routes count as changes and which replies are cut down to one member. `relay` looks all of
 * this up by route name. A reply that fails its schema makes a read fail, but leaves a change with
 * an answer that has no body. A schema that asks for too much can therefore break a page that
 * would have worked.
 */
import { type ZodType, z } from 'zod'
import { TASK_WEB_ROUTES, type TaskWebRouteName } from '../../../bridge/tasks/task-web-routes'

// Only what the pages can't do without is checked, and everything is handed on.
const text = z.string()
/**
 * Any object passes, even an empty one, and `looseObject` keeps the keys it doesn't list. A plain
 * `z.object` would strip them, and the page would lose data without an error.
 */
const object = z.looseObject({})
const records = object.array()
const withId = z.looseObject({ id: text })
const automation = z.looseObject({ automation: object })
const runs = z.looseObject({ runs: records })
const fieldTotals = z.looseObject({ totalLists: z.number() })
const view = z.looseObject({ view: withId })
const card = z.looseObject({ card: object })
/**
 * Creating a card must give back its id, whereas `card`, used for changes, accepts any object
 * there.
 */
const newCard = z.looseObject({ card: withId })
/**
 * `redesign` decides which members are needed. With false nothing else is checked; with true the
 * cards and both flags must be there. The id of a card may be missing or null, because starting
 * cards are sent before they have one.
 */
const overview = z.looseObject({
  overview: z.discriminatedUnion('redesign', [
    z.looseObject({ redesign: z.literal(false) }),
    z.looseObject({
      redesign: z.literal(true),
      cards: z.looseObject({ id: text.nullish(), cardType: text }).array(),
      layoutSaved: z.boolean(),
      canCreateList: z.boolean(),
    }),
  ]),
})

/**
 * The `Record` covers every route name, so a new route doesn't compile until it has a schema here.
 * Deletions take `z.unknown()`, as nothing in their reply is needed.
 */
export const TASK_WEB_ANSWERS: Readonly<Record<TaskWebRouteName, ZodType>> = {
  'forms-list': z.looseObject({ forms: z.looseObject({ id: text, location: object }).array() }),
  'form-create': z.looseObject({ form: withId }),

  'automations-list': z.looseObject({ automations: records }),
  'automation-create': automation,
  'automation-read': automation,
  'automation-change': automation,
  'automation-duplicate': automation,
  'automation-delete': z.unknown(),
  'automation-runs': runs,
  'automation-location-runs': runs,
  'automation-catalog': object,
  'automation-context': z.looseObject({ timezone: text, destinations: records }),
  'automation-date-fields': z.looseObject({ totalLists: z.number(), fields: records }),
  'automation-draft': z.looseObject({ recipe: object }),
  'automation-tags-field': fieldTotals,
  'automation-tags-field-create': fieldTotals,

  'views-list': z.looseObject({ views: z.looseObject({ id: text, viewType: text }).array() }),
  'view-create': view,
  'view-change': view,
  'view-duplicate': view,
  'view-pin': view,
  'view-delete': z.unknown(),

  'workload-view': z.looseObject({
    redesign: z.boolean(),
    window: z.looseObject({ weekStart: text, weekEnd: text, today: text }),
    workload: z.looseObject({ tasks: records }).nullable(),
  }),
  'workload-capacity': object,

  'overview-space': overview,
  'overview-folder': overview,
  'overview-space-layout': overview,
  'overview-folder-layout': overview,
  'space-card-create': newCard,
  'folder-card-create': newCard,
  'space-card-change': card,
  'folder-card-change': card,
  'space-card-delete': z.unknown(),
  'folder-card-delete': z.unknown(),
  'space-card-reorder': object,
  'folder-card-reorder': object,

  'list-create': withId,
  'list-task-create': withId,
  'list-field-create': z.looseObject({ field: withId }),
  'list-sibling-fields': z.looseObject({ fields: records }),
  'table-view': z.looseObject({
    tasks: records,
    customFields: records,
    canEditByTaskId: z.record(z.string(), z.boolean()),
  }),
  'task-reorder': object,
  'task-read': z.looseObject({ task: object }),
  'task-change': object,

  'recurring-read': z.looseObject({
    recurring: z.looseObject({ workspaceTasks: records, agentSchedules: records }),
  }),
  'recurring-cadence': object,
  'agent-status': object,
}

/** The one member of the answer that the page gets. */
export const TASK_WEB_UNWRAP: { readonly [Name in TaskWebRouteName]?: string } = {
  'task-read': 'task',
  'task-change': 'task',
}

/** A draft of a rule is stored nowhere. */
export const TASK_WEB_CHANGES: ReadonlySet<TaskWebRouteName> = new Set(
  TASK_WEB_ROUTES.filter(({ name, method }) => method !== 'GET' && name !== 'automation-draft').map(({ name }) => name),
)

/**
 * Limits what a refusal may tell the page: unlisted keys are stripped, and text over its limit
 * fails the whole object.
 */
export const taskWebRefusalWordsSchema = z.object({
  message: z.string().max(500).optional(),
  field: z.string().max(100).optional(),
})
