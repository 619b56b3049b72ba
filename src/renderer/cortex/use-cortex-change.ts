import { useState } from 'react'
import type { CortexRefusal } from '../../bridge/cortex/cortex-refusal'
import { useSayAfterLeaving, withSubject } from '../shared/navigation/late-notes'
import { beginWork } from '../shared/unsent/begin-work'
import { webRefresh } from '../shared/web/web-signals'
import { NOT_KNOWN, type Rejected, settle, unanswered } from '../shared/writes/settle'
import { CORTEX_COPY } from './cortex-copy'

export type CortexChangeState =
  { readonly status: 'idle' | 'busy' } | { readonly status: 'failed'; readonly message: string }

/** The messages of one kind of write. */
export type ChangeWords = {
  /** The platform refused without a message of its own. */
  readonly refused: string
  readonly failed: string
  /** No answer came, so the write may have been made. */
  readonly maybe?: string
  readonly notFound?: string
}

type Answer = { readonly status: string }

const REFUSALS: Readonly<Record<CortexRefusal['status'], true>> = {
  'needs-newer': true,
  refused: true,
  'not-found': true,
  'not-available': true,
  'not-configured': true,
  'signed-out': true,
  'needs-workspace': true,
  forbidden: true,
  'workspace-archived': true,
  'not-provisioned': true,
  unavailable: true,
}

const isRefusal = (answer: Answer): answer is CortexRefusal => Object.hasOwn(REFUSALS, answer.status)

const isRejected = (answer: Answer): answer is Rejected => answer.status === 'rejected'

/** A question, such as "confirm", counts as done: the caller finds it in the answer. */
const isDone = <Given extends Answer>(answer: Given): answer is Exclude<Given, CortexRefusal> => !isRefusal(answer)

export function refusalWords(answer: CortexRefusal, words: ChangeWords): string {
  switch (answer.status) {
    case 'needs-newer':
      return CORTEX_COPY.needsNewer
    case 'refused':
      return answer.message ?? words.refused
    case 'not-found':
      return words.notFound ?? CORTEX_COPY.documentNotFound
    case 'unavailable':
      return unanswered(answer) ? (words.maybe ?? NOT_KNOWN) : CORTEX_COPY.tryLater
    default:
      return words.failed
  }
}

export const failureOf = (state: CortexChangeState) => (state.status === 'failed' ? state.message : null)

/**
 * Runs a write and holds its state. The screen keeps a second one from starting. `context` names it in the log, and
 * `subject` names the thing in a message that comes once its page has gone.
 */
export function useCortexChange(context: string, subject?: string) {
  const [state, setState] = useState<CortexChangeState>({ status: 'idle' })
  const sayAfterLeaving = useSayAfterLeaving()

  /** If no answer comes, `findMade` reads what the write would have changed. It gives the answer of one that was made. */
  async function run<Given extends Answer>(
    call: () => Promise<Given>,
    words: ChangeWords,
    onDone: (answer: Exclude<Given, CortexRefusal>) => void,
    findMade?: () => Promise<NoInfer<Given> | null>,
  ): Promise<boolean> {
    setState({ status: 'busy' })
    const begun = beginWork()
    const sent = await settle(`cortex.${context}_failed`, call())
    const isOpen = unanswered(sent)
    const made = isOpen && findMade ? await findMade().catch(() => null) : null
    // Another workspace has no such document, which would look like a delete that was made.
    const isSamePlace = !begun.isElsewhere() && !begun.isOver()
    const answer = isSamePlace && made ? made : sent
    if (!isRejected(answer) && isDone(answer)) {
      setState({ status: 'idle' })
      onDone(answer)
      return true
    }
    if (isOpen) webRefresh() // The tree is read again, and shows what became of it.
    const rejected = isOpen ? (words.maybe ?? NOT_KNOWN) : words.failed
    const message = isRefusal(answer) ? refusalWords(answer, words) : rejected
    setState({ status: 'failed', message })
    sayAfterLeaving(withSubject(message, subject)) // A field saves on blur, so the click that starts a write can also leave its page.
    return false
  }

  return { state, run, reset: () => setState({ status: 'idle' }) }
}
