/*
 * Draws the form for a new space, sends it over the bridge, and works out whether the person may
 * create one at all. The fields live in local state; submitting checks the trimmed name, hands the
 * request to `useStructureRun`, and on an "ok" answer closes the dialog before passing on the new
 * id. A failed answer leaves the dialog open, with what was typed and a message below the fields.
 * `FieldMenu` serves both the color and the permission, each fed by a fixed list of options.
 */
import { type FormEvent, type ReactNode, useId, useState } from 'react'
import { STRUCTURE_NAME_MAX, spaceLetter, type TaskRole } from '../../../bridge/tasks/space-tree'
import { TASK_SWATCHES, type TaskSwatch } from '../../../bridge/tasks/task-colors'
import { Button } from '../../shared/controls/button'
import { cx } from '../../shared/cx'
import { FIELD_CLASS } from '../../shared/fields/field-class'
import { FormError } from '../../shared/fields/form-error'
import { Switch } from '../../shared/fields/switch'
import { DialogContent } from '../../shared/overlays/dialog-content'
import { ModalDialog } from '../../shared/overlays/modal-dialog'
import { MenuItem, PopupMenu } from '../../shared/overlays/popup-menu'
import { usePopupMenu } from '../../shared/overlays/use-popup-menu'
import { useRead } from '../../shared/reads/use-read'
import { TaskIcon } from '../common/task-icon'
import { InitialChip, TONE_FILL } from './place-marks'
import { STRUCTURE_COPY, SWATCH_NAMES } from './structure-copy'
import { type Answer, nameProblem, useStructureRun } from './use-structure-run'

type Option<Key> = { readonly key: Key; readonly label: string; readonly leading?: ReactNode }

const DOT_CLASS = 'size-3.5 shrink-0 rounded-full'
/**
 * 'none' stands for no color because `FieldMenu` takes only string keys; it is turned into null
 * before it reaches the chip or the request.
 */
const COLOR_OPTIONS: readonly Option<TaskSwatch | 'none'>[] = [
  { key: 'none', label: STRUCTURE_COPY.none, leading: <span className={cx(DOT_CLASS, 'border border-edge')} /> },
  ...TASK_SWATCHES.map((key) => ({
    key,
    label: SWATCH_NAMES[key],
    leading: <span className={cx(DOT_CLASS, TONE_FILL[key])} />,
  })),
]
const ROLE_OPTIONS: readonly Option<TaskRole>[] = [
  { key: 'member', label: STRUCTURE_COPY.fullEdit },
  { key: 'viewer', label: STRUCTURE_COPY.viewOnly },
]
const FIELD_ROW_CLASS = 'flex min-h-9 items-center justify-between gap-4'

/** Only owners and admins may. False until the profile is known for this very workspace key. */
export function useCanCreateSpaces(workspaceKey: string | null): boolean {
  // A profile call that throws is logged and becomes null, so it ends as false, just like an
  // answer that is not "ok" or a role outside the two listed.
  async function read() {
    const answer = await vemra.account.profile().catch((error) => {
      console.warn('tasks.role_unread', error)
      return null
    })
    return answer?.status === 'ok' && ['owner', 'admin'].includes(answer.profile.role)
  }
  // The comparison with `true` turns a state that is not yet known into false, so callers get a
  // plain boolean.
  return useRead({ key: workspaceKey, read, rejected: false, logName: 'tasks.role_unread' }).state === true
}

type CreateSpaceDialogProps = { readonly onClose: () => void; readonly onCreated: (spaceId: string) => void }

export function CreateSpaceDialog({ onClose, onCreated }: CreateSpaceDialogProps) {
  // Prefix for the ids that tie the title, labels and error to their elements, so that they stay
  // unique on the page.
  const id = useId()
  const [typedName, setTypedName] = useState('')
  const [color, setColor] = useState<TaskSwatch | 'none'>('none')
  const [defaultRole, setDefaultRole] = useState<TaskRole>('member')
  const [isPrivate, setPrivate] = useState(false)
  // Trimmed once, so that the check, the chip, the button and the request agree: " Ops " is sent
  // as "Ops". The input keeps `typedName`, or a space typed at the end of a word would vanish at
  // once.
  const name = typedName.trim()
  const { busy, error, setError, run } = useStructureRun(name)
  const swatch = color === 'none' ? null : color

  async function create(event: FormEvent) {
    // Without this the browser would submit the form itself and load the page anew.
    event.preventDefault()
    // `run` has no guard of its own, so a second submit during the request would send it twice.
    if (busy) return
    // A name of spaces only is '' by now, so it stops here with the "required" message and nothing
    // is sent.
    const problem = nameProblem(name)
    if (problem) return setError(problem)
    // Wrapped in a function because `run` marks itself busy and clears the old error before it
    // sends.
    const send = () => vemra.tasks.createSpace({ name, swatch, defaultRole, isPrivate })
    const created = await run(send, 'Space', 'create', spaceRefusal)
    // Null means that `run` has already set the message, so there is nothing more to show here.
    if (!created) return
    onClose()
    onCreated(created.id)
  }

  // The submit button has a reason to be disabled only while the trimmed name is empty; a name
  // that is too long is left to `nameProblem`.
  const actions = (
    <>
      <Button variant="secondary" size="bar" disabled={busy} onClick={onClose}>
        {STRUCTURE_COPY.cancel}
      </Button>
      <Button type="submit" size="bar" busy={busy} disabledReason={name ? null : STRUCTURE_COPY.nameYourSpace}>
        {busy ? STRUCTURE_COPY.creating : STRUCTURE_COPY.create}
      </Button>
    </>
  )
  return (
    <ModalDialog open busy={busy} labelledBy={`${id}-title`} onRequestClose={onClose}>
      <form onSubmit={create}>
        <DialogContent isForm titleId={`${id}-title`} title={STRUCTURE_COPY.createSpace} actions={actions}>
          <div className="grid gap-1.5">
            <label htmlFor={`${id}-name`} className="type-strong">
              {STRUCTURE_COPY.name}
            </label>
            <div className="flex items-center gap-2">
              <InitialChip size="dialog" letter={spaceLetter(name)} tone={swatch} />
              <input
                id={`${id}-name`}
                data-autofocus
                value={typedName}
                placeholder={STRUCTURE_COPY.spacePlaceholder}
                autoComplete="off"
                maxLength={STRUCTURE_NAME_MAX}
                readOnly={busy}
                {...(error && { 'aria-invalid': true, 'aria-describedby': `${id}-error` })}
                onChange={({ target }) => {
                  setTypedName(target.value)
                  // The message was about the name as it was sent. Clearing it also drops
                  // `aria-invalid` and the reference to the error element, which is no longer
                  // drawn.
                  setError(null)
                }}
                className={cx(FIELD_CLASS, 'min-h-9 min-w-0 flex-1')}
              />
            </div>
          </div>
          <div className="grid gap-2">
            <FieldMenu
              label={STRUCTURE_COPY.color}
              options={COLOR_OPTIONS}
              selected={color}
              onSelect={setColor}
              disabled={busy}
            />
            <FieldMenu
              label={STRUCTURE_COPY.defaultPermission}
              options={ROLE_OPTIONS}
              selected={defaultRole}
              onSelect={setDefaultRole}
              disabled={busy}
            />
            <div className={FIELD_ROW_CLASS}>
              <label htmlFor={`${id}-private`} className="type-strong">
                {STRUCTURE_COPY.private}
              </label>
              <Switch id={`${id}-private`} checked={isPrivate} onChange={setPrivate} disabled={busy} />
            </div>
          </div>
          {error && (
            <div id={`${id}-error`}>
              <FormError>{error}</FormError>
            </div>
          )}
        </DialogContent>
      </form>
    </ModalDialog>
  )
}

/**
 * Words the statuses that need their own text for a space. For others it gives null, and `run`
 * falls back to `structureFailure`: 'signed-out' becomes “Couldn’t create the Space. Sign in again
 * to continue.”
 */
function spaceRefusal({ status }: Answer): string | null {
  if (status === 'name-taken') return STRUCTURE_COPY.spaceNameTaken
  if (status === 'refused') return STRUCTURE_COPY.createSpaceRefused
  return status === 'unavailable' ? STRUCTURE_COPY.createSpaceMaybe : null
}

type FieldMenuProps<Key> = {
  readonly label: string
  readonly options: readonly Option<Key>[]
  readonly selected: Key
  readonly onSelect: (key: Key) => void
  readonly disabled: boolean
}

/** A labelled choice of one among a few. */
function FieldMenu<Key extends string>({ label, options, selected, onSelect, disabled }: FieldMenuProps<Key>) {
  // The trigger is named by its label and its value together, so with no color chosen it reads
  // "Color None".
  const id = useId()
  // `findIndex` gives -1 for a key that is not among the options; `Math.max` lifts that to 0, so
  // the first option is shown and is where the menu starts.
  const selectedIndex = Math.max(
    0,
    options.findIndex(({ key }) => key === selected),
  )
  // The trigger, the popup and its items share this one object. Each item's `index` must be its
  // position in `options`, which `itemCount` and `initialIndex` also count by.
  const menu = usePopupMenu({ itemCount: options.length, initialIndex: selectedIndex, align: 'end' })
  return (
    <div className={FIELD_ROW_CLASS}>
      <span id={`${id}-label`} className="type-strong">
        {label}
      </span>
      <div {...menu.rootProps}>
        <button
          type="button"
          {...menu.triggerProps}
          aria-labelledby={`${id}-label ${id}-value`}
          disabled={disabled}
          className={cx(FIELD_CLASS, 'flex min-h-9 w-40 items-center gap-2 text-start')}
        >
          {options[selectedIndex]?.leading}
          <span id={`${id}-value`} className="flex-1 truncate">
            {options[selectedIndex]?.label}
          </span>
          <TaskIcon name="caret" className="size-4 text-secondary" />
        </button>
        {menu.open && (
          <PopupMenu menu={menu} label={label}>
            {options.map((option, index) => (
              <MenuItem
                key={option.key}
                menu={menu}
                index={index}
                label={option.label}
                icon={option.leading}
                checked={option.key === selected}
                onSelect={() => onSelect(option.key)}
              />
            ))}
          </PopupMenu>
        )}
      </div>
    </div>
  )
}
