/*
 * Keeps a draft of a list's statuses and sends it as one change, so nothing typed, moved or
 * deleted in the rows takes effect before `save`. When the answer is 'in-use', the dialog stays
 * open and asks, for each removed status that still has tasks, which kept status takes them, and
 * the next save carries those choices. A caller that already knows the statuses in use passes
 * `removed`, and the dialog starts at that question with those rows already gone.
 */
import { useId, useState } from 'react'
import type { TaskList } from '../../../bridge/tasks/task'
import { Button } from '../../shared/controls/button'
import { cx } from '../../shared/cx'
import { FIELD_CLASS } from '../../shared/fields/field-class'
import { FormError } from '../../shared/fields/form-error'
import { DialogContent } from '../../shared/overlays/dialog-content'
import { ModalDialog } from '../../shared/overlays/modal-dialog'
import { useIsMounted } from '../../shared/use-is-mounted'
import { STATUS_EDIT_COPY } from './status-copy'
import { nameOf, type StatusDraftRow, StatusRows } from './status-rows'
import type { StatusEditing } from './use-status-edits'

/** For each removed status that still has tasks: how many, and the key of the kept status that takes them. */
type Reassign = readonly { readonly key: string; readonly count: number; readonly target: string }[]

/** Removed statuses that still have tasks, and how many. */
export type StatusesInUse = readonly { readonly key: string; readonly count: number }[]

type EditStatusesDialogProps = {
  readonly list: TaskList
  /** The dialog opens without them, at the question where their tasks go. */
  readonly removed?: StatusesInUse
  readonly change: StatusEditing['change']
  readonly onClose: () => void
}

/** Changes all statuses of a list in one save. Render it only while open. */
export function EditStatusesDialog({ list, removed = [], change, onClose }: EditStatusesDialogProps) {
  const titleId = useId()
  // The initializer runs once per mount, so a list that is read again while the dialog is open
  // doesn't overwrite the draft.
  const [rows, setRows] = useState<readonly StatusDraftRow[]>(() =>
    rowsOf(list).filter(({ was }) => !removed.some(({ key }) => key === was?.key)),
  )
  // The status keys as they stood at opening. There is no setter, so each save sends the same
  // `shown`, however `list` changes meanwhile.
  const [shown] = useState(() => list.statuses.map(({ key }) => key))
  const [error, setError] = useState<string | null>(null)
  const [isSaving, setSaving] = useState(false)
  // Added rows are left out: they have no key yet that tasks could be sent to. A renamed status is
  // offered under its draft name.
  const kept = rows.flatMap((row) => (row.was ? [{ key: row.was.key, label: nameOf(row) }] : []))
  // Preselects the first kept status. With none kept the target is '', and the apply button is
  // disabled for as long as that question stands.
  const toFirstKept = (inUse: StatusesInUse) => inUse.map((status) => ({ ...status, target: kept[0]?.key ?? '' }))
  const [reassign, setReassign] = useState<Reassign | null>(() => (removed.length > 0 ? toFirstKept(removed) : null))
  const isOpen = useIsMounted()

  // A deletion may take away a status that was chosen as a target, so an edit drops the question,
  // and the next save brings it up again if it still applies. Moves and additions go straight to
  // `setRows`, which keeps the choices made so far.
  function editRows(next: readonly StatusDraftRow[]) {
    setRows(next)
    setReassign(null)
  }

  async function save() {
    // Also clears an earlier message, as a valid draft gives null.
    const problem = problemOf(rows)
    setError(problem)
    if (problem) return
    setSaving(true)
    // The order of the rows is the order of the columns. An untouched status 'Doing' goes out with
    // a null label and a null colour; renamed to 'Active', it sends that label. An added row has a
    // null key and always sends its label.
    const columns = rows.map(({ was, label, color }) => ({
      key: was?.key ?? null,
      label: was?.label === label ? null : label,
      color,
    }))
    // Three tasks going from 'a' to 'b' make { reassign: { a: 'b' } }. Without a question this is
    // null, and spreading null below adds no field.
    const targets = reassign && { reassign: Object.fromEntries(reassign.map(({ key, target }) => [key, target])) }
    const answer = await change(list.id, { columns, shown, ...targets }, { say: STATUS_EDIT_COPY.updated })
    setSaving(false)
    // After an Escape, another dialog may be open by now.
    if (answer.status === 'ok' && isOpen.current) onClose()
    // `change` has announced the other failures itself. The dialog stays open with its draft,
    // ready for another try.
    if (answer.status !== 'in-use') return
    // A second 'in-use' answer may name more statuses than the first. Those already asked about
    // keep their chosen target, and only the new ones start at the first kept status.
    setReassign(
      toFirstKept(answer.affected).map((line) => ({ ...line, target: targets?.reassign[line.key] ?? line.target })),
    )
  }

  const saveLabel = reassign ? STATUS_EDIT_COPY.reassignAndApply : STATUS_EDIT_COPY.save
  const actions = (
    <>
      <Button variant="secondary" size="bar" disabled={isSaving} onClick={onClose}>
        {STATUS_EDIT_COPY.cancel}
      </Button>
      <Button
        data-autofocus
        size="bar"
        busy={isSaving}
        disabledReason={reassign && kept.length === 0 ? STATUS_EDIT_COPY.keepOne : null}
        onClick={save}
      >
        {isSaving ? STATUS_EDIT_COPY.saving : saveLabel}
      </Button>
    </>
  )

  return (
    <ModalDialog open labelledBy={titleId} onRequestClose={onClose}>
      <DialogContent
        isForm
        titleId={titleId}
        title={STATUS_EDIT_COPY.editStatuses}
        text={STATUS_EDIT_COPY.intro}
        actions={actions}
      >
        <StatusRows rows={rows} onArrange={setRows} onEdit={editRows} />
        {reassign && <ReassignPanel list={list} kept={kept} reassign={reassign} onChange={setReassign} />}
        {error && <FormError>{error}</FormError>}
      </DialogContent>
    </ModalDialog>
  )
}

/**
 * The prefix keeps these ids apart from the 'new-1' style ids of added rows. A null colour means
 * that the present one stays.
 */
function rowsOf({ statuses }: TaskList): readonly StatusDraftRow[] {
  return statuses.map((was) => ({ uid: `status-${was.key}`, was, label: was.label, color: null }))
}

/**
 * The empty draft needs its own check, since `some` finds no blank name among zero rows. A name of
 * spaces alone counts as blank.
 */
function problemOf(rows: readonly StatusDraftRow[]): string | null {
  if (rows.length === 0) return STATUS_EDIT_COPY.oneRequired
  return rows.some(({ label }) => label.trim() === '') ? STATUS_EDIT_COPY.nameRequired : null
}

type ReassignPanelProps = {
  readonly list: TaskList
  readonly kept: readonly { readonly key: string; readonly label: string }[]
  readonly reassign: Reassign
  readonly onChange: (reassign: Reassign) => void
}

/**
 * Holds no state: a choice replaces one line in a copy of `reassign` and goes up to the dialog,
 * where `save` reads it.
 */
function ReassignPanel({ list, kept, reassign, onChange }: ReassignPanelProps) {
  return (
    <div role="alert" className="tone-amber grid gap-2 rounded-card p-3">
      <div>
        <p className="type-strong">{STATUS_EDIT_COPY.reassignTitle}</p>
        <p className="text-secondary">{STATUS_EDIT_COPY.reassignBody}</p>
      </div>
      {reassign.map((line, index) => {
        // The removed status has no row in the draft any more, so its name comes from the list. If
        // a new read has dropped it there too, the key is shown.
        const label = list.statuses.find(({ key }) => key === line.key)?.label ?? line.key
        return (
          <div key={line.key} className="flex items-center justify-between gap-3 text-primary">
            <p className="wrap-anywhere">
              {STATUS_EDIT_COPY.reassignFrom(line.count)} <b className="font-semibold">{label}</b>{' '}
              {STATUS_EDIT_COPY.reassignTo}
            </p>
            <select
              aria-label={STATUS_EDIT_COPY.reassignLabel(line.count, label)}
              value={line.target}
              onChange={({ target }) => onChange(reassign.with(index, { ...line, target: target.value }))}
              className={cx(FIELD_CLASS, 'min-h-8 w-44 shrink-0')}
            >
              {kept.map((status) => (
                <option key={status.key} value={status.key}>
                  {status.label}
                </option>
              ))}
            </select>
          </div>
        )
      })}
    </div>
  )
}
