import { type ReactNode, useEffect, useRef, useState } from 'react'
import type { DashboardSummary } from '../../../bridge/dashboards/dashboards'
import { Button } from '../../shared/controls/button'
import { FormError } from '../../shared/fields/form-error'
import { restoreFocus } from '../../shared/focus/restore-focus'
import { useSayAfterLeaving } from '../../shared/navigation/late-notes'
import { useIsMounted } from '../../shared/use-is-mounted'
import { DASHBOARDS_COPY } from '../dashboards-copy'
import { type ChangeOutcome, closingOutcome, type Problem } from './change-problem'
import { DASHBOARD_MENU_COPY } from './dashboard-menu-copy'

/** The area mounts a dialog for one dashboard, and unmounts it when it is done. */
export type ChangeDialogProps = {
  readonly dashboard: DashboardSummary
  readonly onDone: (outcome: ChangeOutcome, dashboard: DashboardSummary) => void
  readonly onOpenOnWeb: (dashboard: DashboardSummary) => void
  readonly returnFocus: (opener: HTMLElement | null) => void
}

/** Null: the dialog shows what is wrong by itself. */
type Result = ChangeOutcome | Exclude<Problem, { kind: 'lost' }> | { readonly kind: 'lost' } | null

/** One request at a time. What comes of it ends the dialog, or is shown in it. */
export function useChangeDialog({ dashboard, onDone }: ChangeDialogProps, unsureText: string) {
  const [busy, setBusy] = useState(false)
  const [problem, setProblem] = useState<Problem | null>(null)
  const running = useRef(false)
  const isMounted = useIsMounted()
  const sayAfterLeaving = useSayAfterLeaving()

  async function run(change: () => Promise<Result>) {
    if (running.current) return
    running.current = true
    setBusy(true)
    const result = await change()
    running.current = false
    if (!isMounted.current) return void (isProblem(result) && sayAfterLeaving(unsureText))
    setBusy(false)
    if (result === null) return setProblem(null)
    if (!isProblem(result)) return onDone(result, dashboard)
    if (result.kind === 'lost') return onDone({ kind: 'reread' }, dashboard)
    setProblem(result)
  }
  return {
    busy,
    problem,
    run: (change: () => Promise<Result>) => void run(change),
    close: () => onDone(closingOutcome(problem), dashboard),
  }
}

const PROBLEMS: ReadonlySet<string> = new Set<Problem['kind']>(['again', 'final', 'web', 'lost'])
const isProblem = (result: Result): result is Problem => result !== null && PROBLEMS.has(result.kind)

/** Nothing more can be tried here. */
export const isSettled = (problem: Problem | null) => problem?.kind === 'final' || problem?.kind === 'web'

export function ProblemLine({ problem }: { problem: Problem | null }) {
  return problem && problem.kind !== 'lost' && <FormError>{problem.text}</FormError>
}

type DialogActionsProps = {
  readonly busy: boolean
  readonly problem: Problem | null
  readonly onClose: () => void
  readonly onOpenOnWeb: () => void
  /** Closing has the first focus. */
  readonly startsOnClose?: boolean
  /** The button that makes the change, given its text in place of the usual one. */
  readonly confirm: (text: string | null) => ReactNode
}

export function DialogActions(props: DialogActionsProps) {
  const { busy, problem, onClose, onOpenOnWeb, startsOnClose, confirm } = props
  const closeRef = useRef<HTMLButtonElement>(null)
  const settled = isSettled(problem)
  useEffect(() => {
    if (settled) restoreFocus(() => closeRef.current) // The pressed button has gone.
  }, [settled])
  return (
    <>
      <Button
        ref={closeRef}
        data-autofocus={startsOnClose || undefined}
        variant="secondary"
        size="bar"
        disabled={busy}
        onClick={onClose}
      >
        {settled ? DASHBOARD_MENU_COPY.close : DASHBOARD_MENU_COPY.cancel}
      </Button>
      {problem?.kind === 'web' && (
        <Button
          size="bar"
          onClick={() => {
            onOpenOnWeb()
            onClose()
          }}
        >
          {DASHBOARDS_COPY.openOnWeb}
        </Button>
      )}
      {!settled && confirm(problem?.kind === 'again' ? DASHBOARDS_COPY.tryAgain : null)}
    </>
  )
}

/**
 * The dashboard as the platform lists it, after a change without an answer: it may have been made all the same.
 * Undefined while that can't be told; null for one that is no longer listed.
 */
export async function readBack({ id }: DashboardSummary): Promise<DashboardSummary | null | undefined> {
  try {
    const answer = await vemra.dashboards.list()
    return answer.status === 'ok' ? (answer.dashboards.find((row) => row.id === id) ?? null) : undefined
  } catch (error) {
    console.error('dashboards.read_back_failed', error)
    return undefined
  }
}
