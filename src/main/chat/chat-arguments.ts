import { z } from 'zod'
import type { ArgumentSchemas } from '../backend/argument-schemas'

export const CHAT_ARGUMENTS = {
  linkPreview: z.tuple([z.url({ protocol: /^https$/ })]),
} satisfies ArgumentSchemas<'chat'>
