/*
 * Lists the archived spaces of the workspace and restores one through a dialog. The button in a
 * row opens the dialog, which first tries the space's old name and asks for another only when the
 * answer is 'name-taken'. After a success the row is hidden here, and the parent receives the
 * space's id with a note to show.
 */
import { type FormEvent, useEffect, useId, useState } from 'react'
import { type ArchivedSpace, STRUCTURE_NAME_MAX } from '../../../bridge/tasks/space-tree'
import { Button } from '../../shared/controls/button'
import { ScreenHeader } from '../../shared/controls/screen-header'
import { shortUtcDay } from '../../shared/dates/utc-day'
import { FormError } from '../../shared/fields/form-error'
import { TextField } from '../../shared/fields/text-field'
import { restoreFocus } from '../../shared/focus/restore-focus'
import { DialogContent } from '../../shared/overlays/dialog-content'
import { ModalDialog } from '../../shared/overlays/modal-dialog'
import { useRead } from '../../shared/reads/use-read'
import { EmptyState } from '../../shared/states/empty-state'
import { FailedState } from '../../shared/states/failed-state'
import { Bone, SkeletonStatus } from '../../shared/states/skeleton'
import { TaskIcon } from '../common/task-icon'
import { STRUCTURE_COPY, structureDone } from './structure-copy'
import { type Answer, nameProblem, useStructureRun } from './use-structure-run'

/**
 * Finds the selected row of the space tree, which this page doesn't draw, so the selector has to
 * follow the tree's own markup.
 */
const CURRENT_TREE_ROW = '[role="treeitem"][aria-selected="true"]'

/**
 * The outcomes of a read. `useRead` adds 'loading' while there is none yet.
 */
type ArchivedState =
  | { readonly status: 'ready'; readonly spaces: readonly ArchivedSpace[] }
  | { readonly status: 'not-available' | 'failed' }

type ArchivedSpacesPageProps = {
  /** Another number of spaces in the tree calls for a new read. */
  readonly spaceCount: number
  readonly onRestored: (spaceId: string, note: string) => void
}

/** Lists the workspace's archived spaces, and brings one back. */
export function ArchivedSpacesPage({ spaceCount, onRestored }: ArchivedSpacesPageProps) {
  // A read that throws ends as 'failed' too, so both kinds of failure show the same retry.
  const { state, retry } = useRead<ArchivedState>({
    key: `archived ${spaceCount}`,
    read: readArchived,
    rejected: { status: 'failed' },
    logName: 'tasks.archived_failed',
  })
  const [restoring, setRestoring] = useState<ArchivedSpace | null>(null)
  // The answer already read still contains a space just restored; these ids keep its row out of
  // the list.
  const [restoredIds, setRestoredIds] = useState<readonly string[]>([])
  // A restored space opens in place of this page, and its row in the tree takes the focus.
  useEffect(() => () => restoreFocus(() => document.querySelector<HTMLElement>(CURRENT_TREE_ROW)), [])

  return (
    <section aria-label={STRUCTURE_COPY.archivedSpaces} className="flex min-h-0 flex-1 flex-col">
      <ScreenHeader title={STRUCTURE_COPY.archivedSpaces} />
      <div className="min-h-0 flex-1 overflow-y-auto px-4 pb-8 sm:px-8">
        {state.status === 'loading' && (
          <div className="grid gap-6 pt-4">
            <SkeletonStatus>{STRUCTURE_COPY.archivedLoading}</SkeletonStatus>
            <Bone className="h-4 w-56" />
            <Bone className="h-4 w-40" />
            <Bone className="h-4 w-48" />
          </div>
        )}
        {state.status === 'failed' && <FailedState onRetry={retry}>{STRUCTURE_COPY.archivedFailed}</FailedState>}
        {state.status === 'not-available' && <p className="measure text-secondary">{STRUCTURE_COPY.needsNewerVemra}</p>}
        {state.status === 'ready' && (
          <ArchivedRows spaces={state.spaces.filter(({ id }) => !restoredIds.includes(id))} onRestore={setRestoring} />
        )}
      </div>
      {restoring && (
        <RestoreSpaceDialog
          space={restoring}
          onClose={() => setRestoring(null)}
          onRestored={(name) => {
            // The dialog has called `onClose` just before this, but `restoring` is the value of
            // the render that made the callback, so it still holds the space.
            setRestoredIds([...restoredIds, restoring.id])
            onRestored(restoring.id, structureDone.restored(name))
          }}
        />
      )}
    </section>
  )
}

/**
 * Only 'not-available' keeps its own state, since trying again wouldn't help there. Any other
 * answer than 'ok' becomes 'failed'.
 */
async function readArchived(): Promise<ArchivedState> {
  const answer = await vemra.tasks.archivedSpaces()
  if (answer.status === 'ok') return { status: 'ready', spaces: answer.spaces }
  return { status: answer.status === 'not-available' ? 'not-available' : 'failed' }
}

type ArchivedRowsProps = {
  readonly spaces: readonly ArchivedSpace[]
  readonly onRestore: (space: ArchivedSpace) => void
}

function ArchivedRows({ spaces, onRestore }: ArchivedRowsProps) {
  if (spaces.length === 0)
    return <EmptyState icon={<TaskIcon name="layers" />} title={STRUCTURE_COPY.noArchivedSpaces} />
  return (
    <ul className="max-w-180 divide-y divide-border rounded-card border border-border bg-surface">
      {spaces.map((space) => {
        const { id, name, archivedDay } = space
        // A space without a day gets no caption. Otherwise the value must begin with its
        // four-digit year, which is cut out below.
        const day = archivedDay && shortUtcDay(archivedDay)
        return (
          <li key={id} className="flex items-center gap-4 px-4 py-3">
            <div className="min-w-0 flex-1">
              <p dir="auto" data-tip-cut className="truncate text-left type-strong">
                {name}
              </p>
              {day && (
                <p className="text-muted type-caption">{STRUCTURE_COPY.archivedOn(day, archivedDay.slice(0, 4))}</p>
              )}
            </div>
            <Button
              variant="secondary"
              size="bar"
              aria-label={STRUCTURE_COPY.restoreNamed(name)}
              onClick={() => onRestore(space)}
            >
              {STRUCTURE_COPY.restore}
            </Button>
          </li>
        )
      })}
    </ul>
  )
}

type RestoreSpaceDialogProps = {
  readonly space: ArchivedSpace
  readonly onClose: () => void
  /** With the name that the space has now. */
  readonly onRestored: (name: string) => void
}

/**
 * Starts as a plain question and turns into a form for a new name when the old one is taken. A
 * failed attempt leaves it open, with the typed name kept.
 */
function RestoreSpaceDialog({ space, onClose, onRestored }: RestoreSpaceDialogProps) {
  const id = useId()
  /** Null until an active space turns out to have the old name. */
  const [newName, setNewName] = useState<string | null>(null)
  const { busy, error, setError, run } = useStructureRun(space.name)
  // Undefined as long as no new name is asked for, and '' when the field is blank. Only the second
  // disables the button.
  const name = newName?.trim()

  async function send() {
    // The first attempt passes no name, which leaves the space its old one.
    const answer = await (name === undefined
      ? vemra.tasks.restoreSpace(space.id)
      : vemra.tasks.restoreSpace(space.id, name))
    // The old name fills the field only on the first clash. If 'Ops' is taken and the typed 'Ops
    // 2' is taken as well, the field keeps 'Ops 2'.
    if (answer.status === 'name-taken') setNewName((typed) => typed ?? space.name)
    return answer
  }

  async function restore(event: FormEvent) {
    // The browser would otherwise submit the form itself and load the page anew.
    event.preventDefault()
    // Enter in the name field can submit the form while a request is still running.
    if (busy) return
    // The old name isn't checked, as the user can't change it until the field appears.
    const problem = name === undefined ? null : nameProblem(name)
    if (problem) return setError(problem)
    // `send` runs inside `run`, which gets `restoreRefusal` for wording a refusal. A falsy result
    // ends here, with the dialog still open.
    if (!(await run(send, 'Space', 'restore', restoreRefusal))) return
    // Closes first, because the parent may replace this whole page once it hears of the restored
    // space.
    onClose()
    onRestored(name ?? space.name)
  }

  // The text comes in two parts, so that the space's name can stand in bold between them.
  const [beforeName, afterName] = STRUCTURE_COPY.restoreQuestion
  const question = (
    <>
      {beforeName}
      <strong className="wrap-anywhere font-semibold text-primary">{space.name}</strong>
      {afterName}
    </>
  )
  const actions = (
    <>
      <Button variant="secondary" size="bar" disabled={busy} onClick={onClose}>
        {STRUCTURE_COPY.cancel}
      </Button>
      <Button
        data-autofocus
        type="submit"
        size="bar"
        busy={busy}
        disabledReason={name === '' ? STRUCTURE_COPY.nameRequired : null}
      >
        {busy ? STRUCTURE_COPY.restoring : STRUCTURE_COPY.restore}
      </Button>
    </>
  )
  return (
    <ModalDialog open busy={busy} labelledBy={`${id}-title`} describedBy={`${id}-text`} onRequestClose={onClose}>
      <form onSubmit={restore}>
        <DialogContent
          titleId={`${id}-title`}
          title={STRUCTURE_COPY.restoreSpace}
          textId={`${id}-text`}
          text={question}
          actions={actions}
        >
          {newName !== null && (
            <TextField
              label={STRUCTURE_COPY.newName}
              autoFocus
              autoComplete="off"
              maxLength={STRUCTURE_NAME_MAX}
              readOnly={busy}
              value={newName}
              onChange={({ target }) => setNewName(target.value)}
            />
          )}
          {error && <FormError>{error}</FormError>}
        </DialogContent>
      </form>
    </ModalDialog>
  )
}

/**
 * Chooses the dialog's text for a failed restore. Being refused or not found follows the general
 * sentence with its reason, while a taken name and 'unavailable' have a text of their own. Null
 * means that this dialog has no special wording for the status.
 */
function restoreRefusal({ status }: Answer): string | null {
  const { restoreNameTaken, restoreFailed, restoreRefused, restoreGone, restoreMaybe } = STRUCTURE_COPY
  if (status === 'name-taken') return restoreNameTaken
  if (status === 'refused') return `${restoreFailed} ${restoreRefused}`
  if (status === 'not-found') return `${restoreFailed} ${restoreGone}`
  return status === 'unavailable' ? restoreMaybe : null
}
