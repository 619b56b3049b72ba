import { z } from 'zod'
import type { AnswerRow, AnswerTool, AskRow, QuestionRow } from '../../../bridge/answers/ask-row'
import type { ChatToolCard } from '../../../bridge/chat/chat-tool-card'
import { readableList } from '../../../bridge/readable-list'
import { classifyToolResult } from './classify-tool-result'
import { nextStepLabels } from './create-ask-translator'

const uuidOrNone = z.guid().optional().catch(undefined)

/** One message of a thread, as the messages routes of calls and chats give it. */
export const savedMessage = z.object({
  id: z.string(),
  /** "user", "agent" or "tool". Other roles are passed over. */
  role: z.string(),
  content: z.string().nullish(),
  createdAt: z.string(),
  createdByUserId: uuidOrNone,
  metadata: z
    .looseObject({
      agentId: uuidOrNone,
      turnFailed: z.unknown().optional(),
      nextStepSuggestions: z.unknown().optional(),
    })
    .nullish(),
  toolCalls: z.object({ id: z.string(), name: z.string(), arguments_json: z.string().nullish() }).array().nullish(),
  toolCallId: z.string().nullish(),
  attachments: readableList(
    z.object({
      id: z.string(),
      fileName: z.string().nullable().default(null),
      mimeType: z.string(),
      sizeBytes: z.number(),
    }),
  ).nullish(),
})
export type SavedMessage = Readonly<z.infer<typeof savedMessage>>

export type ReadCard = (
  call: { readonly id: string; readonly name: string; readonly argumentsJson: string | null },
  result: string | null,
) => ChatToolCard | null

/** The server saves an answer as several messages: tool calls, their results, then the text. They become one row. */
export function toAskRows(messages: readonly SavedMessage[], readCard: ReadCard = () => null): AskRow[] {
  const results = toolResults(messages)
  const rows: AskRow[] = []
  /** An answer that has used tools and has no text yet. */
  let pending: AnswerRow | null = null

  function toolsOf({ toolCalls }: SavedMessage): AnswerTool[] {
    return (toolCalls ?? []).map(({ id, name, arguments_json }) => {
      const result = results.get(id) ?? null
      const card = readCard({ id, name, argumentsJson: arguments_json ?? null }, result)
      return { name, outcome: classifyToolResult(result), ...(card && { card }) }
    })
  }

  for (const sent of messages) {
    // Some agents write only line breaks before they use a tool.
    const message = sent.content?.trim() ? sent : { ...sent, content: null }
    const { role, content, metadata } = message
    if (role !== 'user' && role !== 'agent') continue
    if (pending && (role === 'user' || pending.agentId !== metadata?.agentId)) {
      rows.push(pending)
      pending = null
    }
    if (role === 'user') {
      if (content || message.attachments?.length) rows.push(questionRow(message))
      continue
    }
    const answer = answerRow(message, toolsOf(message), pending)
    if (content) rows.push(answer)
    pending = content || answer.tools.length === 0 ? null : answer
  }
  if (pending) rows.push(pending)

  const newest = rows.findLast((row) => row.kind === 'question' || row.markdown !== '')
  return rows.map((row) => (row.kind === 'answer' && row !== newest ? { ...row, nextSteps: [] } : row))
}

/** By tool call id. Of several results for one call, the first counts. */
function toolResults(messages: readonly SavedMessage[]): ReadonlyMap<string, string | null> {
  const results = new Map<string, string | null>()
  for (const { role, toolCallId, content } of messages) {
    if (role === 'tool' && toolCallId && !results.has(toolCallId)) results.set(toolCallId, content ?? null)
  }
  return results
}

function questionRow({ id, content, createdAt, metadata, attachments, createdByUserId }: SavedMessage): QuestionRow {
  return {
    kind: 'question',
    id,
    text: content ?? '',
    createdAt,
    unanswered: metadata?.turnFailed === true,
    ...(attachments?.length && { attachments }),
    ...(createdByUserId && { authorUserId: createdByUserId }),
  }
}

/** The answer so far: what the agent did before this message, and the message itself. */
function answerRow(message: SavedMessage, tools: readonly AnswerTool[], before: AnswerRow | null): AnswerRow {
  const { id, content, createdAt, metadata } = message
  return {
    kind: 'answer',
    id: content ? id : (before?.id ?? id),
    markdown: content ?? '',
    tools: [...(before?.tools ?? []), ...tools],
    nextSteps: nextStepLabels(metadata?.nextStepSuggestions),
    ...(metadata?.agentId && { agentId: metadata.agentId }),
    createdAt: before?.createdAt ?? createdAt,
  }
}
