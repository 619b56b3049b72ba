import { z } from 'zod'

const keptTextSchema = z.object({
  content: z.string(),
  /** The saved text that it was typed on. */
  baseContent: z.string(),
  /** What was already sent for it since its base. */
  sent: z.string().array().readonly(),
  why: z.enum(['unsaved', 'too-long', 'conflict', 'failed']),
  /** In milliseconds since the epoch. */
  since: z.number(),
})

const asideCopySchema = z.object({ id: z.string(), content: z.string(), since: z.number().optional() })

/** What was typed into one brief, document or task description and is not saved yet. */
export const keptBriefSchema = z.object({
  kind: z.enum(['space', 'folder', 'list', 'document', 'task-description']),
  placeId: z.string(),
  workspace: z.string(),
  slug: z.string().nullable(),
  title: z.string(),
  text: keptTextSchema.nullable(),
  /** Whole earlier texts that lost their place, oldest first. */
  aside: asideCopySchema.array().readonly(),
})
export type KeptBrief = Readonly<z.infer<typeof keptBriefSchema>>

/**
 * What a service keeps for itself. A "file-upload" holds the name of a file that is being added. All others come back in
 * their own box, unsent. A "draft" is a chat message or a comment.
 */
const UNSENT_KINDS = ['email-reply', 'agent-answer', 'draft', 'file-upload'] as const
export type UnsentKind = (typeof UNSENT_KINDS)[number]

/** Every kind of text in the file of one person's kept texts. */
export const keptRecordSchema = keptBriefSchema.extend({
  kind: z.enum([...keptBriefSchema.shape.kind.options, ...UNSENT_KINDS]),
})
export type KeptRecord = Readonly<z.infer<typeof keptRecordSchema>>

export const keepRequestSchema = z.object({
  userId: z.string().min(1),
  brief: keptBriefSchema,
  /** What happened to the text. It goes into the log. */
  event: z.enum([
    'typed',
    'undone',
    'saved',
    'answer-recovered',
    'set-aside',
    'restored',
    'paused',
    'failed',
    'kept-mine',
    'took-newer',
  ]),
})
export type KeepRequest = Readonly<z.infer<typeof keepRequestSchema>>
