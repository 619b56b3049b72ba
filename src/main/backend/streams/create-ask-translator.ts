import { z } from 'zod'
import { NEXT_STEP_LIMIT, type StreamPiece } from '../../../bridge/answers/stream-piece'
import { classifyToolResult } from './classify-tool-result'
import type { AgentEvent } from './read-ask-stream'

const NEXT_STEP_EVENT = 'next_step_suggestions'

const filledText = z.string().regex(/\S/)
const nextStepEnvelope = z.object({ items: z.unknown().array() })
const nextStepItem = z.object({ label: filledText, prompt: filledText })

type Translation = { readonly pieces: readonly StreamPiece[]; readonly stop: boolean }

/**
 * Turns the events of one agent run into pieces, and decides when its stream is over:
 *
 *   running -> finished   at RUN_FINISHED; reading goes on until the first CUSTOM event, which may hold next steps
 *   running -> failed     at RUN_ERROR; reading stops at once
 */
export function createAskTranslator() {
  const openTexts = new Set<string>()
  let terminal: 'finished' | 'failed' | null = null

  function openText(messageId: string): StreamPiece[] {
    if (openTexts.has(messageId)) return []
    openTexts.add(messageId)
    return [{ kind: 'text-start', messageId }]
  }

  function closeText(messageId: string): StreamPiece[] {
    return openTexts.delete(messageId) ? [{ kind: 'text-end', messageId }] : []
  }

  const closeAllTexts = () => [...openTexts].flatMap(closeText)

  function whileRunning(event: AgentEvent): StreamPiece[] {
    switch (event.type) {
      case 'RUN_STARTED':
        return [{ kind: 'run-started' }]
      case 'TEXT_MESSAGE_START':
        return openText(event.messageId)
      case 'TEXT_MESSAGE_CONTENT': {
        const { messageId, delta } = event
        return delta === '' ? [] : [...openText(messageId), { kind: 'text', messageId, delta }]
      }
      case 'TEXT_MESSAGE_END':
        return closeText(event.messageId)
      case 'TOOL_CALL_START':
        return [{ kind: 'tool-start', toolCallId: event.toolCallId, name: event.toolCallName }]
      case 'TOOL_CALL_RESULT':
        return [{ kind: 'tool-result', toolCallId: event.toolCallId, outcome: classifyToolResult(event.content) }]
      case 'RUN_FINISHED':
        terminal = 'finished'
        return [...closeAllTexts(), { kind: 'finished' }]
      case 'RUN_ERROR':
        terminal = 'failed'
        return [...closeAllTexts(), { kind: 'failed', message: event.message }]
      case 'TOOL_CALL_ARGS':
      case 'TOOL_CALL_END':
      case 'CUSTOM':
        return []
    }
  }

  return {
    push(event: AgentEvent): Translation {
      if (terminal === 'failed') return { pieces: [], stop: true }
      if (terminal === 'finished') return afterFinish(event)
      return { pieces: whileRunning(event), stop: event.type === 'RUN_ERROR' }
    },

    /** The closing pieces. What the run said about its own end wins over a cancel. */
    finish(cancelled: boolean): StreamPiece[] {
      return [...closeAllTexts(), { kind: 'ended', reason: terminal ?? (cancelled ? 'cancelled' : 'broken') }]
    },
  }
}

function afterFinish(event: AgentEvent): Translation {
  if (event.type !== 'CUSTOM') return { pieces: [], stop: false }
  const labels = event.name === NEXT_STEP_EVENT ? nextStepLabels(event.value) : []
  return { pieces: labels.length > 0 ? [{ kind: 'next-steps', labels }] : [], stop: true }
}

/** The follow-up questions that an agent suggests, from a live event or a saved message. */
export function nextStepLabels(envelope: unknown): string[] {
  const items = nextStepEnvelope.safeParse(envelope).data?.items ?? []
  return items.flatMap((item) => nextStepItem.safeParse(item).data?.label ?? []).slice(0, NEXT_STEP_LIMIT)
}
