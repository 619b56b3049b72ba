/*
 * Builds the card for a proposed action from the call and, once it is there, its result. Without a
 * result the card is pending; with one it becomes staged, a choice of folder or refused, tested in
 * that order, and a result that fits none of these gives null. proposalTool supplies the label and
 * the fallback title, and the result may then replace the title.
 */
import { z } from 'zod'
import { actionTypeLabel } from '../../../bridge/chat/action-type-labels'
import type { DecksChoice, ProposalToolCard } from '../../../bridge/chat/chat-tool-card'
import { humanizeToolName } from '../../../bridge/chat/humanize-tool-name'
import { type CardInput, readJson } from './card-input'
import { proposalTool } from './proposal-tool'

const DECKS_CHOICE_REASON = 'company_decks_choice'
const DECKS_CHOICE_LEAD = 'Which folder holds your company’s decks?'

/**
 * A wrong type, a blank or too long a text becomes undefined and does not fail the whole result. A
 * summary of 501 characters thus gives way to the title.
 */
const optionalText = (max: number) => z.string().trim().min(1).max(max).optional().catch(undefined)

/**
 * Loose, because ok, reason, error, folders and the flags in proposalTitle are read later as
 * unknown values and tested there.
 */
const proposalResultSchema = z.looseObject({
  actionId: optionalText(200),
  summary: optionalText(500),
  title: optionalText(500),
  /** The refusal for the person. `error` is the one for the model, and is never shown. */
  message: optionalText(500),
  question: optionalText(2_000),
})
type ProposalResult = z.infer<typeof proposalResultSchema>

/**
 * One folder with a bad id, name or url fails the whole list. A bad createdLabel only turns into
 * null.
 */
const decksFoldersSchema = z
  .object({
    id: z.string().trim().min(1).max(256),
    name: z.string().max(500),
    url: z.string().max(2_000),
    createdLabel: z.string().max(100).nullish().catch(null),
  })
  .array()
  .min(1)

export function readProposalCard(input: CardInput): ProposalToolCard | null {
  const tool = proposalTool(input.name)
  if (!tool) return null
  const titleArg = tool.titleArg && readJson(z.looseObject({}), input.argumentsJson)?.[tool.titleArg]
  const ownTitle = isFilled(titleArg) ? titleArg : (tool.fallbackTitle ?? humanizeToolName(input.name))
  const pending = {
    type: 'proposal',
    label: actionTypeLabel(tool.actionType),
    title: ownTitle,
    state: 'pending',
  } as const
  if (input.result === null) return pending

  const result = readJson(proposalResultSchema, input.result)
  if (!result) return null
  const card = { ...pending, title: proposalTitle(result, ownTitle) }
  // Both parts are needed: ok without a usable actionId falls through and ends in null, as there
  // is no action to point at.
  if (result.ok === true && result.actionId) return { ...card, state: 'staged', actionId: result.actionId }
  if (result.reason === DECKS_CHOICE_REASON) {
    const decks = decksChoice(result, input)
    return decks && { ...card, state: 'choose-folder', decks }
  }
  // Without an ok, a filled error text counts as a refusal. An error that is an object does not,
  // nor does an error beside ok: true.
  const isRefused = result.ok === false || (result.ok !== true && isFilled(result.error))
  if (!isRefused || tool.quietRefusal || result.reason === 'needs_list') return null
  return { ...card, state: 'refused', error: result.message ?? null }
}

const isFilled = (value: unknown): value is string => typeof value === 'string' && value.trim() !== ''

/** The summary of an action that needs nobody else's decision is written for the model. */
function proposalTitle(result: ProposalResult, ownTitle: string): string {
  // Only a real true counts, not the text 'true'. With appliedForYou set, the summary 'Sum' is
  // passed over and the call's own title 'Own' stays.
  const hasLanded = [result.selfConfirm, result.appliedForYou, result.autoApproved, result.resolved].includes(true)
  return hasLanded ? ownTitle : (result.summary ?? result.title ?? ownTitle)
}

function decksChoice(result: ProposalResult, { id: toolCallId, link }: CardInput): DecksChoice | null {
  const folders = decksFoldersSchema.safeParse(result.folders).data
  if (!folders) return null
  // Only the first line of the question is kept, so 'Which?\nWait.' gives 'Which?', and a blank
  // first line gives the standard lead. A folder with a blank name and the createdLabel 'May'
  // reads 'Untitled folder (May)'. An address that isn't https loses its link, but the folder can
  // still be chosen.
  return {
    toolCallId,
    question: result.question?.split('\n', 1)[0]?.trim() || DECKS_CHOICE_LEAD,
    folders: folders.map(({ id, name, url, createdLabel }) => ({
      id,
      label: `${name.trim() || 'Untitled folder'}${createdLabel ? ` (${createdLabel})` : ''}`,
      href: url.startsWith('https://') ? link(url) : null,
    })),
  }
}
