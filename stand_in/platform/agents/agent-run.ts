import { randomUUID } from 'node:crypto'
import { setTimeout as wait } from 'node:timers/promises'
import { choiceCommand } from '../choice-command'
import { type Answer, refuse } from '../route'
import { defineStore, type PlatformState } from '../state'

const OUTCOMES = ['normal', 'break', 'silent', 'fail', 'no-credits'] as const
type Outcome = (typeof OUTCOMES)[number]

const WORD_MS = 25
/** A tool takes as long as this many words. */
const TOOL_WORDS = 20
const SILENCE_POLL_MS = 50
const ARGUMENT_SLICE = /.{1,40}/gsu

/** What an agent will do in one run. */
export type AgentScript = {
  readonly agentId?: string
  readonly steps: readonly (TextStep | AnswerTool)[]
  readonly nextSteps?: readonly string[]
}
type TextStep = { readonly text: string }
/** `args` and `result` travel as JSON. */
type AnswerTool = { readonly tool: string; readonly args?: object; readonly result: unknown }

/** A message of a thread, as the messages routes send it. */
export type ThreadMessage = {
  readonly id: string
  readonly role: 'user' | 'agent' | 'tool'
  readonly createdAt: string
  content: string | null
  metadata?: Readonly<Record<string, unknown>>
  readonly createdByUserId?: string
  readonly attachments?: readonly object[]
  readonly toolCalls?: readonly { readonly id: string; readonly name: string; readonly arguments_json: string }[]
  readonly toolCallId?: string
}
type NewMessage = Omit<ThreadMessage, 'id' | 'createdAt'>

type Run = {
  /** The thread. The question is added at once, the answer when it ends or is stopped. */
  readonly messages: ThreadMessage[]
  readonly question: Omit<NewMessage, 'role'>
  readonly script: AgentScript
}

type Runs = {
  /** How the next answers go. */
  outcome: Outcome
  /** Set by a test or a benchmark, it replaces the script of every run. */
  script: AgentScript | null
  /** How many answers still have a listener. */
  running: number
}

export const agentRuns = defineStore((): Runs => ({ outcome: 'normal', script: null, running: 0 }))

export const answersCommand = choiceCommand({
  usage: 'answers <outcome>',
  help: "how agents' answers go from now on",
  choices: OUTCOMES,
  choose(outcome, state) {
    agentRuns(state).outcome = outcome
    return `Answers: ${outcome}`
  },
})

/** Saves a question in its thread and streams the agent's answer to it. Asking about a call and chat both end here. */
export function agentRun(state: PlatformState, run: Run): Answer {
  const { outcome, script } = agentRuns(state)
  if (outcome === 'no-credits') {
    return refuse(402, 'out_of_credits', { message: 'Your workspace has used up its credits for this month.' })
  }
  return {
    status: 200,
    headers: { 'content-type': 'text/event-stream' },
    body: frames(state, { ...run, script: script ?? run.script }, outcome),
  }
}

async function* frames(state: PlatformState, { messages, question, script }: Run, outcome: Outcome) {
  const asked = newMessage(state, { role: 'user', ...question })
  messages.push(asked)
  const answer: ThreadMessage[] = []
  // Right after its question: by the time a stop is noticed, the next question may be there.
  const saveAnswer = () => messages.splice(messages.indexOf(asked) + 1, 0, ...answer.splice(0))

  agentRuns(state).running += 1
  try {
    yield frame({ type: 'RUN_STARTED' })
    for await (const event of stepEvents(state, script, answer, outcome !== 'normal')) yield frame(event)
    // An empty chunk sends no bytes, but lets the server notice that the client has left.
    while (outcome === 'silent') yield await wait(SILENCE_POLL_MS, '')

    if (outcome === 'normal') {
      const nextStepSuggestions = { items: (script.nextSteps ?? []).map((label) => ({ label, prompt: label })) }
      const lastText = answer.findLast(({ role, content }) => role === 'agent' && content)
      if (lastText) lastText.metadata = { ...lastText.metadata, nextStepSuggestions }
      saveAnswer()
      yield frame({ type: 'RUN_FINISHED' })
      yield frame({ type: 'CUSTOM', name: 'next_step_suggestions', value: nextStepSuggestions })
    } else {
      answer.length = 0 // A failed turn keeps only its question.
      asked.metadata = { ...asked.metadata, turnFailed: true }
      if (outcome === 'fail')
        yield frame({ type: 'RUN_ERROR', message: 'The model is overloaded. Try again in a moment.' })
    }
  } finally {
    saveAnswer() // What was said before a stop.
    agentRuns(state).running -= 1
  }
}

/** Plays the script, and adds to `answer` what has been sent. `isCutShort` ends it halfway through the first text. */
async function* stepEvents(state: PlatformState, script: AgentScript, answer: ThreadMessage[], isCutShort: boolean) {
  const wordMs = state.options.wordMs ?? WORD_MS
  const metadata = { agentId: script.agentId }
  for (const step of script.steps) {
    if ('tool' in step) {
      const call = { id: randomUUID(), name: step.tool, arguments_json: JSON.stringify(step.args ?? {}) }
      const { id: toolCallId } = call
      const content = JSON.stringify(step.result)
      yield { type: 'TOOL_CALL_START', toolCallId, toolCallName: call.name }
      for (const delta of call.arguments_json.match(ARGUMENT_SLICE) ?? [])
        yield { type: 'TOOL_CALL_ARGS', toolCallId, delta }
      yield { type: 'TOOL_CALL_END', toolCallId }
      await wait(TOOL_WORDS * wordMs)
      yield { type: 'TOOL_CALL_RESULT', toolCallId, content }
      answer.push(newMessage(state, { role: 'agent', content: null, metadata, toolCalls: [call] }))
      answer.push(newMessage(state, { role: 'tool', content, toolCallId }))
      continue
    }
    const words = step.text.match(/\s*\S+/g) ?? []
    const message = newMessage(state, { role: 'agent', content: '', metadata })
    answer.push(message)
    yield { type: 'TEXT_MESSAGE_START', messageId: message.id }
    for (const delta of isCutShort ? words.slice(0, Math.ceil(words.length / 2)) : words) {
      yield { type: 'TEXT_MESSAGE_CONTENT', messageId: message.id, delta }
      message.content += delta
      await wait(wordMs)
    }
    if (isCutShort) return
    yield { type: 'TEXT_MESSAGE_END', messageId: message.id }
  }
}

function newMessage({ now }: PlatformState, message: NewMessage): ThreadMessage {
  return { id: randomUUID(), createdAt: new Date(now()).toISOString(), ...message }
}

function frame(event: object): string {
  return `data: ${JSON.stringify(event)}\n\n`
}
