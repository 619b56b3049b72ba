/*
 * Lists the forms that belong to task lists and creates new ones as drafts. All forms share one
 * array, and what a caller gets is decided by looking up each form's list in the caller's
 * workspace. Both routes send forms through `formJson`, which gives a count instead of the
 * questions.
 */
import { randomUUID } from 'node:crypto'
import { z } from 'zod'
import { stableId } from '../../company/stable-id'
import { json, type ProductRoute, withBody } from '../../route'
import { defineStore, type PlatformState } from '../../state'
import { canSee, findPlace, TASKS, withPlace } from '../task-access'
import { taskStore } from '../task-store'

const newFormSchema = z.object({
  listId: z.string(),
  name: z.string(),
  questions: z.record(z.string(), z.unknown()).array().default([]),
})

/**
 * The schema supplies what a client may choose; the readonly fields below are set on this side.
 */
type Form = z.infer<typeof newFormSchema> & {
  readonly id: string
  readonly status: 'published' | 'draft'
  readonly responsesCount: number
  readonly publicToken: string | null
}

/**
 * The seeds all belong to the list named "Main hall", which is found by its name.
 */
const formStore = defineStore((state): Form[] => {
  const listId = taskStore(state).lists.find(({ name }) => name === 'Main hall')?.id ?? ''
  // `fields` is spread last, so a seed states only what differs: "Visitor survey" becomes a draft
  // and keeps 0 responses.
  const form = (name: string, fields: Partial<Form>): Form => ({
    id: stableId('form', name),
    listId,
    name,
    questions: [],
    status: 'published',
    responsesCount: 0,
    publicToken: null,
    ...fields,
  })
  return [
    form('Report an echo', { responsesCount: 1, publicToken: 'echo-harbour' }),
    form('Book a listening test', { responsesCount: 12 }),
    form('Visitor survey', { status: 'draft' }),
  ]
})

/** The forms whose answers become tasks. Everybody who sees the list sees its forms. */
export function formRoutes(state: PlatformState): ProductRoute[] {
  return [
    {
      method: 'GET',
      path: `${TASKS}/forms`,
      answer(caller) {
        const store = taskStore(state, caller.workspace)
        // The array isn't divided by workspace, so this filter does it: a form whose list isn't in
        // the caller's store drops out, as does one whose list the caller can't see.
        const visible = formStore(state).filter(({ listId }) => {
          const list = findPlace(store, 'list', listId)
          return list && canSee(caller, list, store)
        })
        return json({ forms: visible.map(formJson) })
      },
    },
    {
      method: 'POST',
      path: `${TASKS}/forms`,
      answer: withBody(newFormSchema, ({ body, ...caller }) =>
        withPlace(state, caller, { kind: 'list', id: body.listId, needs: 'member' }, () => {
          // The fixed fields follow the spread, so a body can't publish a form or give it a token.
          const form: Form = { ...body, id: randomUUID(), status: 'draft', responsesCount: 0, publicToken: null }
          formStore(state).push(form)
          return json({ form: formJson(form) }, 201)
        }),
      ),
    },
  ]
}

/**
 * Takes `listId` and `questions` out of the rest, so they leave only as `location` and
 * `questionsCount`.
 */
function formJson({ listId, questions, ...form }: Form) {
  return { ...form, location: { listId }, questionsCount: questions.length }
}
