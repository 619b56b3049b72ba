/**
 * Drafts a recipe by looking for fixed words in a prompt, with no model behind it; a prompt
 * without them gives null.
 */
const step = (key: string, params: object) => ({ key, params })

/** What an agent would write, by the words in the request. */
const DRAFTS = [
  {
    words: /\bevery monday\b/i,
    recipe: {
      trigger: step('every', { cadence: 'weekly', weekday: 1, hour: 9, minute: 0 }),
      actions: [step('create_task', { name: 'Plan the week' })],
    },
  },
  {
    words: /\bcomment/i,
    recipe: {
      trigger: step('comment_added', {}),
      conditions: [step('status', { operator: 'is_any_of', status: 'done' })],
      actions: [step('update_status', { status: 'in_progress' })],
    },
  },
  {
    words: /\bdone\b/i,
    recipe: {
      trigger: step('status_changed', { from: 'any', to: 'done' }),
      actions: [step('update_priority', { priority: 'low' })],
    },
  },
]

export const DRAFT_REFUSED =
  'I can write automations for work that is done, for comments, and for every Monday. Try “When a task is done, lower its priority”.'

/**
 * The first match wins, so "Every Monday, comment on what is done" gives the weekly task.
 * "Comments" and "commented" match too, whereas "done" must be a whole word.
 */
export const draftFor = (prompt: string) => DRAFTS.find(({ words }) => words.test(prompt))?.recipe ?? null
