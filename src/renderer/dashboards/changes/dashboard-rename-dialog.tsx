/*
 * Takes a new name, checks it here, sends it and settles what became of it. `submit` handles what
 * needs no call, then hands `rename` to `run`. Errors take two ways: what is wrong with the name
 * stands at the field through `fieldError`, and the rest comes back as a `problem` for the dialog.
 * When no clear answer came, the list tells whether the new name was stored.
 */
import { type FormEvent, useId, useRef, useState } from 'react'
import { Button } from '../../shared/controls/button'
import { selectText, TextField } from '../../shared/fields/text-field'
import { DialogContent } from '../../shared/overlays/dialog-content'
import { ModalDialog } from '../../shared/overlays/modal-dialog'
import {
  type ChangeDialogProps,
  DialogActions,
  isSettled,
  ProblemLine,
  readBack,
  useChangeDialog,
} from './change-dialog-parts'
import { changeProblem, nameProblem, RENAME_WORDS } from './change-problem'
import { DASHBOARD_MENU_COPY } from './dashboard-menu-copy'

export function DashboardRenameDialog(props: ChangeDialogProps) {
  const { dashboard, returnFocus, onOpenOnWeb } = props
  const titleId = useId()
  const [typed, setTyped] = useState(dashboard.name)
  const [fieldError, setFieldError] = useState<string | null>(null)
  const { busy, problem, run, close } = useChangeDialog(props, DASHBOARD_MENU_COPY.renameUnsure(dashboard.name))
  /** The platform may hold a name that was sent without an answer. Then the old name is a change too. */
  const isUnsure = useRef(false)

  // Expects a trimmed name that passed `nameProblem`. It gives an outcome, a problem, or null when
  // the message stands at the field instead.
  async function rename(name: string) {
    const dashboardId = dashboard.id
    const answer = await vemra.dashboards.rename({ dashboardId, name }).catch((error) => {
      console.error('dashboards.rename_failed', error)
      return null
    })
    if (answer?.status === 'ok') return { kind: 'renamed', name: answer.name, updatedAt: answer.updatedAt } as const
    if (answer?.status === 'name-refused') {
      // A refusal without its own message is explained by the length.
      setFieldError(answer.message ?? DASHBOARD_MENU_COPY.nameTooLong(name.length))
      return null
    }
    const failure = changeProblem(answer, RENAME_WORDS)
    if (failure.kind !== 'again') return failure
    // It stays true until the dialog is unmounted, even if the list still shows the old name,
    // since a sent rename may land later.
    isUnsure.current = true
    const listed = await readBack(dashboard)
    if (listed === undefined) return { kind: 'again', text: DASHBOARD_MENU_COPY.renameUnknown } as const
    if (listed === null) return changeProblem({ status: 'not-found' }, RENAME_WORDS)
    // After 'Offers' was sent without an answer, a list that says 'Offers' counts as renamed, with
    // the list's `updatedAt`. Any other name keeps the failure, so the person can retry.
    return listed.name === name ? ({ kind: 'renamed', name, updatedAt: listed.updatedAt } as const) : failure
  }

  function submit(event: FormEvent) {
    event.preventDefault()
    // Enter in the field submits the form too, so a disabled button alone wouldn't stop a second
    // call.
    if (busy || isSettled(problem)) return
    const error = nameProblem(typed)
    setFieldError(error)
    if (error !== null) return
    const name = typed.trim()
    // The trimmed name is compared: ' Promotions ' for 'Promotions' closes without a call, unless
    // an earlier attempt was left open.
    if (name === dashboard.name && !isUnsure.current) return close()
    run(() => rename(name))
  }

  return (
    <ModalDialog open busy={busy} labelledBy={titleId} onRequestClose={close} returnFocus={returnFocus}>
      <form noValidate onSubmit={submit}>
        <DialogContent
          titleId={titleId}
          title={DASHBOARD_MENU_COPY.renameTitle}
          actions={
            <DialogActions
              busy={busy}
              problem={problem}
              onClose={close}
              onOpenOnWeb={() => onOpenOnWeb(dashboard)}
              confirm={(text) => (
                <Button type="submit" size="bar" busy={busy}>
                  {text ?? DASHBOARD_MENU_COPY.save}
                </Button>
              )}
            />
          }
        >
          <TextField
            ref={selectText}
            data-autofocus
            label={DASHBOARD_MENU_COPY.nameLabel}
            value={typed}
            autoComplete="off"
            readOnly={busy}
            disabled={isSettled(problem)}
            error={fieldError}
            onChange={({ target }) => {
              // The message was about the text before this change, so it goes with the first
              // keystroke.
              setTyped(target.value)
              setFieldError(null)
            }}
          />
          <ProblemLine problem={problem} />
        </DialogContent>
      </form>
    </ModalDialog>
  )
}
