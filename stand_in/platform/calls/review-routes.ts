/*
 * Lists the places where a caller may put to-dos and pushes the open to-dos of a call into one of
 * them. A push takes the to-dos without a review, adds a task for each and records the verdicts on
 * the call. The command switches a setting in the platform state that makes later pushes fail in
 * part.
 */
import { z } from 'zod'
import { choiceCommand } from '../choice-command'
import { json, type ProductRoute, refuse, withBody } from '../route'
import { defineStore, type PlatformState } from '../state'
import { actionIdOf, reviewOf } from './call-actions'
import { contentOf } from './call-scripts'
import { callStore } from './call-store'
import { addTodoTask, locationsOf, writableLists } from './todo-tasks'

const PUSH_OUTCOMES = ['normal', 'partial'] as const

const pushOptions = defineStore(() => ({ failsInPart: false }))

export const pushingCommand = choiceCommand({
  usage: 'pushing <outcome>',
  help: 'how a push of to-dos goes',
  choices: PUSH_OUTCOMES,
  choose(outcome, state) {
    pushOptions(state).failsInPart = outcome === 'partial'
    return `Pushing: ${outcome}`
  },
})

export function reviewRoutes(state: PlatformState): ProductRoute[] {
  const { now } = state

  return [
    {
      method: 'GET',
      path: '/api/desktop/forms/locations',
      answer: (request) => json(locationsOf(writableLists(state, request))),
    },
    {
      method: 'POST',
      path: '/api/desktop/calls/:id/push-todos',
      answer: withBody(z.object({ listId: z.string() }), (request) => {
        const call = callStore(state).named(request)
        const list = writableLists(state, request).find(({ id }) => id === request.body.listId)
        if (!call || !list) return refuse(404, 'not_found')

        // The indexes are taken before filtering, because each verdict is keyed by the to-do's
        // place in the full list.
        const raised = [...contentOf(call).todos.entries()].filter(([at]) => !reviewOf(call, 'todos', at, now()))
        // The splice also removes the last to-do from raised: of three, two become tasks and one
        // is reported as failed, without a verdict. With none open, both lists are empty.
        const failed = pushOptions(state).failsInPart ? raised.splice(-1) : []
        const verdicts = { ...call.verdicts }
        for (const [at, todo] of raised) {
          addTodoTask(state, request, call, todo, list)
          verdicts[actionIdOf(call, 'todos', at)] = 'applied'
        }
        callStore(state).change(call.id, { verdicts })
        return json({ created: raised.length, failed: failed.map(([, { text }]) => ({ title: text })) })
      }),
    },
  ]
}
