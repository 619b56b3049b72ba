import type { InboxAnswerResult } from '../../bridge/inbox/inbox-answers'
import type { Requests } from '../backend/api/create-calls-requests'
import { createUnsentTexts, type UnsentDeps } from '../backend/create-unsent-texts'
import type { Log } from '../backend/logger'
import type { OnShutdown } from '../backend/quit-hooks'

const ENDS_THE_QUESTION = new Set<InboxAnswerResult['status']>(['ok', 'already-answered', 'not-found'])

export type UnsentAnswersDeps = { readonly unsent: UnsentDeps; readonly onShutdown: OnShutdown }
type HeldAnswer = { readonly questionId: string; readonly answer: string }
type Deps = UnsentAnswersDeps & { readonly requests: Requests; readonly log: Log }

/** Half-written answers to agents' questions. A page offers them back in their own box. */
export function createUnsentAnswers({ unsent, requests, onShutdown, log }: Deps) {
  const newTexts = (userId: string | null) => createUnsentTexts({ ...unsent, kind: 'agent-answer', userId, log })
  let texts = newTexts(null)
  let active = false
  /** The workspace that each question was listed in. */
  const homes = new Map<string, string | null>()
  onShutdown(() => texts.written())

  const chosenId = () => requests.current().workspaceId

  return {
    /** Call it before a list is read, and the returned function with the questions that it holds. */
    listing() {
      const [home, listedFor] = [chosenId(), texts]
      return async (questionIds: readonly string[]) => {
        await listedFor.loaded
        if (texts !== listedFor) return
        for (const id of questionIds.map((questionId) => questionId.toLowerCase())) {
          homes.set(id, home)
          // Typed while the person had a single workspace, which has no id until they join a second one.
          const typed = texts.get(id)
          if (typed && typed.workspaceId !== home) texts.set(id, { ...typed, workspaceId: home })
        }
      }
    },

    /** Call it before an answer is sent, and the returned function with what became of it. */
    sending(questionId: string) {
      const sentFor = texts
      return ({ status }: InboxAnswerResult) => {
        if (ENDS_THE_QUESTION.has(status)) sentFor.delete(questionId.toLowerCase())
      }
    },

    /** Null forgets it. */
    async holdAnswer({ questionId, answer }: { readonly questionId: string; readonly answer: string | null }) {
      if (!active) return { onDisk: false }
      const id = questionId.toLowerCase()
      if (answer === null) texts.delete(id)
      else texts.set(id, { text: answer, workspaceId: homes.has(id) ? (homes.get(id) ?? null) : chosenId() })
      return { onDisk: await texts.isSafe() }
    },

    async heldAnswers(): Promise<HeldAnswer[]> {
      const [{ loaded, all }, home] = [texts, chosenId()]
      await loaded
      return all()
        .filter(([, { workspaceId }]) => workspaceId === home)
        .map(([questionId, { text }]) => ({ questionId, answer: text }))
    },

    setActive(next: boolean, userId: string | null) {
      active = next
      void texts.written()
      texts = newTexts(userId)
      homes.clear()
    },
  }
}
