import { randomUUID } from 'node:crypto'
import { setTimeout as wait } from 'node:timers/promises'
import type { Command } from '../domain'
import { type Answer, refuse } from '../route'
import { defineStore, type PlatformState } from '../state'

const OUTCOMES = ['normal', 'break', 'silent', 'fail', 'no-credits'] as const
type Outcome = (typeof OUTCOMES)[number]

const WORD_MS = 25
/** A tool takes as long as this many words. */
const TOOL_WORDS = 20
const SILENCE_POLL_MS = 50

/** What an agent will do in one run. */
export type AgentScript = {
  readonly agentId?: string
  readonly steps: readonly (TextStep | ToolStep)[]
  readonly nextSteps?: readonly string[]
}
type TextStep = { readonly text: string }
/** `args` and `result` travel as JSON. */
type ToolStep = { readonly tool: string; readonly args?: object; readonly result: unknown }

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
  /** The thread. The run appends to it as it goes, so what was said before a stop is kept. */
  readonly messages: ThreadMessage[]
  readonly question: Omit<NewMessage, 'role'>
  readonly script: AgentScript
}

/** How the next answers go, and how many still have a listener. */
export const agentRuns = defineStore((): { outcome: Outcome; running: number } => ({ outcome: 'normal', running: 0 }))

export const answersCommand: Command = {
  usage: 'answers <outcome>',
  help: `how agents' answers go from now on: ${OUTCOMES.join(', ')}`,
  run([name], state) {
    const outcome = OUTCOMES.find((candidate) => candidate === name)
    if (!outcome) return null
    agentRuns(state).outcome = outcome
    return `Answers: ${outcome}`
  },
}

/** Saves a question in its thread and streams the agent's answer to it. Asking about a call and chat both end here. */
export function agentRun(state: PlatformState, run: Run): Answer {
  const { outcome } = agentRuns(state)
  if (outcome === 'no-credits') {
    return refuse(402, 'out_of_credits', { message: 'Your workspace has used up its credits for this month.' })
  }
  return { status: 200, headers: { 'content-type': 'text/event-stream' }, body: frames(state, run, outcome) }
}

async function* frames(state: PlatformState, run: Run, outcome: Outcome) {
  agentRuns(state).running += 1
  try {
    for await (const event of events(state, run, outcome)) yield `data: ${JSON.stringify(event)}\n\n`
    // An empty chunk sends no bytes, but lets the server notice that the client has left.
    while (outcome === 'silent') yield await wait(SILENCE_POLL_MS, '')
  } finally {
    agentRuns(state).running -= 1
  }
}

/** Every outcome but "normal" ends halfway through the first text. */
async function* events(state: PlatformState, { messages, question, script }: Run, outcome: Outcome) {
  const wordMs = state.options.wordMs ?? WORD_MS
  const metadata = { agentId: script.agentId }
  const save = (message: NewMessage) => {
    const saved: ThreadMessage = { id: randomUUID(), createdAt: new Date(state.now()).toISOString(), ...message }
    messages.push(saved)
    return saved
  }

  async function* callTool({ tool: name, args = {}, result }: ToolStep) {
    const toolCallId = randomUUID()
    const [delta, content] = [JSON.stringify(args), JSON.stringify(result)]
    save({ role: 'agent', content: null, metadata, toolCalls: [{ id: toolCallId, name, arguments_json: delta }] })
    save({ role: 'tool', content, toolCallId })
    yield { type: 'TOOL_CALL_START', toolCallId, toolCallName: name }
    yield { type: 'TOOL_CALL_ARGS', toolCallId, delta }
    yield { type: 'TOOL_CALL_END', toolCallId }
    await wait(TOOL_WORDS * wordMs)
    yield { type: 'TOOL_CALL_RESULT', toolCallId, content }
  }

  async function* write(words: readonly string[], message: ThreadMessage) {
    yield { type: 'TEXT_MESSAGE_START', messageId: message.id }
    for (const delta of words) {
      message.content += delta
      yield { type: 'TEXT_MESSAGE_CONTENT', messageId: message.id, delta }
      await wait(wordMs)
    }
  }

  const asked = save({ role: 'user', ...question })
  const earlier = messages.length
  let lastText: ThreadMessage | null = null
  yield { type: 'RUN_STARTED' }
  for (const step of script.steps) {
    if ('tool' in step) {
      yield* callTool(step)
      continue
    }
    const words = step.text.match(/\s*\S+/g) ?? []
    lastText = save({ role: 'agent', content: '', metadata })
    yield* write(outcome === 'normal' ? words : words.slice(0, Math.ceil(words.length / 2)), lastText)
    if (outcome !== 'normal') break
    yield { type: 'TEXT_MESSAGE_END', messageId: lastText.id }
  }

  if (outcome === 'normal') {
    const envelope = { items: (script.nextSteps ?? []).map((label) => ({ label, prompt: label })) }
    if (lastText) lastText.metadata = { ...metadata, nextStepSuggestions: envelope }
    yield { type: 'RUN_FINISHED' }
    yield { type: 'CUSTOM', name: 'next_step_suggestions', value: envelope }
  } else if (outcome !== 'silent') {
    messages.splice(earlier) // A failed turn keeps only its question.
    asked.metadata = { ...asked.metadata, turnFailed: true }
    if (outcome === 'fail') yield { type: 'RUN_ERROR', message: 'The model is overloaded. Try again in a moment.' }
  }
}
