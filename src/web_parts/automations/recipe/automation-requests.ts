// The requests of the automation pages. Each rejects with a sentence that can be shown as it is.
import { z } from 'zod'
import { readableList } from '../../../bridge/readable-list'
import { holdUntilSent } from '../../../renderer/shared/unsent/unsent-work'
import {
  describeFailure,
  describeWriteFailure,
  failureReason,
  reportFailure,
} from '../../runtime/failures/describe-failure'
import { mayBeDone } from '../../runtime/failures/describe-write-outcome'
import { RequestFailure } from '../../runtime/failures/request-failure'
import { sendJson } from '../../runtime/relay/request-ok'
import type { Choice } from '../catalogue/automation-fields'
import {
  type AutomationLocation,
  type AutomationRecipe,
  type AutomationRule,
  automationRuleSchema,
  draftLocation,
  locationQuery,
  onePlaceOf,
  recipeSchema,
} from './recipe'

const RULES = '/api/task-automations'
/**
 * The last resort, for a refusal without any text and for a thrown value that isn't an `Error`.
 */
const REQUEST_FAILED = 'Automation request failed'

/**
 * Both fields may be missing, since `errorMessage` copes with neither being there.
 */
const errorBodySchema = z.object({ message: z.string().optional(), error: z.string().optional() })

/** A rejection's message is for the person. Its cause is what happened. */
type Words = {
  /** Names the request in the log. */
  readonly context: string
  /** Stands before the reason, where the server gives no sentence of its own. */
  readonly failed: string
  /** For a write without an answer. */
  readonly maybe?: string
}

/**
 * Without a method the request is a GET. A missing `workspaceId` is passed on as undefined.
 */
type Sent = { readonly method?: string; readonly body?: object; readonly workspaceId?: string }

/**
 * Sends one request and resolves with its JSON, still unchecked, which callers put through a
 * schema. Failures come in two kinds: no response at all, worded by the describe functions, and a
 * response with an error status, worded by `errorMessage`. Both end as an `Error` whose message
 * can be shown and whose cause is the original failure.
 */
async function request(path: string, { method = 'GET', body, workspaceId }: Sent, words: Words): Promise<unknown> {
  // The promise is made once and awaited inside the `try`, with or without the hold, so its
  // rejection is caught there and nothing is sent twice.
  const asking = sendJson(method, path, body, workspaceId)
  let response: Response
  try {
    // `maybe` does more than supply a sentence: it also marks the request as one to be held until
    // sent. A new write that leaves it out gets neither the hold nor the wording for an open
    // outcome.
    response = await (words.maybe ? holdUntilSent(asking) : asking)
  } catch (cause) {
    const { failed, maybe, context } = words
    const message = maybe
      ? describeWriteFailure(failed, maybe, cause, { context })
      : describeFailure(failed, cause, { context })
    // The cause must stay attached, because `isOutcomeOpen` judges by it. Without it the rule menu
    // couldn't tell that a write may have arrived and that the list needs to be read again.
    throw new Error(message, { cause })
  }
  if (!response.ok) {
    // The failure is built from the response first, because `errorMessage` looks for the server's
    // sentence in its body.
    const cause = await RequestFailure.fromResponse(response)
    reportFailure(cause, words)
    throw new Error(errorMessage(cause, words.failed), { cause })
  }
  // A body that isn't JSON, such as the empty one that a deletion may answer with, becomes null
  // and doesn't turn a successful write into a failure. Callers that need content then fail in
  // `read` with their own sentence.
  return response.json().catch(() => null)
}

/** The server's own sentence. A code, such as "not_allowed", is none: then the status gives the reason. */
function errorMessage(failure: RequestFailure, failed: string): string {
  // A body of another shape leaves `data` undefined, and the empty object stands in for it.
  const { message, error } = errorBodySchema.safeParse(failure.body).data ?? {}
  // With `||`, an empty `message` also gives way to `error`.
  const text = message || error
  if (!text) return REQUEST_FAILED
  // White space inside the trimmed text is the test for a sentence. "List not found" is shown as
  // it is, while "not_allowed" gives "Couldn't save the automation." followed by the reason. A
  // single word such as "Forbidden" counts as a code too.
  return /\s/.test(text.trim()) ? text : `${failed} ${failureReason(failure)}`
}

export const messageOf = (error: unknown) => (error instanceof Error ? error.message : REQUEST_FAILED)

/** No answer came to a write that may have arrived: read again at once. */
export function isOutcomeOpen(error: unknown): boolean {
  // Looks at the cause that `request` attached, not at the message. Errors thrown by `read` have
  // no cause.
  return mayBeDone(error instanceof Error ? error.cause : null)
}

/**
 * Checks an answer against its schema and throws the given sentence in place of Zod's own error,
 * which isn't meant for display.
 */
function read<Answer>(schema: z.ZodType<Answer>, body: unknown, unreadable: string): Answer {
  const answer = schema.safeParse(body)
  if (answer.success) return answer.data
  throw new Error(unreadable)
}

export async function listAutomations(
  location: AutomationLocation,
  workspaceId?: string,
): Promise<readonly AutomationRule[]> {
  const words = { context: 'automations.list', failed: "Couldn't load the automations." }
  const body = await request(`${RULES}?${locationQuery(location)}`, { workspaceId }, words)
  return read(z.object({ automations: readableList(automationRuleSchema) }), body, words.failed).automations
}

/** Null for an answer without a readable rule. The change was made all the same. */
const savedRule = (body: unknown) =>
  z.object({ automation: automationRuleSchema }).safeParse(body).data?.automation ?? null

export async function createAutomation(
  location: AutomationLocation,
  name: string | null,
  recipe: AutomationRecipe,
  workspaceId: string,
): Promise<AutomationRule | null> {
  // The name is sent even when it is null, and the keys of the place lie beside it at the top
  // level.
  const body = { ...onePlaceOf(location), name, recipe }
  return savedRule(
    await request(
      RULES,
      { method: 'POST', body, workspaceId },
      {
        context: 'automations.create',
        failed: "Couldn't create the automation.",
        maybe: 'No answer came. The automation may have been created: check the list before you save it again.',
      },
    ),
  )
}

/**
 * A missing key leaves that part of the rule out of the request, while a `name` of null is sent as
 * null. The two must not be mixed up.
 */
export type AutomationChange = {
  readonly name?: string | null
  readonly recipe?: AutomationRecipe
  readonly enabled?: boolean
  readonly place?: AutomationLocation
}

/** Sends only what is given. */
export async function updateAutomation(
  ruleId: string,
  { place, ...change }: AutomationChange,
  workspaceId: string,
): Promise<AutomationRule | null> {
  // The place is flattened into the body, so no `place` key is sent. A change of `{ enabled: false
  // }` gives just that body, since spreading an undefined place adds nothing.
  const body = { ...change, ...(place && onePlaceOf(place)) }
  return savedRule(
    await request(
      rulePath(ruleId),
      { method: 'PATCH', body, workspaceId },
      {
        context: 'automations.update',
        failed: place ? "Couldn't move the automation." : "Couldn't save the automation.",
        maybe: `No answer came. The automation may have been ${place ? 'moved' : 'changed'}.`,
      },
    ),
  )
}

/**
 * The answer's body is ignored: resolving means that the server reported success.
 */
export async function deleteAutomation(ruleId: string, workspaceId: string): Promise<void> {
  await request(
    rulePath(ruleId),
    { method: 'DELETE', workspaceId },
    {
      context: 'automations.delete',
      failed: "Couldn't delete the automation.",
      maybe: 'No answer came. The automation may have been deleted.',
    },
  )
}

/**
 * Rejects on an answer without a readable rule, where creating and updating give null, so whoever
 * awaits it can count on having the copy. The server has accepted the request by then.
 */
export async function duplicateAutomation(ruleId: string, workspaceId: string): Promise<AutomationRule> {
  const body = await request(
    `${rulePath(ruleId)}/duplicate`,
    { method: 'POST', body: {}, workspaceId },
    {
      context: 'automations.duplicate',
      failed: "Couldn't duplicate the automation.",
      maybe: 'No answer came. The automation may have been duplicated.',
    },
  )
  return read(z.object({ automation: automationRuleSchema }), body, 'Automation duplicate response was invalid')
    .automation
}

/**
 * A POST without a `maybe` sentence, so `request` treats it like a read: it isn't held, and a lost
 * answer gets the plain failure wording.
 */
export async function generateAutomationDraft(location: AutomationLocation, prompt: string): Promise<AutomationRecipe> {
  const words = { context: 'automations.draft', failed: "Couldn't write a draft." }
  const sent = { method: 'POST', body: { prompt, location: draftLocation(location) } }
  const body = await request(`${RULES}/draft`, sent, words)
  // A strict object refuses an answer with any key beside `recipe`, where the plain objects in the
  // other schemas here drop unknown keys.
  return read(z.strictObject({ recipe: recipeSchema }), body, 'Automation draft response was invalid').recipe
}

/**
 * Only `totalLists` is required. A missing or malformed `missingLists` counts as 0 and `blocking`
 * as false, so neither makes the whole status unreadable.
 */
const tagsFieldSchema = z.object({
  totalLists: z.number(),
  missingLists: z.number().catch(0),
  blocking: z.boolean().catch(false),
})
export type TagsFieldStatus = Readonly<z.infer<typeof tagsFieldSchema>>

export async function fetchTagsFieldStatus(location: AutomationLocation): Promise<TagsFieldStatus> {
  const words = { context: 'automations.tags_field', failed: "Couldn't check for a Tags field." }
  return read(tagsFieldSchema, await request(`${RULES}/tags-field?${locationQuery(location)}`, {}, words), words.failed)
}

/**
 * Answers in the same shape as `fetchTagsFieldStatus`, so the result can replace a status that was
 * read earlier.
 */
export async function createTagsFieldForScope(location: AutomationLocation): Promise<TagsFieldStatus> {
  const sent = { method: 'POST', body: onePlaceOf(location) }
  const body = await request(`${RULES}/tags-field`, sent, {
    context: 'automations.tags_field_create',
    failed: "Couldn't create the Tags field.",
    maybe: 'No answer came. The Tags field may have been created.',
  })
  return read(tagsFieldSchema, body, 'Tags field provision response was invalid')
}

/**
 * `z.guid()` accepts any id of the 8-4-4-4-12 hex form, where `z.uuid()` would also check the
 * version and variant digits.
 */
const dateFieldsSchema = z.object({ fields: readableList(z.object({ id: z.guid(), name: z.string() })) })
export type DateFields = z.infer<typeof dateFieldsSchema>['fields']

export async function fetchDateFields(location: AutomationLocation): Promise<DateFields> {
  const words = { context: 'automations.date_fields', failed: "Couldn't load the date fields." }
  const body = await request(`${RULES}/date-fields?${locationQuery(location)}`, {}, words)
  return read(dateFieldsSchema, body, words.failed).fields
}

/** The statuses of the lists in a place, each once. */
export async function fetchStatuses(location: AutomationLocation): Promise<readonly Choice[]> {
  // This one asks the `vemra` object and not the server route, so its failure is a status to be
  // checked, and the error thrown for it has no cause.
  const answer = await vemra.tasks.addableLists()
  if (answer.status !== 'ok') throw new Error("Couldn't load the statuses.")
  const { id } = draftLocation(location)
  // The id is compared with the space, the folder and the list at once, so the kind of place
  // needn't be known. A space's id matches all its lists, a list's id just that list, and an id
  // found nowhere leads to an empty result.
  const lists = answer.spaces.flatMap((space) =>
    space.folders.flatMap((folder) => folder.lists.filter((list) => [space.id, folder.id, list.id].includes(id))),
  )
  const labels = new Map(lists.flatMap(({ statuses }) => statuses.map(({ key, label }) => [key, label])))
  return Array.from(labels, ([value, label]) => ({ value, label }))
}

/**
 * An id of the wrong type becomes null, so a destination isn't refused for a parent id that can't
 * be read.
 */
const placeId = z.string().nullish().catch(null)
const destinationSchema = z.object({
  kind: z.enum(['spaceId', 'folderId', 'listId']),
  id: z.guid(),
  label: z.string(),
  spaceId: placeId,
  folderId: placeId,
  listId: placeId,
  /** A space that holds no rules, and only leads to its folders and lists. */
  navigationOnly: z.boolean().catch(false),
  /** Stands for no real folder: its lists lie directly in the space. */
  syntheticFolderless: z.boolean().catch(false),
})
export type AutomationDestination = Readonly<z.infer<typeof destinationSchema>>

/**
 * The time zone and the destinations must be readable, or the whole context is rejected.
 * Unreadable agents only become an empty list, which leaves the places usable. An agent without
 * the two flags counts as allowed to do both.
 */
const contextSchema = z.object({
  timezone: z.string(),
  destinations: readableList(destinationSchema),
  agents: readableList(
    z.object({
      id: z.string().min(1),
      name: z.string(),
      /** Whether a rule may start it, and give it tasks. */
      canDispatch: z.boolean().catch(true),
      canAssign: z.boolean().catch(true),
    }),
  ).catch([]),
})
export type AutomationContext = Readonly<z.infer<typeof contextSchema>>
export type AutomationAgent = AutomationContext['agents'][number]

export async function fetchAutomationContext(): Promise<AutomationContext> {
  const words = { context: 'automations.context', failed: "Couldn't load the places and agents." }
  return read(contextSchema, await request(`${RULES}/context`, {}, words), words.failed)
}

const texts = z.string().nullish().catch(null)
/**
 * A run needs only its `id` and `outcome`. Other parts fall back one by one: an unreadable trigger
 * becomes null while the effects beside it stay, and a task whose id isn't a GUID becomes null
 * without losing the run.
 */
const runSchema = z.object({
  id: z.string(),
  ruleId: texts,
  outcome: z.string(),
  error: texts,
  skipReason: texts,
  details: z
    .object({
      trigger: z.object({ kind: z.string(), value: texts, from: texts, to: texts, field: texts }).nullish().catch(null),
      effects: readableList(z.object({ label: z.string(), to: texts })).catch([]),
    })
    .nullish()
    .catch(null),
  startedAt: z.string().catch(''),
  /** Null for a run on no task, or on one that the person may not see. */
  task: z
    .object({
      id: z.guid(),
      title: z.string(),
      listId: z.guid().nullish().catch(null),
      spaceId: z.guid().nullish().catch(null),
    })
    .nullish()
    .catch(null),
})
export type AutomationRun = Readonly<z.infer<typeof runSchema>>

export async function listAutomationRuns(location: AutomationLocation): Promise<readonly AutomationRun[]> {
  const words = { context: 'automations.runs', failed: "Couldn't load the activity." }
  const body = await request(`${RULES}/runs?${locationQuery(location)}`, {}, words)
  return read(z.object({ runs: readableList(runSchema) }), body, words.failed).runs
}

/**
 * Encoding keeps an id within one path segment: "a/b" becomes "a%2Fb". The functions above may use
 * this constant because they run only after the module has been evaluated.
 */
const rulePath = (ruleId: string) => `${RULES}/${encodeURIComponent(ruleId)}`
