/*
 * Limits the shape and size of an ask card's answer: unknown keys are refused, a lone text may be
 * longer than one in a list, and `value` must be present even when it is null.
 */
import { z } from 'zod'
import { ASK_CARD_ANSWER_TEXT_MAX, ASK_CARD_MAX_ANSWER_VALUES, ASK_CARD_TEXT_KIND_ANSWER_MAX } from './ask-card-limits'

/**
 * A record has no size limit of its own, so `detail` counts its keys: ten pass, eleven fail.
 */
const MAX_DETAIL_ENTRIES = 10

const shortText = z.string().max(ASK_CARD_ANSWER_TEXT_MAX)

export const setupStepSchema = z.string().min(1).max(100)

/** What an answered ask card sends beside its message. */
export const cardAnswerSchema = z.strictObject({
  toolCallId: z.string().min(1).max(200),
  kind: z.enum(['yes_no', 'single_choice', 'multiple_choice', 'text']),
  value: z.union([
    z.string().max(ASK_CARD_TEXT_KIND_ANSWER_MAX),
    shortText.array().max(ASK_CARD_MAX_ANSWER_VALUES),
    z.null(),
  ]),
  skipped: z.boolean().optional(),
  later: z.boolean().optional(),
  dismissed: z.boolean().optional(),
  setupStep: setupStepSchema.optional(),
  detail: z
    .record(z.string().max(40), shortText)
    .refine((detail) => Object.keys(detail).length <= MAX_DETAIL_ENTRIES)
    .optional(),
})
export type CardAnswer = Readonly<z.infer<typeof cardAnswerSchema>>
