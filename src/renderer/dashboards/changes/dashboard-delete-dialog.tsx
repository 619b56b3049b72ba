/*
 * Asks for confirmation before a dashboard is deleted, then turns the answer into an outcome or a
 * problem to show. The confirm button passes `remove` to `run` from `useChangeDialog`, whose
 * `busy` and `problem` feed the buttons and the problem line. When the answer leaves the result
 * open, the list is read before the person is told anything.
 */
import { useId } from 'react'
import { Button } from '../../shared/controls/button'
import { DialogContent } from '../../shared/overlays/dialog-content'
import { ModalDialog } from '../../shared/overlays/modal-dialog'
import { type ChangeDialogProps, DialogActions, ProblemLine, readBack, useChangeDialog } from './change-dialog-parts'
import { changeProblem, DELETE_WORDS } from './change-problem'
import { DASHBOARD_MENU_COPY } from './dashboard-menu-copy'

const DELETED = { kind: 'deleted' } as const

export function DashboardDeleteDialog(props: ChangeDialogProps) {
  const { dashboard, returnFocus, onOpenOnWeb } = props
  const id = useId()
  const { busy, problem, run, close } = useChangeDialog(props, DASHBOARD_MENU_COPY.deleteUnsure(dashboard.name))

  // `isRetry` is true when the dialog already shows an 'again' problem, so an earlier delete may
  // have gone through.
  async function remove(isRetry: boolean) {
    const answer = await vemra.dashboards.delete({ dashboardId: dashboard.id }).catch((error) => {
      console.error('dashboards.delete_failed', error)
      return null
    })
    // On a retry, 'not-found' is taken as the success of the earlier attempt. On a first attempt
    // it goes on to `changeProblem`, which reports the dashboard as gone.
    if (answer?.status === 'ok' || (isRetry && answer?.status === 'not-found')) return DELETED
    if (answer?.status === 'last-dashboard') {
      return { kind: 'final', text: DASHBOARD_MENU_COPY.onlyDashboard } as const
    }
    const failure = changeProblem(answer, DELETE_WORDS)
    if (failure.kind !== 'again') return failure
    // A thrown call or 'unavailable' doesn't prove that nothing was deleted. Undefined means the
    // list couldn't be read, null that the dashboard is no longer in it, and an entry that it's
    // still there, so the plain failure stands.
    const listed = await readBack(dashboard)
    if (listed === undefined) return { kind: 'again', text: DASHBOARD_MENU_COPY.deleteUnknown } as const
    return listed === null ? DELETED : failure
  }

  return (
    <ModalDialog
      open
      busy={busy}
      labelledBy={`${id}-title`}
      describedBy={`${id}-text`}
      onRequestClose={close}
      returnFocus={returnFocus}
    >
      <DialogContent
        titleId={`${id}-title`}
        title={DASHBOARD_MENU_COPY.deleteTitle(dashboard.name)}
        textId={`${id}-text`}
        text={DASHBOARD_MENU_COPY.deleteText}
        actions={
          <DialogActions
            busy={busy}
            problem={problem}
            startsOnClose
            onClose={close}
            onOpenOnWeb={() => onOpenOnWeb(dashboard)}
            confirm={(text) => (
              <Button
                variant="confirm-delete"
                size="bar"
                busy={busy}
                onClick={() => run(() => remove(problem?.kind === 'again'))}
              >
                {text ?? DASHBOARD_MENU_COPY.delete}
              </Button>
            )}
          />
        }
      >
        <ProblemLine problem={problem} />
      </DialogContent>
    </ModalDialog>
  )
}
