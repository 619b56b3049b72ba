/*
 * Plays random but repeatable histories of an inbox page against a fake server and reports the
 * first broken rule. Each queued request takes two steps, one to be carried out and one to be
 * answered, so requests can overtake each other. A seed picks the moves, from delivering a queued
 * step to pressing a button or leaving the page. The count, answers and actions outlive a visit,
 * while the lists are made anew from the kept page.
 */
import { expect, test, vi } from 'vitest'
import { FIRST_SEED } from '../../../../tests/first-seed'
import { createAnswersStore } from '../answers/create-answers-store'
import { pageHandleOf } from '../answers/use-inbox-answers'
import { createInboxCount } from '../count/create-inbox-count'
import { listOf, rowOf } from '../inbox-fixtures'
import { createDecisions, inboxDataWithActions, keptAction } from './create-decisions'
import { createInboxLists, type KeptPending } from './create-inbox-lists'

const SCOPE = 'scope'
const HISTORIES = 300
const STEPS = 120
const DECISIONS = ['d1', 'd2', 'd3', 'd4'].map((id) => rowOf('decision', id))
const QUESTIONS = ['q1', 'q2'].map((id) => rowOf('question', id))

test('with late answers in any order, no decision reopens, the count never runs ahead, and no answer repeats', async () => {
  for (let seed = FIRST_SEED; seed < FIRST_SEED + HISTORIES; seed++) {
    expect(await faultIn(seed), `seed ${seed}`).toBeNull()
  }
})

/** A server that carries out each request at one random step and answers it at a later one. */
function fakeServer() {
  const waiting = new Set([...DECISIONS, ...QUESTIONS].map(({ id }) => id))
  const steps: (() => void)[] = []
  /** Ids whose approval the page has been told of. */
  const confirmed = new Set<string>()
  const answered: string[] = []

  const later = <Answer>(carryOut: () => Answer, onAnswer?: (answer: Answer) => void) =>
    new Promise((resolve) => {
      // The answer joins the queue only once the request has been carried out, so other moves can
      // fall in between and a list can be out of date when it arrives.
      steps.push(() => {
        const answer = carryOut()
        steps.push(() => {
          onAnswer?.(answer)
          resolve(answer)
        })
      })
    })
  const conflict = { status: 'conflict', code: 'action_not_pending_or_not_found', userMessage: null }
  const inbox = {
    list: () => later(() => listOf([...DECISIONS, ...QUESTIONS].filter(({ id }) => waiting.has(id)))),
    count: () => later(() => ({ status: 'ok', total: waiting.size, email: 0, mentions: 0 })),
    // A repeat approval gets the conflict, and its answer still marks the id as confirmed: either
    // way the page has heard that the row isn't waiting.
    approve: (id: string) =>
      later(
        () => (waiting.delete(id) ? { status: 'ok' } : conflict),
        () => confirmed.add(id),
      ),
    answerStates: () => later(() => []),
    heldAnswers: async () => [],
    holdAnswer: async () => ({ onDisk: true }),
    answerQuestion({ questionId }: { questionId: string }) {
      // The id is recorded when the page sends, not when the server carries it out, so a second
      // send counts even if it would be refused.
      const sendId = answered.push(questionId)
      return later(() => ({ sendId, result: { status: waiting.delete(questionId) ? 'ok' : 'already-answered' } }))
    },
  }
  vi.stubGlobal('vemra', { inbox })
  return { waiting, steps, confirmed, answered }
}

async function faultIn(seed: number): Promise<string | null> {
  let state = seed
  const below = (count: number) => {
    // The shift by zero makes the state unsigned, so the result stays below count. From state 1,
    // the new state is 1015568748, about 0.236 of the range, and below(12) gives 2.
    state = (Math.imul(state, 1_664_525) + 1_013_904_223) >>> 0
    return Math.floor((state / 2 ** 32) * count)
  }
  const server = fakeServer()
  const pill = createInboxCount(() => 0)
  const answers = createAnswersStore(pill)
  let kept: KeptPending | undefined
  const keep = (page: KeptPending | null) => {
    kept = page ?? undefined
  }
  const actions = createDecisions({ scope: SCOPE, pill, forgetKeptPage: () => keep(null) })

  function startVisit() {
    const lists = createInboxLists({ kept, keep, now: () => 0 })
    return { lists, stops: [lists.start(), actions.attach(lists), answers.attach(pageHandleOf(SCOPE, lists))] }
  }
  pill.setScope(SCOPE)
  for (const { id } of QUESTIONS) answers.setDraft(SCOPE, id, 'Yes')
  let visit: ReturnType<typeof startVisit> | null = startVisit()

  function rowsWithButtons() {
    const pending = visit?.lists.get().pending
    if (pending?.list.status !== 'ready') return []
    const { entries } = actions.get()
    const { rows } = inboxDataWithActions(pending.list.data, entries, pending.shownRead)
    return rows.filter((row) => row.kind === 'decision' && !keptAction(entries, row, pending.shownRead))
  }
  const deliver = () => server.steps.splice(below(server.steps.length), 1)[0]?.()
  const moves = [
    ...Array.from({ length: 7 }, () => deliver),
    () => visit?.lists.reload(),
    pill.reread,
    () => {
      const row = rowsWithButtons()[below(DECISIONS.length)]
      if (row) actions.decide(row, 'approve')
    },
    () => {
      // Two of the four possible indexes have no question, so about half of these moves send
      // nothing.
      const row = QUESTIONS[below(QUESTIONS.length * 2)]
      if (row && visit) answers.send(SCOPE, row)
    },
    () => {
      for (const stop of visit?.stops ?? []) stop()
      visit = visit ? null : startVisit()
    },
  ]

  for (let step = 0; step < STEPS; step++) {
    moves[below(moves.length)]?.()
    // Promise callbacks get eight turns to run, so that the stores can take in an answer before
    // the rules are checked.
    for (let tick = 0; tick < 8; tick++) await Promise.resolve()
    if (rowsWithButtons().some(({ id }) => server.confirmed.has(id))) return 'a decided row has buttons'
    // Too high a count is allowed and an unknown one passes as infinite, so only a total below
    // what the server still holds fails.
    if ((pill.get().counts?.total ?? Number.POSITIVE_INFINITY) < server.waiting.size) return 'the count is too low'
    if (new Set(server.answered).size < server.answered.length) return 'an answer was sent twice'
  }
  return null
}
