/*
 * Checks the card readers from outside, through readToolCard, the stream watcher and
 * savedCardAnswers. Tables of cases pin which calls give a card and which give null, and a last
 * test feeds randomly damaged input to the readers, where the only demand is that nothing throws.
 * Valid input comes from shared seeds, so a case changes just the field it is about.
 */
import { expect, test } from 'vitest'
import {
  DECKS_CHOICE_STEP,
  PROPOSAL_SEEDS,
  REFUSAL_STEP,
} from '../../../../stand_in/platform/chat/cards/proposal-seeds'
import { askStep, LINK_STEP, QUESTION_SEEDS } from '../../../../stand_in/platform/chat/cards/question-seeds'
import { FIRST_SEED } from '../../../../tests/first-seed'
import { seededRandom } from '../../../../tests/seeded-random'
import { slackRequest } from '../../../bridge/chat/slack-request'
import type { SavedMessage } from '../../backend/streams/to-ask-rows'
import { approvalFor } from '../actions/action-requests'
import { readProposalBody } from '../actions/read-proposal-body'
import { cardLink } from './card-input'
import { CARD_ARGUMENTS_MAX_LENGTH, createCardWatcher } from './create-card-watcher'
import { savedCardAnswers } from './read-ask-card'
import { readToolCard } from './read-tool-card'

/**
 * Arguments and result are unknown so that the last test can put damaged values in their place.
 */
type Call = { readonly tool: string; readonly args?: unknown; readonly result: unknown }

const link = (href: string) => cardLink(href, 'https://app.example.com')
/**
 * JSON.stringify gives undefined, not a text, for an undefined value, so a case without arguments
 * also tests a missing argumentsJson.
 */
const cardOf = ({ tool, args, result }: Call) =>
  readToolCard({
    id: 'c',
    name: tool,
    argumentsJson: JSON.stringify(args),
    result: JSON.stringify(result),
    answer: null,
    link,
  })

const yesNo = QUESTION_SEEDS['yes or no']
const oneChoice = QUESTION_SEEDS['one choice']
const several = QUESTION_SEEDS['several choices']

// Each row breaks one rule. The first works because the seed already allows Later, as the next
// test shows. The two addresses pass the schema and are turned down only by link, and the
// clientOption row is turned down by bodyOf.
test.each([
  { ...yesNo, allowSkip: true },
  { ...yesNo, colour: 'red' },
  { ...yesNo, interviewStep: null },
  { ...yesNo, noLink: { href: '//elsewhere.example.com' } },
  { ...yesNo, noLink: { href: 'javascript:alert(1)' } },
  { ...oneChoice, clientOption: true },
  { ...oneChoice, options: [{ label: 'A' }] },
  { ...oneChoice, options: [{ label: 'A' }, { label: 'A' }] },
  { ...several, selected: ['Roof'] },
  { ...several, selected: ['Stage', 'Foyer'], maxSelect: 1 },
  { ...several, otherLabel: 'Stage' },
])('question %# is left to the web app', (args) => {
  expect(cardOf(askStep(args))).toBeNull()
})

test('the card that the server settled wins over the arguments', () => {
  // The arguments hold a question of another kind, so a noLink in the body proves which of the two
  // was read. The relative address also shows that links resolve against the app's origin.
  const result = { ok: true, status: 'shown', card: { ...yesNo, noLink: { href: '/settings' } } }
  expect(cardOf({ tool: 'ask_card', args: several, result })).toMatchObject({
    dismissal: 'later',
    body: { noLink: 'https://app.example.com/settings' },
  })
})

test.each([
  ['propose_issue', { ok: true, actionId: 'a', summary: 'Sum' }, { state: 'staged', title: 'Sum', label: 'New Task' }],
  ['propose_issue', { ok: true, actionId: 'a', summary: 'Sum', appliedForYou: true }, { title: 'Own' }],
  ['propose_issue', { error: 'for the model' }, { state: 'refused', title: 'Own', error: null }],
  ['propose_sync_all', { ok: false, message: 'No' }, { title: 'Propose sync all', label: 'Proposal', error: 'No' }],
  ['propose_slide_deck', { ...DECKS_CHOICE_STEP.result, question: 'Which?\nWait.' }, { decks: { question: 'Which?' } }],
  ['propose_issue', { ok: true }, null],
  ['propose_issue', { error: {} }, null],
  ['propose_issue', { ok: false, reason: 'needs_list' }, null],
  ['propose_csv_import', { ok: false }, null],
  ['propose_bind_client_accounts', { ok: false }, null],
  ['propose_', { ok: false }, null],
  ['constructor', { ok: false }, null],
])('%s with the result %j', (tool, result, card) => {
  // Both sides are wrapped in an object so that a null card can be compared by the same call. The
  // match is partial: a row names only the fields it cares about.
  expect({ card: cardOf({ tool, args: { title: 'Own' }, result }) }).toMatchObject({ card })
})

// The second title alone is as long as the limit, and the JSON around it adds 12 characters, so
// the joined arguments exceed it. No card comes then, not even the staged one from the short
// result.
test.each([
  ['Short', ['pending', 'staged']],
  ['x'.repeat(CARD_ARGUMENTS_MAX_LENGTH), []],
])('the watcher gives a proposal twice, unless its arguments are too long (%#)', (title, states) => {
  const toolCallId = 'c'
  // One watcher takes all the events in order and has to keep state between them. The arguments
  // are cut in the middle of a JSON string, so neither piece can be parsed alone.
  const pieces = (
    [
      { type: 'TOOL_CALL_START', toolCallId, toolCallName: 'propose_issue' },
      { type: 'TOOL_CALL_ARGS', toolCallId, delta: '{"title":"' },
      { type: 'TOOL_CALL_ARGS', toolCallId, delta: `${title}"}` },
      { type: 'TOOL_CALL_END', toolCallId },
      { type: 'TOOL_CALL_RESULT', toolCallId, content: '{"ok":true,"actionId":"a"}' },
    ] as const
  ).flatMap(createCardWatcher(link))
  // Arrays must match in length here, so an empty list of states demands that no card came at all.
  expect(pieces).toMatchObject(states.map((state) => ({ card: { state, title } })))
})

test('a marked message answers its own card, a typed one all that wait, and a request to Slack none', () => {
  const asked = (id: string, status = 'awaiting_answer') => [
    { role: 'agent', toolCalls: [{ id, name: 'ask_card' }] },
    { role: 'tool', toolCallId: id, content: JSON.stringify({ ok: true, status }) },
  ]
  const marked = (toolCallId: string, content: string) => ({
    role: 'user',
    content,
    metadata: { cardAnswer: { toolCallId } },
  })
  // After the three questions a and b wait, while c was only shown. 'Yes' answers b, 'Again' finds
  // b already closed, the Slack request closes nothing, and the last message, which has no
  // content, answers a with ''.
  const messages = [
    ...asked('a'),
    ...asked('b'),
    ...asked('c', 'shown'),
    marked('b', 'Yes'),
    marked('b', 'Again'),
    { role: 'user', content: slackRequest('#tenders', 'Hello') },
    { role: 'user' },
  ]
  // Fills in the fields that the type demands and these cases don't use.
  const saved = messages.map((message): SavedMessage => ({ id: '', createdAt: '', ...message }))
  expect(Object.fromEntries(savedCardAnswers(saved))).toEqual({ a: '', b: 'Yes' })
})

test('no mangled call or payload makes a reader throw', () => {
  // Mixes wrong types with names that objects inherit, an object whose toString is not a function,
  // and long runs of signs.
  const ODD: unknown[] = [
    null,
    undefined,
    '',
    'constructor',
    '__proto__',
    -1,
    1.5,
    true,
    [],
    [null],
    {},
    { toString: 1 },
    '0000-00-00',
    '<@'.repeat(2_000),
    `a@${'.'.repeat(4_000)}@`,
  ]
  const calls: Call[] = [...Object.values(QUESTION_SEEDS).map(askStep), LINK_STEP, REFUSAL_STEP, DECKS_CHOICE_STEP]
  // The generator is made anew for each seed, so the seed in a failure message is enough to repeat
  // that run.
  for (let seed = FIRST_SEED; seed < FIRST_SEED + 300; seed += 1) {
    const random = seededRandom(seed)
    const mangle = (value: unknown): unknown => {
      // Tested before going deeper, so a whole branch, or the root itself, can be replaced. A draw
      // of 0.5 picks index 7 of the 15 values, which is true.
      if (random() < 0.12) return ODD[Math.floor(random() * ODD.length)]
      if (Array.isArray(value)) return value.map(mangle)
      if (typeof value !== 'object' || value === null) return value
      // Keys stay as they are; only values are damaged.
      return Object.fromEntries(Object.entries(value).map(([key, inner]) => [key, mangle(inner)]))
    }
    expect(() => {
      for (const { tool, args, result } of calls) cardOf({ tool, args: mangle(args), result: mangle(result) })
      for (const { actionType, payload } of Object.values(PROPOSAL_SEEDS)) {
        readProposalBody({ actionType, payload: mangle(payload), rationale: null, importUndoEnabled: false })
        approvalFor(actionType, mangle(payload))
      }
    }, `SEED=${seed}`).not.toThrow()
  }
})
