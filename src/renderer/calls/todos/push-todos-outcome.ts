/*
 * Translates the answer to a push into what the dialog does next: its message, whether it closes,
 * whether the call is read again, and which to-dos failed.
 */
import type { DesktopApi } from '../../../bridge/contract'
import type { PanelMessage } from '../../shared/states/review-message-line'
import { unanswered } from '../../shared/writes/settle'
import { PUSH_TODOS_COPY, partlyPushedLine, pushedLine } from './todos-copy'

export type PushAnswer = Awaited<ReturnType<DesktopApi['calls']['pushTodos']>>

export type PushOutcome = {
  readonly message: PanelMessage
  readonly closes: boolean
  /** The call may have changed. */
  readonly rereads: boolean
  readonly failures: readonly { readonly title: string }[]
}

/** `answer` is null when the bridge call was rejected. */
export function pushTodosOutcome(answer: PushAnswer | null, listName: string): PushOutcome {
  // Every outcome that keeps the dialog open has the error tone.
  const staysOpen = (text: string, rereads: boolean, failures: PushOutcome['failures'] = []): PushOutcome => ({
    message: { tone: 'error', text },
    closes: false,
    rereads,
    failures,
  })
  // Without an answer the push may still have happened, hence the re-read. This check comes first
  // because the status is read below.
  if (!answer || unanswered(answer)) return staysOpen(PUSH_TODOS_COPY.unconfirmed, true)
  if (answer.status === 'push-in-progress') return staysOpen(PUSH_TODOS_COPY.conflict, true)
  if (answer.status !== 'ok') return staysOpen(PUSH_TODOS_COPY.error, false)

  const { created, failed } = answer
  // With 3 created and 2 failed the message is "Created 3 of 5 to-dos — 2 failed."
  if (failed.length > 0) return staysOpen(partlyPushedLine(created, failed.length), true, failed)
  const message: PanelMessage =
    created === 0
      ? { tone: 'error', text: PUSH_TODOS_COPY.nothingNew }
      : { tone: 'success', text: pushedLine(created, listName) }
  return { message, closes: true, rereads: true, failures: [] }
}
