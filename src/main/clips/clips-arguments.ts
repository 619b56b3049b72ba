import { z } from 'zod'
import { type ArgumentSchemas, idArgument as clipId } from '../backend/argument-schemas'

export const CLIPS_ARGUMENTS = {
  rename: z.tuple([clipId, z.string()]),
  remove: z.tuple([z.object({ clipId, fromVemra: z.boolean() })]),
  showInFolder: z.tuple([clipId]),
  share: z.tuple([clipId]),
  cancelShare: z.tuple([clipId]),
} satisfies ArgumentSchemas<'clips'>
