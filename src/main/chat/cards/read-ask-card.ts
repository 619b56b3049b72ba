/*
 * Reads question cards out of tool calls, and finds in a saved thread which of those questions
 * were answered. For a card, the result is checked first, then the settled card or the call's
 * arguments, and bodyOf last shapes the part that differs by kind; a failure at any of these steps
 * gives null. For answers, one pass over the messages moves each call id from asked to waiting to
 * answered, so the messages must come oldest first. Both halves share the result schema, so they
 * agree on what a valid result is.
 */
import { z } from 'zod'
import {
  ASK_CARD_ANSWER_TEXT_MAX,
  ASK_CARD_MAX_ANSWER_VALUES,
  ASK_CARD_MAX_OPTIONS,
  ASK_CARD_OPTION_LABEL_MAX,
} from '../../../bridge/chat/ask-card-limits'
import { setupStepSchema } from '../../../bridge/chat/card-answer'
import type { AskBody, AskToolCard } from '../../../bridge/chat/chat-tool-card'
import { isSlackRequest } from '../../../bridge/chat/slack-request'
import type { SavedMessage } from '../../backend/streams/to-ask-rows'
import { type CardInput, type CardLink, readJson } from './card-input'

export const ASK_CARD_TOOL = 'ask_card'
/** In the metadata of the message that answered a card. */
const CARD_ANSWER_KEY = 'cardAnswer'

const flag = z.boolean().optional()
/**
 * Trimming runs before the length checks, so a label of blanks fails, and 'A' and 'A ' count as
 * the same choice further on.
 */
const label = z.string().trim().min(1).max(ASK_CARD_OPTION_LABEL_MAX)
/**
 * Each option is reduced to its label before the check for repeats: two labels 'A' make a set of
 * size 1 against a length of 2, which fails. The minimum is 1 here because singleChoice sets its
 * own stricter one.
 */
const options = z
  .array(z.object({ label }).transform((option) => option.label))
  .min(1)
  .max(ASK_CARD_MAX_OPTIONS)
  .refine((labels) => new Set(labels).size === labels.length, 'A choice is listed twice')

// The records are closed: a card with a field that this app doesn't know is left to the web app.
const common = z.strictObject({
  title: z.string().trim().min(1).max(500),
  allowSkip: flag,
  allowLater: flag,
  skipLabel: label.optional(),
  justBuild: flag,
  setupStep: setupStepSchema.optional(),
  interviewStep: z.unknown().optional(),
})
const yesNo = common.extend({
  kind: z.literal('yes_no'),
  yesLabel: label.optional(),
  noLabel: label.optional(),
  noLink: z.strictObject({ href: z.string().trim().min(1).max(2_000) }).optional(),
})
/**
 * One option passes only together with clientOption, and bodyOf then gives null for such a card.
 */
const singleChoice = common
  .extend({ kind: z.literal('single_choice'), options, allowOther: flag, clientOption: flag })
  .refine((args) => args.options.length >= 2 || args.clientOption, 'Two choices at least')
/**
 * Picks are counted before repeats are removed, so 'A' picked twice fails with a maxSelect of 1.
 * Without maxSelect the limit is Infinity and any number passes. otherLabel may not equal an
 * option, or two entries would read the same.
 */
const multipleChoice = common
  .extend({
    kind: z.literal('multiple_choice'),
    options,
    allowAddYourOwn: flag,
    variant: z.enum(['chips', 'rows']).optional(),
    selected: label.array().max(ASK_CARD_MAX_OPTIONS).default([]),
    maxSelect: z.int().min(1).max(ASK_CARD_MAX_ANSWER_VALUES).optional(),
    otherLabel: label.optional(),
    submitLabel: label.optional(),
  })
  .refine((args) => args.selected.every((picked) => args.options.includes(picked)), 'A picked choice is not a choice')
  .refine(({ selected, maxSelect = Infinity }) => selected.length <= maxSelect, 'Too many picked')
  .refine((args) => args.options.every((option) => option !== args.otherLabel), 'Other is a choice')
const text = common.extend({
  kind: z.literal('text'),
  placeholder: z.string().trim().max(ASK_CARD_ANSWER_TEXT_MAX).default(''),
  multiline: flag,
})
/**
 * The kind selects which schema applies. Skip and Later exclude each other because the finished
 * card has room for one dismissal.
 */
const askCardArgsSchema = z
  .discriminatedUnion('kind', [yesNo, singleChoice, multipleChoice, text])
  .refine(({ allowSkip, allowLater }) => !(allowSkip && allowLater), 'Skip or Later, not both')

/**
 * The card is a loose object on purpose: it keeps unknown fields, so that the closed schemas can
 * still see them and turn the card down. A plain object would strip them first.
 */
const askCardResultSchema = z.object({
  ok: z.literal(true),
  status: z.enum(['awaiting_answer', 'shown']),
  /** The card as the server settled it. It wins over the call's arguments. */
  card: z.looseObject({}).optional(),
})
const savedCardAnswerSchema = z.object({ toolCallId: z.string().min(1).max(200) })

export function readAskCard({ id, argumentsJson, result, answer, link }: CardInput): AskToolCard | null {
  const settled = readJson(askCardResultSchema, result)
  if (!settled) return null
  // A settled card that fails the schema ends in null. It does not fall back to the arguments,
  // which may differ from what the server decided.
  const args = settled.card
    ? askCardArgsSchema.safeParse(settled.card).data
    : readJson(askCardArgsSchema, argumentsJson)
  // The schema lets interviewStep through with any value, and this line rejects it. An explicit
  // null counts as present too.
  if (!args || args.interviewStep !== undefined) return null
  const body = bodyOf(args, link)
  if (!body) return null
  const skip = args.allowSkip ? 'skip' : null
  // An empty string is still an answer, so the test is against null and not for a filled text.
  return {
    type: 'ask',
    toolCallId: id,
    title: args.title,
    dismissal: args.allowLater ? 'later' : skip,
    skipLabel: args.skipLabel ?? null,
    justBuild: args.justBuild ?? false,
    setupStep: args.setupStep ?? null,
    body,
    answer: answer === null ? null : { text: answer },
  }
}

function bodyOf(args: z.infer<typeof askCardArgsSchema>, link: CardLink): AskBody | null {
  switch (args.kind) {
    case 'yes_no': {
      const noLink = args.noLink ? link(args.noLink.href) : null
      // A link that was asked for but not accepted drops the whole card, because a No without its
      // link would act differently from what was asked.
      if (args.noLink && !noLink) return null
      return { kind: args.kind, yesLabel: args.yesLabel ?? null, noLabel: args.noLabel ?? null, noLink }
    }
    case 'single_choice':
      // A missing allowOther means true, as does a missing allowAddYourOwn below; only an explicit
      // false turns them off.
      return args.clientOption ? null : { kind: args.kind, options: args.options, allowOther: args.allowOther ?? true }
    case 'multiple_choice':
      return {
        kind: args.kind,
        options: args.options,
        allowAddYourOwn: args.allowAddYourOwn ?? true,
        rows: args.variant === 'rows',
        selected: [...new Set(args.selected)],
        maxSelect: args.maxSelect ?? null,
        otherLabel: args.otherLabel ?? null,
        submitLabel: args.submitLabel ?? null,
      }
    case 'text':
      return { kind: args.kind, placeholder: args.placeholder, multiline: args.multiline ?? false }
  }
}

export const isCardAnswer = (metadata: SavedMessage['metadata']) =>
  savedCardAnswerSchema.safeParse(metadata?.[CARD_ANSWER_KEY]).success

/** By tool call id. A card's own answer closes only that card; a typed one every card that waits, and a request to Slack none. */
export function savedCardAnswers(messages: readonly SavedMessage[]): ReadonlyMap<string, string> {
  // Holds ask_card calls whose result has not come yet. Results of other tools find no id here and
  // are passed over.
  const withoutResult = new Set<string>()
  const waiting = new Set<string>()
  const answers = new Map<string, string>()
  for (const { role, content, toolCalls, toolCallId, metadata } of messages) {
    if (role === 'agent') {
      for (const { id, name } of toolCalls ?? []) if (name === ASK_CARD_TOOL) withoutResult.add(id)
    } else if (role === 'tool' && toolCallId && withoutResult.delete(toolCallId)) {
      // The delete in the condition above succeeds once for each recorded call, so a second result
      // for it is ignored. A card that was only 'shown' does not start to wait.
      if (readJson(askCardResultSchema, content)?.status === 'awaiting_answer') waiting.add(toolCallId)
    } else if (role === 'user') {
      const mark = savedCardAnswerSchema.safeParse(metadata?.[CARD_ANSWER_KEY]).data
      // A typed message takes the ids that wait at this point; a card asked later stays open.
      const answered = mark ? [mark.toolCallId] : isSlackRequest(content ?? '') ? [] : [...waiting]
      for (const id of answered) {
        // The first answer stands: once an id has left the waiting set, a later message marked for
        // it changes nothing. A message without content answers with ''.
        if (waiting.delete(id)) answers.set(id, content ?? '')
      }
    }
  }
  return answers
}
