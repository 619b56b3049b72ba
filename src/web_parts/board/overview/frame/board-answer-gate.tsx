import { Component, type ReactNode, useEffect, useReducer } from 'react'
import {
  type BoardAnswer,
  isPendingAnswer,
  knownSettled,
  onAnswerSettled,
  settledAnswerOf,
  watch,
} from '../board-answer'
import { CardLoadError, CardNotSent, CardOutline } from './card-states'

const LOADING = 'Loading dashboard cards…'

type GateProps<Value> = {
  readonly answer: BoardAnswer<Value>
  readonly pending: ReactNode
  readonly failed: ReactNode
  /** For what the app is never sent. It looks failed unless given. */
  readonly notSent?: ReactNode
  readonly children: (value: Value) => ReactNode
}

/** Shows its content once the answer is there. A fault in it costs this card alone. */
export function BoardAnswerGate<Value>({ answer, pending, failed, notSent = failed, children }: GateProps<Value>) {
  return (
    <GateErrorBoundary answer={answer} failed={failed}>
      <GateContent {...{ answer, pending, failed, notSent, children }} />
    </GateErrorBoundary>
  )
}

function GateContent<Value>({ answer, pending, failed, notSent, children }: GateProps<Value>) {
  useAnyAnswerPending([answer]) // Renders again when it settles.
  const settled = settledAnswerOf(answer)
  if (settled === null) return pending
  if (settled.status === 'ready') return children(settled.value)
  return settled.status === 'failed' ? failed : notSent
}

type BoundaryProps = {
  readonly answer: BoardAnswer<unknown>
  readonly failed: ReactNode
  readonly children: ReactNode
}

/** React has no hook for this. Another answer gets a new try. */
class GateErrorBoundary extends Component<BoundaryProps, { hasFailed: boolean; answer: BoardAnswer<unknown> }> {
  override state = { hasFailed: false, answer: this.props.answer }

  static getDerivedStateFromError() {
    return { hasFailed: true }
  }

  static getDerivedStateFromProps({ answer }: BoundaryProps, state: { answer: BoardAnswer<unknown> }) {
    return answer === state.answer ? null : { hasFailed: false, answer }
  }

  override componentDidCatch(error: unknown) {
    console.warn('overview.board.card_render_failed', {
      error: error instanceof Error ? error.message : String(error),
    })
  }

  override render() {
    return this.state.hasFailed ? this.props.failed : this.props.children
  }
}

type CardBoundaryProps<Value> = Pick<GateProps<Value>, 'answer' | 'children'> & { readonly label: string }

/** The gate of one card. */
export function BoardCardBoundary<Value>({ answer, label, children }: CardBoundaryProps<Value>) {
  return (
    <BoardAnswerGate
      answer={answer}
      pending={<CardOutline />}
      failed={<CardLoadError label={label} />}
      notSent={<CardNotSent label={label} />}
    >
      {children}
    </BoardAnswerGate>
  )
}

/** Renders its caller again when an answer settles. */
function useAnyAnswerPending(answers: readonly BoardAnswer<unknown>[]): boolean {
  const [, redraw] = useReducer((count: number) => count + 1, 0)
  const pending = answers.filter((answer) => isPendingAnswer(answer) && !knownSettled(answer))
  useEffect(() => onAnswerSettled(redraw), [])
  useEffect(() => pending.forEach(watch))
  return pending.length > 0
}

/** Announces once for the whole board that it is loading. */
export function BoardLoadingStatus({ answers }: { readonly answers: readonly BoardAnswer<unknown>[] }) {
  const isPending = useAnyAnswerPending(answers)
  // Screen readers announce only what changes in a region that was already there.
  const [isThere, appear] = useReducer(() => true, false)
  useEffect(appear, [])
  return (
    <p role="status" className="sr-only">
      {isThere && isPending ? LOADING : ''}
    </p>
  )
}
