import { z } from 'zod'
import type { ChatToolCard, LinkToolCard } from '../../../bridge/chat/chat-tool-card'
import { type CardInput, readJson } from './card-input'
import { proposalTool } from './proposal-tool'
import { ASK_CARD_TOOL, readAskCard } from './read-ask-card'
import { readProposalCard } from './read-proposal-card'

const LINK_TOOL = 'suggest_link'

const suggestLinkArgsSchema = z.object({
  label: z.string().trim().min(1).max(200),
  href: z.string().trim().min(1).max(2_000),
  description: z.string().trim().max(500).optional().catch(undefined),
})

/** No card is always safe: the call then shows as a step with a link to the web app. */
export function readToolCard(input: CardInput): ChatToolCard | null {
  if (input.name === ASK_CARD_TOOL) return readAskCard(input)
  if (input.name === LINK_TOOL) return readLinkCard(input)
  return readProposalCard(input)
}

export const mayBecomeCard = (name: string) =>
  name === ASK_CARD_TOOL || name === LINK_TOOL || proposalTool(name) !== null

/** It waits for the result, whatever that says, so that a saved thread shows what the stream did. */
function readLinkCard({ argumentsJson, result, link }: CardInput): LinkToolCard | null {
  const args = readJson(suggestLinkArgsSchema, argumentsJson)
  if (!args || result === null) return null
  return { type: 'link', label: args.label, href: link(args.href), description: args.description || null }
}
