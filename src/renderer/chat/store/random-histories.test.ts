import { expect, test, vi } from 'vitest'
import { fakeBridge } from '../../../../tests/fake-bridge'
import { FIRST_SEED } from '../../../../tests/first-seed'
import { seededRandom } from '../../../../tests/seeded-random'
import type { AskRow } from '../../../bridge/answers/ask-row'
import type { AnswerMessage, EndReason, StreamPiece } from '../../../bridge/answers/stream-piece'
import type { ChatStart } from '../../../bridge/chat/chat-answers'
import { foldPieces } from '../../shared/conversation/fold-pieces'
import { setToastPlace } from '../../shared/overlays/toast-list'
import { threadRow } from '../test-records'
import type { ChatApi } from './create-chat-state'
import { createChatStore } from './create-chat-store'
import type { OpenChat } from './open-chat'

const HISTORIES = 2_000
const STEPS = 50

const answerTo = (message: string) => `Answer to ${message}.`

test('random histories never mix chats, lose or repeat a message, or overwrite typing', {
  timeout: 120_000,
}, async () => {
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  vi.spyOn(console, 'error').mockImplementation(() => {})
  fakeBridge()
  setToastPlace('signed-out') // Notes would still be rendering when the test's page is gone.
  for (let seed = FIRST_SEED; seed < FIRST_SEED + HISTORIES; seed++) {
    await walk(seed).catch((error) => {
      throw new Error(`${error.message} (run again with SEED=${seed})`, { cause: error })
    })
  }
})

async function walk(seed: number) {
  const random = seededRandom(seed)
  const oneOf = <Item>(items: readonly Item[]) => items[Math.floor(random() * items.length)]
  const server = createServer(random)
  let count = 0
  const next = (prefix: string) => `${prefix}${++count}`
  const store = createChatStore(server.api, () => next('id'))
  const stop = store.follow()
  /** By chat key: what was typed since the last send, and the answers that were seen to finish. */
  const typed = new Map<string, string>()
  const finished = new Map<string, Set<string>>()

  function act() {
    const { desk, list } = store.getState()
    const key = oneOf(desk.chats)?.key ?? ''
    const thread = list.status === 'ready' ? oneOf(list.threads) : undefined
    const where = random() < 0.5 ? 'float' : 'screen'
    const send = () => store.send(key, next('message')) && typed.delete(key)
    const actions = [
      ...[send, send, send],
      () => store.setDraft(key, typed.set(key, next('draft')).get(key) ?? ''),
      () => store.stop(key),
      () => store.newChat(where),
      () => thread && store.pick(thread, where),
      () => random() < 0.3 && store.close(key),
      () => store.retryThread(key),
      () => store.reloadList(),
      () => thread && server.colleagueWrites(thread.threadId, next('remark')),
    ]
    oneOf(actions)?.()
  }

  function check() {
    for (const { key, chat } of store.getState().desk.chats) {
      const shown = shownTexts(chat)
      const seen = finished.get(key) ?? new Set()
      finished.set(key, seen)
      for (const turn of chat.turns) {
        const { markdown, ended } = foldPieces(turn.pieces)
        must(answerTo(turn.message).startsWith(markdown), 'A piece is in the wrong turn')
        if (ended === 'finished') seen.add(markdown)
      }
      must(chat.turns.filter(({ phase }) => phase !== 'ended').length <= 1, 'Two turns are running')
      must(new Set(shown).size === shown.length, `A message shows twice: ${shown}`)
      must(
        [...seen].every((answer) => shown.includes(answer)),
        `An answer is lost: ${shown}`,
      )
      must(!typed.has(key) || chat.draft === typed.get(key), 'Typing was overwritten')
    }
  }

  try {
    store.reloadList()
    for (let step = 0; step < STEPS; step++) {
      if (random() < 0.35 || !(await server.step())) act()
      check()
    }
    server.heal()
    while (await server.step()) check()
    store.reloadList()
    while (await server.step()) check()
  } finally {
    stop()
  }

  // In the end every chat shows all that its thread holds.
  for (const { chat } of store.getState().desk.chats) {
    if (chat.threadId === null || chat.saved?.status === 'failed') continue
    expect(shownTexts(chat)).toEqual(expect.arrayContaining(server.textsOf(chat.threadId)))
  }
}

function shownTexts({ saved, turns }: OpenChat): string[] {
  const live = turns.flatMap(({ message, pieces }) => [message, foldPieces(pieces).markdown])
  return [...(saved?.status === 'ready' ? saved.rows.map(textOf) : []), ...live].filter((text) => text !== '')
}

const textOf = (row: AskRow) => (row.kind === 'question' ? row.text : row.markdown)

/** Cheaper than `expect`, which would take most of the test's time. */
function must(holds: boolean, message: string) {
  if (!holds) throw new Error(message)
}

/** Main and the platform. Carrying out a request, answering it and each piece are separate steps, in any order. */
function createServer(random: () => number) {
  const threads = new Map<string, { rows: AskRow[]; changes: number }>([['old', { rows: [], changes: 0 }]])
  const pending: (() => void)[] = []
  const cancelled = new Set<string>()
  let onPiece: (message: AnswerMessage) => void = () => {}
  let failureRate = 0.1
  const fails = () => random() < failureRate

  function request<Answer>(carryOut: () => Answer): Promise<Answer> {
    return new Promise((resolve, reject) => {
      pending.push(() => {
        if (fails()) return reject(new Error('No main process'))
        const answer = carryOut()
        pending.push(() => resolve(answer))
      })
    })
  }

  function save(threadId: string, row: AskRow, after?: AskRow) {
    const { rows, changes } = threads.get(threadId) ?? { rows: [], changes: 0 }
    threads.set(threadId, {
      rows: rows.toSpliced(after ? rows.indexOf(after) + 1 : rows.length, 0, row),
      changes: changes + 1,
    })
    return row
  }
  const ask = (threadId: string, text: string) =>
    save(threadId, { kind: 'question', id: text, text, createdAt: '', unanswered: false })

  function start(given: string | null, requestId: string, message: string): ChatStart {
    if (cancelled.has(requestId)) {
      if (given !== null && random() < 0.5) ask(given, message)
      return { status: 'cancelled', created: null }
    }
    if (fails()) return { status: 'not-sent', created: null }
    const threadId = given ?? `thread of ${requestId}`
    const question = ask(threadId, message)
    const isAnswerLost = given !== null && fails()
    const deltas = [answerTo(message).slice(0, -1), '.']
    let markdown = ''
    const emit = (piece: StreamPiece) => isAnswerLost || onPiece({ requestId, seq: 0, piece })

    function end(reason: EndReason) {
      const row: AskRow = { kind: 'answer', id: requestId, markdown, tools: [], nextSteps: [], createdAt: '' }
      if (reason !== 'broken' && markdown) save(threadId, row, question)
      emit({ kind: 'ended', reason })
    }
    function stream() {
      const delta = deltas.shift()
      if (cancelled.has(requestId)) return end('cancelled')
      if (delta === undefined) return end('finished')
      if (fails()) return end('broken')
      markdown += delta
      emit({ kind: 'text', messageId: requestId, delta })
      pending.push(stream)
    }
    pending.push(stream)
    return isAnswerLost
      ? { status: 'unavailable', retryAfterMs: null, created: null }
      : { status: 'streaming', threadId, webLink: null }
  }

  const api: ChatApi = {
    ...vemra.chat,
    start: (threadId, requestId, message) => request(() => start(threadId, requestId, message)),
    cancel: async (requestId) => void cancelled.add(requestId),
    onPiece(listener) {
      onPiece = listener
      return () => {}
    },
    getThread: (threadId) =>
      request(() => ({ status: 'ok', threadId, webLink: null, title: null, rows: threads.get(threadId)?.rows ?? [] })),
    listThreads: () =>
      request(() => ({
        status: 'ok',
        threads: [...threads].map(([id, { changes }]) =>
          threadRow(id, { lastMessageAt: new Date(changes).toISOString() }),
        ),
      })),
  }

  return {
    api,
    colleagueWrites: ask,
    textsOf: (threadId: string) => threads.get(threadId)?.rows.map(textOf) ?? [],
    heal() {
      failureRate = 0
    },
    /** Says whether anything was left to do. */
    async step() {
      const [run] = pending.splice(Math.floor(random() * pending.length), 1)
      run?.()
      for (let tick = 0; tick < 8; tick++) await null // Lets the store's promise chains run.
      return run !== undefined
    },
  }
}
