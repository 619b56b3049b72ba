/*
 * Builds the short line that tells what a decision touches, such as an agent, a task or a
 * recipient. `parts` picks candidate texts by action type, and `decisionAbout` tidies them, drops
 * those that repeat the title and joins the rest.
 */
import { type InboxDetails, oneLine } from '../../bridge/inbox/inbox-list'

const NO_SCHEDULE = 'No schedule'
const AGENT_CHANGES = new Set([
  'add_agent_rule',
  'delete_agent',
  'pause_agent',
  'rename_agent',
  'resume_agent',
  'run_agent',
  'update_agent_instructions',
])
const TASK_CHANGES = new Set(['update_task', 'delete_task'])
const TASK_CREATES = new Set(['vemra_task_create', 'create_issue'])
const LABEL_KEYS = ['title', 'name', 'subject', 'label', 'file_name']

type Detail = {
  readonly actionType: string | null
  /** The action's values after the change. */
  readonly payloadAfter: Readonly<Record<string, unknown>> | null
  readonly taskDestination: string | null
  readonly productName: string | null
}

/** What a decision is about, on one line, without repeating its title. */
export function decisionAbout(title: string | null, detail: Detail, details: InboxDetails | null): string | null {
  // Compared in lower case, so a piece that differs from the title just in capitals is dropped
  // too. Without a title nothing is dropped.
  const shownTitle = oneLine(title)?.toLowerCase()
  const pieces = parts(detail, details)
    .map(oneLine)
    .filter((piece) => piece !== null && piece.toLowerCase() !== shownTitle)
  return pieces.join(' · ') || null
}

function parts(detail: Detail, details: InboxDetails | null): (string | null | undefined)[] {
  const actionType = detail.actionType?.trim() ?? ''
  const send = details?.kind === 'decision' ? details.send : null
  // The payload is unchecked, so a value that isn't a string, such as 7, counts as absent.
  const value = (key: string) => {
    const found = detail.payloadAfter?.[key]
    return typeof found === 'string' ? oneLine(found) : null
  }

  // Comes first, so a message to be sent outranks the action type. Without a usable subject, the
  // first line of the trimmed body stands in.
  if (send) return [send.to, oneLine(send.subject) ?? send.body.trim().split('\n')[0]]
  if (actionType === 'set_agent_schedule') {
    return [value('target_agent_name'), value('mode') === 'clear' ? NO_SCHEDULE : value('schedule_label')]
  }
  if (AGENT_CHANGES.has(actionType)) return [value('target_agent_name')]
  if (TASK_CHANGES.has(actionType)) return [value('task_title'), value('list_name') ?? value('folder_name')]
  if (actionType === 'move_task') {
    const target = value('target_list_name')
    return [value('task_title'), target && `→ ${target}`]
  }
  if (TASK_CREATES.has(actionType)) {
    // `Ops` and `Q3` give `Ops / Q3`; one alone appears without the slash.
    const place = [value('folder_name'), value('list_name')].filter(Boolean).join(' / ')
    return [value('title') ?? value('name'), oneLine(detail.taskDestination) ?? place]
  }
  // For other action types, the first label key with text wins, in the order of the list.
  return [oneLine(detail.productName) ?? LABEL_KEYS.map(value).find(Boolean)]
}
