/*
 * Offers what can be added at a row of the tree and creates it there. The panel has two steps told
 * apart by one state: without a chosen option it shows a menu, with one it shows the name form.
 * Each option carries its own request, already bound to the right space and folder, so the form
 * needn't know where the new item goes. After a success the panel closes first and then hands the
 * scope of the new item to onCreated.
 */
import { useState } from 'react'
import { STRUCTURE_NAME_MAX, type TreeFolder, type TreeSpace } from '../../../bridge/tasks/space-tree'
import type { TaskSwatch } from '../../../bridge/tasks/task-colors'
import { watchPerson } from '../../shared/navigation/watch-person'
import { TaskIcon } from '../common/task-icon'
import { folderScope, listScope } from '../screen/placed-scope'
import { STRUCTURE_COPY, spaceAddDenied, structureDone } from '../structure/structure-copy'
import { SwatchPicker } from '../structure/swatch-picker'
import { nameProblem, useStructureRun } from '../structure/use-structure-run'
import { NameForm } from './name-form'
import { canEdit, type TreeItem } from './tree-model'
import { TreeMenuItems, TreePopover } from './tree-popover'
import type { TreeChanges } from './use-tree-changes'

export const ADD_LABELS = {
  space: STRUCTURE_COPY.addToSpace,
  folder: STRUCTURE_COPY.addToFolder,
  list: STRUCTURE_COPY.addToList,
}

type NewChildOption = {
  readonly label: string
  readonly placeholder: string
  readonly entity: 'Folder' | 'List'
  /**
   * Null when the person may add it, else the text that says why not.
   */
  readonly disabledReason: string | null
  readonly submit: (name: string, swatch: TaskSwatch | null) => ReturnType<typeof vemra.tasks.createList>
}

type NewChildPanelProps = {
  readonly item: TreeItem
  readonly anchor: HTMLElement
  readonly onClose: () => void
  readonly onCreated: TreeChanges['onCreated']
}

/** Asks what to add at a row, then for its name. */
export function NewChildPanel({ item, anchor, onClose, onCreated }: NewChildPanelProps) {
  // Null is the first step, the menu. Choosing an option leads to the form, and going back sets it
  // to null again.
  const [option, setOption] = useState<NewChildOption | null>(null)
  const [typedName, setTypedName] = useState('')
  const [swatch, setSwatch] = useState<TaskSwatch | null>(null)
  const { busy, error, setError, run } = useStructureRun(typedName.trim())

  // This return must stay below all the hooks, since their order has to be the same in both steps.
  if (!option) {
    const items = newChildOf(item).map((offered) => ({
      label: offered.label,
      icon: <TaskIcon name={offered.entity === 'Folder' ? 'treeFolder' : 'treeList'} />,
      disabledReason: offered.disabledReason,
      onSelect: () => setOption(offered),
    }))
    return (
      <TreePopover anchor={anchor} role="menu" label={ADD_LABELS[item.kind]} onClose={onClose}>
        <TreeMenuItems items={items} />
      </TreePopover>
    )
  }

  const { entity, submit } = option
  const isFolder = entity === 'Folder'

  async function create() {
    // Trimmed once, so the name that is checked, sent and mentioned in the note is the same: '
    // Ideas ' is created as 'Ideas'.
    const name = typedName.trim()
    const problem = nameProblem(name)
    if (problem) return setError(problem)
    // Taken before the request so that it covers the whole wait. It goes on to onCreated together
    // with the new scope.
    const hasGoneOn = watchPerson()
    const created = await run(() => submit(name, swatch), entity, 'create')
    // After a failure the panel stays open with the typed name, and the form shows the error of
    // the hook.
    if (!created) return
    // Closing can move the focus back to the row, so it comes before onCreated and can't undo what
    // that does.
    onClose()
    onCreated(
      (isFolder ? folderScope : listScope)(item.space.id, created.id),
      structureDone.created(entity, name),
      hasGoneOn,
    )
  }
  // Clears everything typed or picked, so that a name, a colour or an error of one option doesn't
  // turn up in the form of another.
  function back() {
    setOption(null)
    setTypedName('')
    setSwatch(null)
    setError(null)
  }

  return (
    <TreePopover anchor={anchor} role="dialog" label={option.label} onClose={onClose}>
      <NameForm
        label={isFolder ? STRUCTURE_COPY.folderName : STRUCTURE_COPY.listName}
        placeholder={option.placeholder}
        name={typedName}
        maxLength={STRUCTURE_NAME_MAX}
        busy={busy}
        error={error}
        backLabel={STRUCTURE_COPY.back}
        submitLabel={busy ? STRUCTURE_COPY.creating : STRUCTURE_COPY.create}
        onName={setTypedName}
        onBack={back}
        onSubmit={create}
      >
        {isFolder && (
          <div className="grid gap-1">
            <span className="text-secondary type-caption">{STRUCTURE_COPY.color}</span>
            <SwatchPicker label={STRUCTURE_COPY.folderColor} selected={swatch} onPick={setSwatch} disabled={busy} />
          </div>
        )}
      </NameForm>
    </TreePopover>
  )
}

/** Folders don't nest: a new one always goes into the space. */
function newChildOf({ kind, space, folder }: TreeItem): readonly NewChildOption[] {
  const copy = STRUCTURE_COPY
  switch (kind) {
    case 'space':
      return [folderOption(space), listOption(space, null, copy.newListUncategorized, copy.uncategorizedPlaceholder)]
    case 'folder':
      return [folderOption(space), listOption(space, folder, copy.newList, copy.listPlaceholder)]
    case 'list':
      // A list holds no children, so what is added here becomes its sibling, in the same folder or
      // directly in the space when there is none.
      return [listOption(space, folder, copy.newSiblingList, copy.siblingPlaceholder)]
  }
}

/**
 * The role in the space decides, also when this is offered at a folder, because the folder is
 * created in the space.
 */
function folderOption(space: TreeSpace): NewChildOption {
  return {
    label: STRUCTURE_COPY.newFolder,
    placeholder: STRUCTURE_COPY.folderPlaceholder,
    entity: 'Folder',
    disabledReason: canEdit(space.role) ? null : spaceAddDenied('folder'),
    submit: (name, swatch) => vemra.tasks.createFolder({ spaceId: space.id, name, swatch }),
  }
}

function listOption(space: TreeSpace, folder: TreeFolder | null, label: string, placeholder: string): NewChildOption {
  // The nearest container decides both the right and the text. For a list in folder F of space S
  // the role in F counts and F's id is sent; without a folder the role in S counts and folderId is
  // null.
  const denied = folder ? STRUCTURE_COPY.listCreateDenied : spaceAddDenied('list')
  return {
    label,
    placeholder,
    entity: 'List',
    disabledReason: canEdit((folder ?? space).role) ? null : denied,
    // The swatch is left out: only the folder form has a picker for it.
    submit: (name) => vemra.tasks.createList({ spaceId: space.id, folderId: folder?.id ?? null, name }),
  }
}
