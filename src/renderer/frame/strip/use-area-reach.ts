import { useKeptPages } from '../../shared/reads/kept-pages'
import { workspaceToRead } from '../../shared/workspace/use-workspaces'
import { AREA_PAGES } from '../area-pages'
import type { AreaId } from '../areas'

/** Reads an area ahead as soon as the pointer or the keyboard comes near it. */
export function useAreaReach(userId: string) {
  const kept = useKeptPages()
  return (area: AreaId) => {
    const workspace = kept && workspaceToRead(kept.workspaces)
    if (kept && workspace !== null && area !== 'settings') AREA_PAGES[area]?.prefetch?.(kept, workspace, userId)
  }
}
