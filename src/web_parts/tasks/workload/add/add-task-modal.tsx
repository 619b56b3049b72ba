/*
 * Collects the fields of a new task for one list in a dialog, and sends them on submit. Name and
 * description belong to the caller, reached through `typed` and `onType`, so they survive a closed
 * dialog; the other fields are the dialog's own state and start afresh with each mount. On submit
 * both halves are joined and handed to `createTask`, which resolves to null once the task exists,
 * or to a sentence that tells what went wrong. Only null empties the typed text and closes the
 * dialog.
 */
import { CalendarDays, Repeat, Tag, UserRound, X } from 'lucide-react'
import { type FormEvent, useRef, useState } from 'react'
import { TASK_TITLE_MAX } from '../../../../bridge/tasks/task-change'
import { Button } from '../../../../renderer/shared/controls/button'
import { FilterChip } from '../../../../renderer/shared/controls/chips'
import { IconButton } from '../../../../renderer/shared/controls/icon-button'
import { cx } from '../../../../renderer/shared/cx'
import { FIELD_CLASS } from '../../../../renderer/shared/fields/field-class'
import { FormError } from '../../../../renderer/shared/fields/form-error'
import { TextField } from '../../../../renderer/shared/fields/text-field'
import { StripIcon } from '../../../../renderer/shared/icons/strip-icon'
import { withSubject } from '../../../../renderer/shared/navigation/late-notes'
import { useLeaveCheck } from '../../../../renderer/shared/navigation/leave-guard'
import { shortDay } from '../../../../renderer/shared/tasks/days'
import { holdUntilSent } from '../../../../renderer/shared/unsent/unsent-work'
import { useIsMounted } from '../../../../renderer/shared/use-is-mounted'
import { type AssigneePatch, AssigneePicker } from '../../../field-cells/assignee-picker'
import { DatePicker } from '../../../field-cells/date-picker'
import type { PersonOption } from '../../../field-cells/person-picker'
import { SharedPriorityPicker } from '../../../field-cells/shared-priority-picker'
import { SharedStatusPicker } from '../../../field-cells/statuses/shared-status-picker'
import { Modal, ModalBody, ModalFooter, ModalHeader } from '../../../kit/overlays/modal'
import { useToast } from '../../../kit/overlays/toasts'
import { resolveRailAssignee } from '../card/rail-assignee'
import type { WorkloadViewProps } from '../workload-view-props'
import { createTask, type NewTaskForm } from './create-task'
import { FollowersMenu, PaperclipMenu, PickerChip } from './new-task-menus'
import { describeRecurrence, RecurrencePicker } from './recurrence-picker'

const MODAL_COPY = {
  title: 'Add task',
  name: 'Task name',
  description: 'Description',
  descriptionPlaceholder: 'Add a description (optional)',
  assignee: 'Assignee',
  due: 'Due date',
  repeat: 'Repeat',
  tags: 'Tags',
  tagsUnavailable: 'Add tags to the task once it’s there.',
  done: 'Done',
  cancel: 'Cancel',
  create: 'Add task',
  creating: 'Adding…',
  nameFirst: 'Name the task first.',
  nameTooLong: `A name has at most ${TASK_TITLE_MAX} characters.`,
  addOrCancel: 'Add the task that you are writing, or cancel, before you go on.',
  remove: (name: string) => `Remove ${name}`,
}
/**
 * Element ids for one picker: `pickerIds('status').option('open')` gives "add-task-status-open".
 * They are fixed texts, so two of these dialogs on one page at once would share them.
 */
const pickerIds = (name: string) => ({
  trigger: `add-task-${name}`,
  panel: `add-task-${name}-panel`,
  option: (value: string) => `add-task-${name}-${value}`,
})

/** What is typed outlives the dialog, until the task is there. */
export type TypedTask = Pick<NewTaskForm, 'title' | 'description'>
/**
 * One entry of the lists that a task can be added to, taken from the view's own props so that the
 * two types cannot drift apart.
 */
export type AddTarget = WorkloadViewProps['createTargets'][number]

type AddTaskModalProps = Pick<WorkloadViewProps, 'currentUserId' | 'spaceMembers' | 'agents'> & {
  readonly target: AddTarget
  /**
   * Read on the first render alone. A later change of this prop does not move the day in a dialog
   * that is already open.
   */
  readonly initialDueDay: string
  readonly typed: TypedTask
  /**
   * Takes the whole typed pair, not just the changed part, so a caller can store it as it comes.
   */
  readonly onType: (typed: TypedTask) => void
  readonly onClose: () => void
}

/** Makes a task in one list. */
export function AddTaskModal(props: AddTaskModalProps) {
  const { target, initialDueDay, typed, onType, currentUserId, spaceMembers, agents, onClose } = props
  const { showToast } = useToast()
  const isMounted = useIsMounted()
  const nameRef = useRef<HTMLInputElement>(null)
  // Holds everything but the name and the description, which would otherwise exist twice. The
  // status starts at the list's first column, or at "open" if the list has no columns.
  const [form, setForm] = useState<Omit<NewTaskForm, keyof TypedTask>>({
    status: target.statusColumns[0]?.key ?? 'open',
    assigneeUserId: null,
    assigneeAgentId: null,
    dueDay: initialDueDay,
    priority: 'none',
    recurrenceRule: null,
    attachments: [],
    followers: [],
  })
  const [problem, setProblem] = useState<string | null>(null)
  const [isCreating, setCreating] = useState(false)
  // Text in either field counts, spaces alone do not, and neither does a changed picker. It turns
  // false as soon as the request starts, when the text is no longer merely a draft.
  const isHalfWritten = !isCreating && `${typed.title}${typed.description}`.trim() !== ''
  useLeaveCheck(isHalfWritten, () => showToast({ message: MODAL_COPY.addOrCancel }))
  // Merges into the newest state and not into that of this render, so two changes in quick
  // succession both survive. It takes part of the form, which lets each picker hand over just its
  // own fields.
  const change = (fields: Partial<typeof form>) => setForm((now) => ({ ...now, ...fields }))
  // Files are added by joining arrays and taken away by position, because one file can be listed
  // twice: removing position 2 from a, b, a leaves a, b. Removal by name would take both.
  const { status, dueDay, priority, recurrenceRule, attachments, followers } = form
  // Gives back a new array and leaves the old one alone, as React state requires: "a" on a, b
  // gives b, while "c" gives a, b, c.
  const toggled = (all: readonly string[], id: string) =>
    all.includes(id) ? all.filter((one) => one !== id) : [...all, id]

  // Checks the name first, then sends the form and waits. The dialog stays open for the whole
  // request and closes only on success, so after a failure everything that was chosen is still
  // there to be sent again.
  async function submit(event: FormEvent) {
    // Otherwise the browser would send the form itself and load a new page.
    event.preventDefault()
    // Enter in the name field also submits, so a busy button alone would not be enough to prevent
    // a second task.
    if (isCreating) return
    const title = typed.title.trim()
    // Measured after trimming, so outer spaces do not count towards the limit, and a name of
    // nothing but spaces counts as empty. Exactly `TASK_TITLE_MAX` characters still pass.
    const wrong = title === '' ? MODAL_COPY.nameFirst : title.length > TASK_TITLE_MAX ? MODAL_COPY.nameTooLong : null
    // Set even when nothing is wrong, because null clears the message of an earlier attempt.
    setProblem(wrong)
    if (wrong) return nameRef.current?.focus()
    setCreating(true)
    // `form` lacks the name and the description, and `typed` adds them. The name goes in as it was
    // typed, since `createTask` trims it itself. `showToast` goes along because a task can be
    // created while one of its parts fails: such a loss is told in a toast, and the result is
    // still null.
    const failure = await holdUntilSent(createTask(target.id, { ...form, ...typed }, showToast))
    setCreating(false)
    // Shows the sentence in the dialog, or clears it on null. If the dialog has gone by now,
    // nobody would see it there, so the last branch puts it in a toast together with the name of
    // the task.
    setProblem(failure)
    if (failure === null) {
      // The text outlives the dialog, so without this the next one would open with the name of a
      // task that already exists.
      onType({ title: '', description: '' })
      onClose()
    } else if (!isMounted.current) showToast({ message: withSubject(failure, title), tone: 'error' })
  }

  // During a request the dialog cannot be dismissed, Cancel is disabled and both text fields are
  // read-only, so the text on screen stays the text that was sent. The form wraps body and footer
  // to let the footer's button submit it, and its `contents` class keeps it from adding a box
  // between them and the dialog. The due day comes in through `onCalendarDayChange`; the picker's
  // `onChange` has no effect here. Tags have no field in the form, and their chip shows the
  // reason.
  return (
    <Modal open onClose={onClose} dismissible={!isCreating}>
      <ModalHeader title={MODAL_COPY.title} meta={[target.clientName, target.name].filter(Boolean).join(' › ')} />
      <form onSubmit={submit} className="contents">
        <ModalBody className="grid gap-4">
          <TextField
            ref={nameRef}
            label={MODAL_COPY.name}
            dir="auto"
            autoFocus
            autoComplete="off"
            readOnly={isCreating}
            value={typed.title}
            onChange={({ target: { value } }) => onType({ ...typed, title: value })}
          />
          <label className="grid gap-1.5">
            <span className="type-strong">{MODAL_COPY.description}</span>
            <textarea
              dir="auto"
              rows={3}
              readOnly={isCreating}
              placeholder={MODAL_COPY.descriptionPlaceholder}
              value={typed.description}
              onChange={({ target: { value } }) => onType({ ...typed, description: value })}
              className={cx(FIELD_CLASS, 'resize-none py-2')}
            />
          </label>
          <div className="flex flex-wrap items-center gap-1.5">
            <SharedStatusPicker
              value={status}
              statusColumns={target.statusColumns}
              ownOnly
              ids={pickerIds('status')}
              onChange={(next) => change({ status: next })}
            />
            <AssigneeChip assigned={form} spaceMembers={spaceMembers} agents={agents} onChange={change} />
            <DatePicker
              anchored
              quickOptions
              value={dueDay}
              label={MODAL_COPY.due}
              icon={<StripIcon icon={CalendarDays} size={12} />}
              renderValue={() => (dueDay ? shortDay(dueDay) : MODAL_COPY.due)}
              triggerClassName="inline-flex min-h-7 items-center gap-1.5 rounded-full border border-border px-2.5 text-secondary type-caption hover:bg-hover any-pointer-coarse:min-h-11"
              onChange={() => {}}
              onCalendarDayChange={(day) => change({ dueDay: day })}
            />
            <SharedPriorityPicker
              value={priority}
              ids={pickerIds('priority')}
              onChange={(next) => change({ priority: next })}
            />
            <PickerChip
              name={MODAL_COPY.repeat}
              label={recurrenceRule ? describeRecurrence(recurrenceRule) : MODAL_COPY.repeat}
              icon={<StripIcon icon={Repeat} />}
              isSet={recurrenceRule !== null}
              width="w-75"
            >
              {(close) => (
                <div className="grid gap-3 p-1">
                  <RecurrencePicker value={recurrenceRule} onChange={(rule) => change({ recurrenceRule: rule })} />
                  <Button variant="secondary" size="small" className="justify-self-end" onClick={close}>
                    {MODAL_COPY.done}
                  </Button>
                </div>
              )}
            </PickerChip>
            <FilterChip disabledReason={MODAL_COPY.tagsUnavailable}>
              <StripIcon icon={Tag} />
              {MODAL_COPY.tags}
            </FilterChip>
            <PaperclipMenu onPickFile={(files) => change({ attachments: [...attachments, ...files] })} />
            <FollowersMenu
              {...{ followers, currentUserId }}
              members={spaceMembers}
              onToggleFollower={(id) => change({ followers: toggled(followers, id) })}
            />
          </div>
          {attachments.length > 0 && (
            <ul className="grid gap-1">
              {attachments.map((file, at) => (
                // biome-ignore lint/suspicious/noArrayIndexKey: one file can be chosen twice.
                <li key={at} className="flex items-center gap-2 text-secondary">
                  <span dir="auto" data-tip-cut className="truncate">
                    {file.name}
                  </span>
                  <IconButton
                    size="icon-small"
                    label={MODAL_COPY.remove(file.name)}
                    onClick={() => change({ attachments: attachments.toSpliced(at, 1) })}
                  >
                    <StripIcon icon={X} size={14} />
                  </IconButton>
                </li>
              ))}
            </ul>
          )}
          {problem && <FormError>{problem}</FormError>}
        </ModalBody>
        <ModalFooter>
          <Button variant="secondary" size="form" onClick={onClose} disabled={isCreating}>
            {MODAL_COPY.cancel}
          </Button>
          <Button type="submit" size="form" busy={isCreating}>
            {isCreating ? MODAL_COPY.creating : MODAL_COPY.create}
          </Button>
        </ModalFooter>
      </form>
    </Modal>
  )
}

/**
 * The dialog passes its whole form as `assigned` and its merging `change` as `onChange`, so a
 * patch from the picker replaces the fields it names and leaves the others.
 */
type AssigneeChipProps = Pick<AddTaskModalProps, 'spaceMembers' | 'agents'> & {
  readonly assigned: AssigneePatch
  readonly onChange: (assigned: AssigneePatch) => void
}

/**
 * A chip that shows who is assigned, and the picker that it opens. The chip's button is also the
 * picker's anchor, and the open state is kept here because both of them change it: the chip
 * toggles, the picker closes.
 */
function AssigneeChip({ assigned, spaceMembers, agents, onChange }: AssigneeChipProps) {
  const buttonRef = useRef<HTMLButtonElement>(null)
  const [isOpen, setOpen] = useState(false)
  // Brings the members into the shape of id and label that the picker and the name lookup share.
  const users = spaceMembers.map((member): PersonOption => ({ id: member.userId, label: member.displayName }))
  // A person or an agent can be assigned, each with an id field of its own, so either one is
  // enough.
  const isSet = assigned.assigneeUserId !== null || assigned.assigneeAgentId !== null
  // Without an assignee the chip bears the field's name, which is all a screen reader needs. With
  // one it shows just the person or agent, so the `aria-label` puts the field's name back in
  // front.
  const label = isSet ? resolveRailAssignee(assigned, users, agents).label : MODAL_COPY.assignee
  return (
    <>
      <FilterChip
        ref={buttonRef}
        aria-label={isSet ? `${MODAL_COPY.assignee}: ${label}` : undefined}
        aria-haspopup="dialog"
        aria-expanded={isOpen}
        onClick={() => setOpen(!isOpen)}
        className={cx(isSet && 'text-primary')}
      >
        <StripIcon icon={UserRound} />
        {label}
      </FilterChip>
      <AssigneePicker
        anchorRef={buttonRef}
        open={isOpen}
        onClose={() => setOpen(false)}
        {...{ assigned, users, agents, onChange }}
        ariaLabel={MODAL_COPY.assignee}
        testIdPrefix="add-task-assignee"
      />
    </>
  )
}
