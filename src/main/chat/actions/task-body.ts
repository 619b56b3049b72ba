import type { TaskBody } from '../../../bridge/chat/proposal-body'
import { calendarDayLabel } from '../../../bridge/time/calendar-day-label'
import { type Payload, textOf } from './payload-fields'

/** By the words that agents use. */
const PRIORITIES: ReadonlyMap<unknown, string> = new Map([
  ['urgent', 'Urgent'],
  ['high', 'High'],
  ['medium', 'Medium'],
  ['low', 'Low'],
])
/** The lookbehind starts a match only where a word does, which keeps the search linear. */
const EMAIL_IN_TEXT = /(?<![^\s@“”"<>(),;])([^\s@“”"<>(),;]+)@([^\s@“”"<>(),;]*[^\s@“”"<>(),;.])/g

export function taskBody(actionType: string, payload: Payload): TaskBody {
  const assigneeUserId = textOf(payload.assignee_user_id)
  const assigneeName = textOf(payload.assignee_name)
  const due = calendarDayLabel(textOf(payload.due_date))
  return {
    kind: 'task',
    title: textOf(payload.title),
    description: textOf(payload.description),
    rows: [
      { label: 'List', value: textOf(payload.list_name) ?? '—' },
      { label: 'Folder', value: textOf(payload.agency_client_name) ?? '—' },
      { label: 'Priority', value: PRIORITIES.get(payload.priority) ?? 'No priority' },
      { label: 'Assignee', value: assigneeName ?? (assigneeUserId ? 'Workspace member' : 'Unassigned') },
      ...(due ? [{ label: 'Due', value: due }] : []),
    ],
    ownerNotice: ownerNotice(payload),
    ownerChoice: offersOwnerChoice(actionType, payload) ? { assigneeUserId, assigneeName } : null,
  }
}

/** Only this type's approval names the assignee, so only here can the person pick one. */
export const offersOwnerChoice = (actionType: string, payload: Payload) =>
  actionType === 'vemra_task_create' && ownerNotice(payload) !== null

function ownerNotice(payload: Payload): string | null {
  const proposed = textOf(payload.proposed_owner_name)
  const resolution = textOf(payload.assignee_resolution)
  if (!proposed || !resolution) return null
  const reason = resolution === 'unresolved' ? 'is not in this workspace.' : 'matches more than one workspace member.'
  const outcome = textOf(payload.assignee_user_id)
    ? `The task will be assigned to ${textOf(payload.assignee_name) ?? 'the chosen member'}.`
    : 'The task will be created unassigned.'
  return maskEmailsInText(`“${proposed}” ${reason} ${outcome}`)
}

/** "maren@example.com" becomes "m••••@e••••••.com". */
function maskEmailsInText(text: string): string {
  return text.replace(EMAIL_IN_TEXT, (_address, local: string, domain: string) => {
    const labels = domain.split('.')
    const masked = labels.length > 1 ? [...labels.slice(0, -1).map(mask), labels.at(-1)].join('.') : `${domain[0]}••`
    return `${mask(local)}@${masked}`
  })
}

function mask(word: string): string {
  const [first, ...rest] = word
  return first ? first + '•'.repeat(Math.max(rest.length, 1)) : ''
}
