/*
 * Describes, as one zod tuple per operation, the arguments that calls which change or share
 * spaces, folders and lists may carry. Small schemas for a place, a position, a name or a colour
 * are built first and reused in the tuples, so a limit changed in one of them reaches every
 * operation that takes it. The finished map is spread into the argument table of the whole tasks
 * service.
 */
import { z } from 'zod'
import { PLACE_KINDS, STRUCTURE_NAME_MAX, TASK_ROLES } from '../../../bridge/tasks/space-tree'
import { TASK_SWATCHES } from '../../../bridge/tasks/task-colors'
import { type ArgumentSchemas, idArgument as id } from '../../backend/argument-schemas'
import { begunIn } from '../writes/write-arguments'

const place = z.object({ kind: z.enum(PLACE_KINDS), id })
const folderOrList = z.object({ kind: z.enum(['folder', 'list']), id })
const spaceOrFolder = z.object({ kind: z.enum(['space', 'folder']), id })
/**
 * Names one neighbour. If both ids arrive, the first member matches and zod strips `afterId`.
 */
const position = z.union([z.object({ beforeId: id }), z.object({ afterId: id })])
const name = z.string().min(1).max(STRUCTURE_NAME_MAX)
/**
 * Null is a value here, meaning no colour; leaving the key out is refused.
 */
const swatch = z.enum(TASK_SWATCHES).nullable()
const icon = z.string().min(1).max(100).nullable()
const role = z.enum(TASK_ROLES)
const email = z.string().min(1).max(320)

export const STRUCTURE_ARGUMENTS = {
  reorderInTree: z.tuple([folderOrList, position]),
  moveFolder: z.tuple([id, id, position.nullable()]),
  moveList: z.tuple([id, id, position.nullable()]),
  createSpace: z.tuple([z.object({ name, swatch, defaultRole: role, isPrivate: z.boolean() })]),
  createFolder: z.tuple([z.object({ spaceId: id, name, swatch })]),
  createList: z.tuple([z.object({ spaceId: id, folderId: id.nullable(), name })]),
  rename: z.tuple([place, name]),
  setListIcon: z.tuple([id, icon, begunIn]),
  setSpaceIcon: z.tuple([id, icon]),
  recolor: z.tuple([spaceOrFolder, swatch]),
  remove: z.tuple([place]),
  restoreSpace: z.tuple([id, name.optional()]),
  restoreList: z.tuple([id, begunIn]),

  members: z.tuple([place]),
  addable: z.tuple([folderOrList]),
  addMember: z.tuple([place, z.union([z.object({ userId: id }), z.object({ email })]), role]),
  setMemberRole: z.tuple([place, id, role]),
  removeMember: z.tuple([place, id]),
  listGuests: z.tuple([id]),
  inviteGuest: z.tuple([id, email]),
  removeGuest: z.tuple([id, z.union([z.object({ invitationId: id }), z.object({ userId: id })])]),
} satisfies Partial<ArgumentSchemas<'tasks'>>
