import type { PlaceKind, PlaceTarget } from '../../bridge/tasks/space-tree'
import { pathSegment } from '../backend/api/path-segment'

const BASE = '/api/desktop/tasks'
const PLURAL: Readonly<Record<PlaceKind, string>> = { space: 'spaces', folder: 'folders', list: 'lists' }

/** Every path of the service is built here, so that no id can lead to another route. */
export function tasksPath(...segments: readonly string[]): string {
  return [BASE, ...segments.map(pathSegment)].join('/')
}

/** A space, folder or list, or something under it. */
export function pathOf({ kind, id }: PlaceTarget, ...segments: readonly string[]): string {
  return tasksPath(PLURAL[kind], id, ...segments)
}
