import { TaskIcon } from '../common/task-icon'
import { CutText, type PickerGroup } from '../pickers/picker-list'

type Named = { readonly id: string; readonly name: string }
type Space = Named & {
  readonly folders: readonly (Named & { readonly row: boolean; readonly lists: readonly Named[] })[]
}
/** The id of the list to mark, and of the list to leave out. */
type Options = { readonly current?: string | null; readonly without?: string | null }

/** The lists that tasks can be moved to, one group for each folder that has any. */
export function moveGroups(spaces: readonly Space[], { current, without }: Options): PickerGroup[] {
  const option = ({ id, name }: Named) => ({
    key: id,
    text: name,
    selected: id === current,
    content: (
      <>
        <TaskIcon name="listDots" className="size-4 text-secondary" />
        <CutText>{name}</CutText>
      </>
    ),
  })
  const groups = spaces.flatMap((space) =>
    space.folders.map((folder) => ({
      label: folder.row ? `${space.name} › ${folder.name}` : space.name,
      options: folder.lists.filter(({ id }) => id !== without).map(option),
    })),
  )
  return groups.filter(({ options }) => options.length > 0)
}
