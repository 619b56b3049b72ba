import type { AnswerTool } from '../../../bridge/answers/ask-row'
import type { ChatToolCard } from '../../../bridge/chat/chat-tool-card'
import { humanizeToolName } from '../../../bridge/chat/humanize-tool-name'
import { toolSummary } from '../../shared/conversation/tool-summary'

/** The web app shows what these tools made. This app only links to it. */
const WEB_ONLY_TOOLS = new Set([
  'render_blocks',
  'edit_dashboard',
  'save_dashboard',
  'match_brand_template_deck',
  'change_brand_template_spot',
  'list_report_templates',
  'draw_report_deck',
  'clickup_import_space',
  'asana_import_space',
  'monday_import_space',
  'pandadoc_import_contracts',
  'draft_linkedin_post',
  'draft_newsletter',
  'suggest_link',
  'invoke_hired_agent',
  'ask_card',
  'request_connector',
])
const PROPOSAL_PREFIX = 'propose_'
const CHANGE = /^(set|update|create|add|remove|delete|pause|resume|rename|move|assign|archive|schedule)_/
const WORDS = new Map([
  ['set_agent_schedule', 'Changed when the agent runs'],
  ['pause_agent', 'Paused the agent'],
  ['resume_agent', 'Turned the agent back on'],
  ['rename_agent', 'Renamed the agent'],
  ['set_agent_status', 'Changed the agent’s status'],
  ['set_agent_model', 'Changed the agent’s model'],
  ['create_task', 'Created a task'],
  ['update_task', 'Updated a task'],
  ['delete_task', 'Deleted a task'],
  ['create_list', 'Created a list'],
  ['create_folder', 'Created a folder'],
  ['add_comment_to_task', 'Commented on a task'],
])

/** How one tool call shows under its answer. */
export type AnswerPart =
  | { readonly kind: 'card'; readonly tool: AnswerTool; readonly card: ChatToolCard }
  /** A change that succeeded, as a centred line. */
  | { readonly kind: 'event'; readonly tool: AnswerTool; readonly text: string }
  /** "line": always visible, with a link to the web app. "step": folded away with the others. */
  | { readonly kind: 'line' | 'step'; readonly tool: AnswerTool }

export function partOf(tool: AnswerTool): AnswerPart {
  const { card } = tool
  // A result that gives no card sends no piece, so the live call still holds its "pending" one.
  const isOutdated = card?.type === 'proposal' && card.state === 'pending' && tool.outcome.kind !== 'running'
  if (card && !isOutdated) return { kind: 'card', tool, card }
  if (isWebOnlyTool(tool.name)) return { kind: 'line', tool }
  const text = toolEvent(tool)
  return text ? { kind: 'event', tool, text } : { kind: 'step', tool }
}

export const stepText = ({ name, outcome }: AnswerTool) => toolSummary(name, outcome)

export function partText(part: AnswerPart): string | null {
  if (part.kind === 'card') return null
  return part.kind === 'event' ? part.text : stepText(part.tool)
}

/** Folds neighbours with the same text into one line. An item without a text never folds. */
export function collapseRepeats<Item>(items: readonly Item[], textOf: (item: Item) => string | null) {
  const lines: { item: Item; count: number; position: number }[] = []
  items.forEach((item, position) => {
    const last = lines.at(-1)
    const text = textOf(item)
    if (last && text !== null && text === textOf(last.item)) last.count += 1
    else lines.push({ item, count: 1, position })
  })
  return lines
}

function isWebOnlyTool(name: string): boolean {
  return WEB_ONLY_TOOLS.has(name) || (name.startsWith(PROPOSAL_PREFIX) && name !== PROPOSAL_PREFIX)
}

function toolEvent({ name, outcome: { kind } }: AnswerTool): string | null {
  const hasSucceeded = kind === 'done' || kind === 'status' || kind === 'count'
  return hasSucceeded && CHANGE.test(name) ? (WORDS.get(name) ?? humanizeToolName(name)) : null
}
