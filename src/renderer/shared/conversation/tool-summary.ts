/*
 * Turns a tool's name and its outcome into a line of text, with the wording chosen by the kind of
 * outcome.
 */
import type { ToolOutcome } from '../../../bridge/answers/stream-piece'
import { humanizeToolName } from '../../../bridge/chat/humanize-tool-name'
import { counted } from '../../../bridge/counted'

/** One line about a tool step: "Search transcript — 3 results". */
export function toolSummary(toolName: string, outcome: ToolOutcome): string {
  const name = humanizeToolName(toolName)
  // There is no default, so a new kind of outcome needs its own case here to get a line.
  switch (outcome.kind) {
    case 'running':
      return `Running ${name}…`
    case 'used':
      return `Used ${name}`
    case 'failed':
      // An empty detail would leave a dash with nothing after it.
      return outcome.detail ? `${name} failed — ${outcome.detail}` : `${name} failed`
    case 'count':
      // Zero is caught before `counted`, to read "no results" rather than a number.
      if (outcome.count === 0) return `${name} — no results`
      return `${name} — ${counted(outcome.count, 'result')}`
    case 'status':
      return `${name} — ${outcome.status}`
    case 'done':
      return name
  }
}
