import { A2UI_ROOT_ID, childIdsOf } from '../../contract/surface-spec'
import type { A2uiSurface } from '../catalogue/component-schema'
import { deleteNode } from './delete-node'

/** The components that pages list: those directly under the root. */
export function a2uiCardIds({ components }: A2uiSurface): readonly string[] {
  const root = components.find(({ id }) => id === A2UI_ROOT_ID)
  return root ? childIdsOf(root) : []
}

/** The specification without the cards that a viewer may not see. `null` when nothing would be left, or one can't go. */
export function projectA2uiSpecForViewer(spec: A2uiSurface, denied: ReadonlySet<string>): A2uiSurface | null {
  const cards = a2uiCardIds(spec)
  const gone = cards.filter((id) => denied.has(id))
  if (gone.length === 0) return spec
  if (gone.length === cards.length) return null
  let projected = spec
  for (const id of gone) {
    const edited = deleteNode(projected, id)
    if (!edited.ok) return null
    projected = edited.spec
  }
  return projected
}
