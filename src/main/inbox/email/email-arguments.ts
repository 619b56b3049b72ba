/*
 * Sets the shape and length limits of the arguments that the e-mail methods take, as one tuple for
 * each method listed.
 */
import { z } from 'zod'
import { EMAIL_DRAFT_BODY_MAX, EMAIL_HELD_BODY_MAX } from '../../../bridge/inbox/email-drafts'
import { type ArgumentSchemas, idArgument } from '../../backend/argument-schemas'

/**
 * `holdEdit` has its own length limit and accepts null, which makes the service forget the edit.
 */
export const EMAIL_ARGUMENTS: ArgumentSchemas<'email'> = {
  save: z.tuple([z.object({ draftId: idArgument, draftBody: z.string().max(EMAIL_DRAFT_BODY_MAX) })]),
  sendReply: z.tuple([idArgument]),
  discard: z.tuple([idArgument]),
  writeShown: z.tuple([z.object({ draftId: idArgument, writeId: z.int().positive() })]),
  holdEdit: z.tuple([z.object({ draftId: idArgument, draftBody: z.string().max(EMAIL_HELD_BODY_MAX).nullable() })]),
}
