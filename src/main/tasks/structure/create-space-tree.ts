/*
 * Fetches the whole tree of spaces, folders and lists in one call and shapes it for display. The
 * reply is parsed level by level, then `toSpaces` converts each space and hands its folders to
 * `toFolder`. Colours become tones and swatches on the way. Folders that exist only to hold lists
 * stay in the tree but are marked, so their lists aren't lost.
 */
import { z } from 'zod'
import { readableList } from '../../../bridge/readable-list'
import type { ServiceAnswer } from '../../../bridge/service-answer'
import { type SpaceTree, spaceLetter, type TreeFolder } from '../../../bridge/tasks/space-tree'
import { swatchOf } from '../../../bridge/tasks/task-colors'
import { askRoute } from '../../backend/api/ask-route'
import type { Requests } from '../../backend/api/create-calls-requests'
import { mapWorkspaceRefusal, missingRoute } from '../../backend/api/refusals'
import { spaceTone } from '../records/task-records'
import { textOrNull } from '../records/task-replies'
import { tasksPath } from '../tasks-path'

const TREE_PATH = tasksPath('tree')

/**
 * The part that spaces, folders and lists have in common. Each level extends it with its own
 * fields.
 */
const placeSchema = z.object({ id: z.string(), name: z.string(), color: textOrNull })
const folderSchema = placeSchema.extend({
  role: textOrNull,
  /** It holds the lists that lie directly in the space. */
  folderless: z.boolean().optional(),
  /** The person may see some of its lists, but not the folder. */
  parentHidden: z.boolean().optional(),
  lists: readableList(placeSchema.extend({ icon: textOrNull })),
})
/**
 * `listIcons` is unknown so that an unexpected value can't fail the tree. Anything but `true` is
 * treated as absent.
 */
const treeSchema = z.object({
  spaces: readableList(placeSchema.extend({ icon: textOrNull, role: textOrNull, folders: readableList(folderSchema) })),
  listIcons: z.unknown().optional(),
})

/** Reads the spaces, folders and lists that the person can see. */
export function createSpaceTree(requests: Requests) {
  return {
    async tree(): Promise<ServiceAnswer<{ readonly spaces: SpaceTree }>> {
      const answer = await askRoute(requests, {
        route: 'tasks-tree',
        request: { method: 'GET', path: TREE_PATH },
        reply: treeSchema,
        refused: mapWorkspaceRefusal(requests, missingRoute),
      })
      // An older server takes "tree" for the id of a task.
      if (answer.status === 'not-found') return { status: 'not-available' }
      return answer.status === 'ok' ? { status: 'ok', spaces: toSpaces(answer.reply) } : answer
    },
  }
}

function toSpaces({ spaces, listIcons }: z.infer<typeof treeSchema>): SpaceTree {
  // An empty icon gives way to the letter too, because of `||`. The reply has one `listIcons`
  // flag, which is copied to every space, and is left out entirely when it isn't set.
  return spaces.map(({ id, name, color, icon, role, folders }) => ({
    id,
    name,
    tone: spaceTone(color),
    letter: icon || spaceLetter(name),
    swatch: swatchOf(color),
    role,
    ...(listIcons === true && { listIcons }),
    folders: folders.map(toFolder),
  }))
}

function toFolder(sent: z.infer<typeof folderSchema>): TreeFolder {
  // False for a folder that isn't shown as a row of its own. With `parentHidden` and the role
  // 'lead', the result has `row: false` and `role: null`, but still carries its lists.
  const row = !sent.folderless && !sent.parentHidden
  return {
    id: sent.id,
    name: sent.name,
    row,
    tone: spaceTone(sent.color),
    swatch: swatchOf(sent.color),
    role: row ? sent.role : null,
    lists: sent.lists.map(({ color, ...list }) => ({ ...list, tone: spaceTone(color) })),
  }
}
