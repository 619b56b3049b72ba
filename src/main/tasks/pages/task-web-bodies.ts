/*
 * Defines the bodies that the task pages may send, one schema per writing route, and gives them
 * out through `taskWebBodyOf`. Most are strict objects, so an unknown key fails the request and
 * isn't quietly dropped. The parsed result is what travels on, which means that trimming here
 * changes what the server receives. Small schemas at the top are shared, so a change to one
 * reaches several routes.
 */
import { type ZodType, z } from 'zod'
import { SAVED_VIEW_TYPES, TASK_SAVED_FILTER_NAME_MAX } from '../../../bridge/tasks/saved-views'
import { STRUCTURE_NAME_MAX } from '../../../bridge/tasks/space-tree'
import { TASK_TITLE_MAX } from '../../../bridge/tasks/task-change'
import type { TaskWebRouteName, TaskWebWriteName } from '../../../bridge/tasks/task-web-routes'
import { WORKLOAD_CAPACITY_CHOICES } from '../../../bridge/tasks/workload'

const id = z.guid()
const jsonObject = z.record(z.string(), z.unknown())
/**
 * A time must state its offset: '2030-01-01T09:00:00+02:00' passes, and the same text without
 * '+02:00' fails.
 */
const moment = z.iso.datetime({ offset: true })
/**
 * Accepts `{}` and no other object, for routes where a body has nothing to say.
 */
const nothing = z.strictObject({})
const longText = z.string().max(2000).nullable().optional()
const status = z.string().min(1).max(64)
/**
 * Trimming comes before the length checks, so '   ' becomes '' and fails `min(1)`, while ' Visits
 * ' is sent as 'Visits'.
 */
const formName = z.string().trim().min(1).max(STRUCTURE_NAME_MAX)
const title = z.string().trim().min(1).max(TASK_TITLE_MAX)

/**
 * A plain object and not a schema, so that it can be spread into several strict objects. All three
 * ids are optional here; where exactly one is needed, `isOnePlace` has to be added as a
 * refinement.
 */
const place = { spaceId: id.optional(), folderId: id.optional(), listId: id.optional() }
/**
 * Counts the ids that are present. A space with a list gives 2 and fails, no id gives 0 and fails,
 * and a list alone gives 1 and passes. `automation-change` doesn't use it, so a change may leave
 * the place out.
 */
const isOnePlace = ({ spaceId, folderId, listId }: { spaceId?: string; folderId?: string; listId?: string }) =>
  [spaceId, folderId, listId].filter((placeId) => placeId !== undefined).length === 1
const automationName = z.string().min(1).max(120).nullable().optional()

const viewName = z.string().trim().min(1).max(TASK_SAVED_FILTER_NAME_MAX)
/**
 * Shared by creating and changing a view. Every member is optional, and `sort` may also be null,
 * which is sent on as null and is not the same as leaving it out.
 */
const viewSettings = {
  filters: z.record(z.string().max(64), z.union([z.string(), z.string().array()])).optional(),
  sort: jsonObject.nullable().optional(),
  columns: z.string().array().max(200).optional(),
}

const cardCreate = z.strictObject({ cardType: z.string().min(1).max(64), config: jsonObject.optional() })
const cardChange = z.strictObject({ config: jsonObject })
/**
 * Neither neighbour is required, so `{}` passes as well.
 */
const cardReorder = z.strictObject({ beforeId: id.optional(), afterId: id.optional() })

/** The web app's own guards, which the product API doesn't take. */
const without = (keys: readonly string[], schema: ZodType) =>
  z.preprocess((body) => {
    // The keys have to go before the strict schema runs, since it would refuse them. `{ name: '
    // Size ', type: 'text', nameUniqueIgnoringCase: true }` thus ends as `{ name: 'Size', type:
    // 'text' }`. A body that isn't an object, such as `[]`, becomes undefined here and is then
    // refused by the schema.
    const members = jsonObject.safeParse(body).data
    return members && Object.fromEntries(Object.entries(members).filter(([key]) => !keys.includes(key)))
  }, schema)

/** Null for a write that sends no body. */
const TASK_WEB_BODIES: { readonly [Name in TaskWebWriteName]: ZodType | null } = {
  'form-create': z.strictObject({
    listId: id,
    name: formName,
    description: longText,
    icon: longText,
    questions: jsonObject.array().max(200).optional(),
  }),

  'automation-create': z
    .strictObject({ ...place, name: automationName, recipe: jsonObject, enabled: z.boolean().optional() })
    .refine(isOnePlace, 'Exactly one place'),
  'automation-change': z.strictObject({
    ...place,
    name: automationName,
    recipe: jsonObject.optional(),
    enabled: z.boolean().optional(),
  }),
  'automation-duplicate': nothing,
  'automation-draft': z.strictObject({
    prompt: z.string().min(1).max(4000),
    location: z.strictObject({ type: z.enum(['list', 'folder', 'space']), id }),
  }),
  'automation-tags-field-create': z.strictObject(place).refine(isOnePlace, 'Exactly one place'),

  'view-create': z.strictObject({ name: viewName, viewType: z.enum(SAVED_VIEW_TYPES), ...viewSettings }),
  'view-change': z.strictObject({ name: viewName.optional(), ...viewSettings }),
  'view-duplicate': nothing,
  'view-pin': z.strictObject({ pinned: z.boolean().optional() }),

  'workload-capacity': z.strictObject({ userId: id, weeklyHours: z.literal(WORKLOAD_CAPACITY_CHOICES) }),
  'recurring-cadence': z.strictObject({ cadence: z.enum(['minutes', 'hourly', 'daily', 'weekly', 'monthly']) }),
  'agent-status': z.strictObject({ action: z.enum(['pause', 'resume']) }),

  'overview-space-layout': null,
  'overview-folder-layout': null,
  'space-card-create': cardCreate,
  'folder-card-create': cardCreate,
  'space-card-change': cardChange,
  'folder-card-change': cardChange,
  'space-card-reorder': cardReorder,
  'folder-card-reorder': cardReorder,

  'list-create': z.strictObject({
    name: formName,
    agencyClientId: id.nullable().optional(),
    spaceId: id.nullable().optional(),
  }),
  'list-task-create': z.strictObject({
    title,
    status: status.optional(),
    assignToMe: z.boolean().optional(),
    plannedStartAt: moment.optional(),
    dueDate: moment.optional(),
  }),
  'list-field-create': without(
    ['nameUniqueIgnoringCase'],
    z.strictObject({
      name: z.string().trim().min(1).max(120),
      type: z.string().min(1).max(32),
      config: jsonObject.optional(),
    }),
  ),
  'task-reorder': z.strictObject({
    listId: id,
    status: status.optional(),
    beforeId: id.optional(),
    afterId: id.optional(),
    placement: z.literal('flat').optional(),
    aboveId: id.optional(),
    belowId: id.optional(),
  }),
  'task-change': without(
    ['expect', 'origin'],
    z
      .strictObject({
        status,
        priority: z.string().min(1).max(32),
        assigneeUserId: id.nullable(),
        assigneeAgentId: id.nullable(),
        dueDate: moment.nullable(),
        plannedStartAt: moment.nullable(),
        timeEstimateMs: z.int().min(0).nullable(),
        title,
        customFieldsPatch: z.record(id, z.unknown()),
      })
      .partial(),
  ),
}

/** The pages send these without a body. */
const OPTIONAL: readonly TaskWebRouteName[] = ['view-duplicate', 'view-pin']

/** Null for a route that takes no body. */
export function taskWebBodyOf(route: TaskWebRouteName) {
  // The wider type allows a lookup by any route name. A route that only reads has no entry and
  // gives undefined.
  const schemas: { readonly [Name in TaskWebRouteName]?: ZodType | null } = TASK_WEB_BODIES
  const schema = schemas[route]
  // Undefined and null both end as null, and `checkedCall` then refuses a body. `form-create`
  // gives `isRequired` true; `view-pin` gives false, so it may come with or without one.
  return schema ? { schema, isRequired: !OPTIONAL.includes(route) } : null
}
