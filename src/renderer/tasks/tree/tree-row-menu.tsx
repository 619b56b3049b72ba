/*
 * Shows a row's actions in a popover and carries out renaming and recolouring inside it, as
 * further steps of the same panel. Sharing, changing the icon and removing are handed to the owner
 * after the panel has closed. Both inner steps share one run state, so going back has to clear the
 * error of the step that is left. A successful write closes the panel before its note is passed
 * on.
 */
import { useState } from 'react'
import type { TaskSwatch } from '../../../bridge/tasks/task-colors'
import { Button } from '../../shared/controls/button'
import { FormError } from '../../shared/fields/form-error'
import { TaskIcon } from '../common/task-icon'
import { ownPlace } from '../screen/placed-scope'
import { SHARE_COPY } from '../share/share-copy'
import { ENTITY_OF, rowActionsLabel, STRUCTURE_COPY, structureDone } from '../structure/structure-copy'
import { SwatchPicker } from '../structure/swatch-picker'
import { nameProblem, useStructureRun } from '../structure/use-structure-run'
import { NameForm } from './name-form'
import { canEdit, canLead, shareOf, type TreeItem } from './tree-model'
import { type PopoverAnchor, type TreeMenuItem, TreeMenuItems, TreePopover } from './tree-popover'
import type { TreeChanges } from './use-tree-changes'

type TreeRowMenuProps = {
  readonly item: TreeItem
  readonly anchor: PopoverAnchor
  readonly changes: TreeChanges
  /** Asks for a confirmation. */
  readonly onRemove: () => void
  /** Of a space. */
  readonly onChangeIcon: () => void
  readonly onClose: () => void
}

/** A row's menu, with its steps for a new name and a new colour. */
export function TreeRowMenu({ item, anchor, changes, onRemove, onChangeIcon, onClose }: TreeRowMenuProps) {
  const { kind, id, name } = ownPlace(item)
  const entity = ENTITY_OF[kind]
  // A list has no colour of its own here: it would get that of its folder, or of the space if no
  // folder row holds it. The colour step is offered only for spaces and folders.
  const { swatch } = item.folder ?? item.space
  const [step, setStep] = useState<'menu' | 'rename' | 'color'>('menu')
  // Has no setter, so it keeps the name from the first render while `name` follows the tree.
  const [openedName] = useState(name)
  const [typedName, setTypedName] = useState(name)
  const { busy, error, setError, run } = useStructureRun(name)

  function finish(note: string) {
    onClose()
    changes.onChanged(note)
  }
  // Drops the typed text for the name as it is now. Clearing the error matters too, as `rename`
  // reads it to tell a first try from a repeated one.
  function backToMenu() {
    setStep('menu')
    setTypedName(name)
    setError(null)
  }
  // Say the menu opened on "Hall" and the row has since become "Main hall". Submitting the
  // untouched "Hall" just closes and leaves the newer name alone. With an error showing, the same
  // text is sent, because the person is then trying again. A name with a problem is stopped before
  // any of this, and outer spaces never count as a change.
  async function rename() {
    const newName = typedName.trim()
    const problem = nameProblem(newName)
    if (problem) return setError(problem)
    // A colleague may have renamed it since the menu was opened.
    if (newName === name || (newName === openedName && error === null)) return onClose()
    const done = await run(() => vemra.tasks.rename({ kind, id }, newName), entity, 'rename')
    if (done) finish(structureDone.renamed(entity, newName))
  }
  // Null is a valid choice that takes the colour away, and it selects a different note. Picking
  // the present colour closes without a request. The check for a list also narrows `kind` for the
  // call below.
  async function recolor(picked: TaskSwatch | null) {
    if (kind === 'list') return
    if (picked === swatch) return onClose()
    const done = await run(() => vemra.tasks.recolor({ kind, id }, picked), entity, 'recolor')
    if (done) finish(structureDone.recolored(entity, picked !== null))
  }
  // Builds a handler and doesn't run anything yet. The panel is told to close first, so what the
  // action opens doesn't have to share the screen with it.
  const afterClosing = (action: () => void) => () => {
    onClose()
    action()
  }

  return (
    <TreePopover
      anchor={anchor}
      role={step === 'menu' ? 'menu' : 'dialog'}
      label={rowActionsLabel(entity)}
      onClose={onClose}
    >
      {step === 'menu' && (
        <TreeMenuItems
          items={rowMenuOf(item, {
            members: afterClosing(() => changes.onShare(shareOf(item))),
            // Rename and colour only switch the step. The panel stays mounted, and its role
            // changes from menu to dialog.
            rename: () => setStep('rename'),
            icon: afterClosing(onChangeIcon),
            color: () => setStep('color'),
            remove: afterClosing(onRemove),
          })}
        />
      )}
      {step === 'rename' && (
        <NameForm
          label={STRUCTURE_COPY.nameOf(entity)}
          placeholder={STRUCTURE_COPY.nameOf(entity)}
          name={typedName}
          busy={busy}
          error={error}
          backLabel={STRUCTURE_COPY.cancel}
          submitLabel={busy ? STRUCTURE_COPY.saving : STRUCTURE_COPY.save}
          onName={setTypedName}
          onBack={backToMenu}
          onSubmit={rename}
        />
      )}
      {step === 'color' && (
        <div className="grid gap-3">
          <SwatchPicker
            autoFocus
            label={STRUCTURE_COPY.colorOf(entity)}
            selected={swatch}
            onPick={recolor}
            disabled={busy}
          />
          {error && <FormError>{error}</FormError>}
          <Button variant="secondary" size="small" className="justify-self-end" disabled={busy} onClick={backToMenu}>
            {STRUCTURE_COPY.cancel}
          </Button>
        </div>
      )}
    </TreePopover>
  )
}

/** A space hides what the person may not do. A folder shows it with the reason, and for a list the server decides. */
function rowMenuOf(
  item: TreeItem,
  on: Record<'members' | 'rename' | 'icon' | 'color' | 'remove', () => void>,
): TreeMenuItem[] {
  const members = { label: SHARE_COPY.members, icon: <TaskIcon name="person" />, onSelect: on.members }
  const rename = { label: STRUCTURE_COPY.rename, icon: <TaskIcon name="pencil" />, onSelect: on.rename }
  const icon = { label: STRUCTURE_COPY.changeIcon, icon: <TaskIcon name="smile" />, onSelect: on.icon }
  const color = { label: STRUCTURE_COPY.color, icon: <TaskIcon name="palette" />, onSelect: on.color }
  // Without `as const` the tone would widen to a plain string and no longer fit the menu item
  // type.
  const removal = { tone: 'danger', ruleAbove: true, onSelect: on.remove } as const
  const archive = { ...removal, label: STRUCTURE_COPY.archive, icon: <TaskIcon name="archive" /> }
  switch (item.kind) {
    case 'space':
      // A role of null passes `canLead`, so an unnamed role gets the full menu. Anyone else short
      // of lead sees just the members entry.
      return canLead(item.space.role) ? [members, rename, icon, color, archive] : [members]
    case 'folder': {
      const { role } = item.folder
      // The two checks differ for a member, who can rename and recolour but sees delete disabled
      // with its reason. A lead or a null role gets all three enabled.
      const disabledReason = canEdit(role) ? null : STRUCTURE_COPY.folderEditDenied
      return [
        { ...rename, disabledReason },
        { ...color, disabledReason },
        {
          ...removal,
          label: STRUCTURE_COPY.delete,
          icon: <TaskIcon name="trash" />,
          disabledReason: canLead(role) ? null : STRUCTURE_COPY.folderDeleteDenied,
        },
      ]
    }
    case 'list':
      // No role is consulted, so both entries are enabled for everyone and a refusal shows up only
      // once the request is sent.
      return [rename, archive]
  }
}
