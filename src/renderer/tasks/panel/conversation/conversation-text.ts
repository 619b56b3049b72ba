// Who wrote a comment, what an activity event says, and why a write didn't work.
import type { TaskActivityEvent, TaskComment } from '../../../../bridge/tasks/task-conversation'
import { NOT_KNOWN } from '../../../shared/writes/settle'
import { mayBeDone, type NotDone } from '../../edits/save-failure'
import { valueText } from '../../values/task-text'
import { CONVERSATION_COPY } from './conversation-copy'
import type { ConversationRoster } from './use-roster'

const UNKNOWN_AUTHOR = 'Someone'
const AUTOMATION_NAME = 'Automation'

/**
 * Fields whose stored name would read badly in a sentence. One that isn't listed is shown under
 * its own name by activitySentence.
 */
const FIELD_NOUNS: ReadonlyMap<string, string> = new Map([
  ['title', 'name'],
  ['dueDate', 'due date'],
  ['plannedStartAt', 'start date'],
  ['timeEstimateMs', 'estimate'],
  ['listId', 'list'],
  ['parentIssueId', 'parent task'],
])

/**
 * The keys also define CommentAction, so a new action needs its opening sentence here before it
 * can be reported.
 */
const HEADS = {
  send: 'Your comment wasn’t sent.',
  edit: 'Your edit wasn’t saved.',
  delete: 'The comment wasn’t deleted.',
  react: 'Your reaction wasn’t saved.',
  pin: 'Couldn’t pin the comment.',
  unpin: 'Couldn’t unpin the comment.',
}
const NO_PERMISSION = 'You don’t have permission to do that on this task.'
const PICK_WORKSPACE = 'Pick a workspace and try again.'
/**
 * Typed by every status of a refusal, so a new status fails to compile until it has a reason.
 * pictureNotAdded reads this table too.
 */
const REASONS: Readonly<Record<CommentRefusal['status'], string>> = {
  refused: NO_PERMISSION,
  forbidden: NO_PERMISSION,
  'not-found': 'This task no longer exists.',
  'comment-gone': 'That comment no longer exists.',
  'not-taken': 'Vemra doesn’t take this on this task.',
  'not-available': 'This needs a newer version of Vemra.',
  'signed-out': 'Sign in again to continue.',
  unavailable: 'We couldn’t reach Vemra. Check your connection and try again.',
  'needs-workspace': PICK_WORKSPACE,
  'workspace-archived': PICK_WORKSPACE,
  'not-provisioned': PICK_WORKSPACE,
  'not-configured': PICK_WORKSPACE,
  thrown: 'Try again in a moment.',
}

export type CommentAction = keyof typeof HEADS
export type CommentRefusal = NotDone<'addComment' | 'editComment' | 'deleteComment' | 'react' | 'pinComment'>

/** `id` is null when there is no face to show. */
export type ShownAuthor = { readonly name: string; readonly agent: boolean; readonly id: string | null }

/**
 * Ids are compared without case. Agents, automations and imported authors are never own, whatever
 * their id or name.
 */
export const isOwn = ({ author }: TaskComment, userId: string) =>
  author.kind === 'person' && author.id.toLowerCase() === userId.toLowerCase()

/**
 * Takes the roster once and returns the lookup that a CommentContext carries as `authorOf`.
 */
export function authorFor(roster: ConversationRoster) {
  return ({ author }: TaskComment): ShownAuthor => {
    switch (author.kind) {
      case 'person':
        // Somebody the roster doesn't know is called "Someone" but keeps the id, so PersonFace is
        // still used. Only authors with a null id fall back to an initial.
        return { name: roster.person(author.id) ?? UNKNOWN_AUTHOR, agent: false, id: author.id }
      case 'agent':
        return { name: roster.agent(author.id) ?? CONVERSATION_COPY.agent, agent: true, id: author.id }
      case 'imported':
        return { name: author.name, agent: false, id: null }
      default:
        return { name: author.kind === 'automation' ? AUTOMATION_NAME : UNKNOWN_AUTHOR, agent: false, id: null }
    }
  }
}

/**
 * Unlike a comment's author, an actor may bring a recorded name. The roster's name wins over it,
 * and "Someone" comes last.
 */
export function activityActor({ actor }: TaskActivityEvent, roster: ConversationRoster) {
  if (actor.kind === 'automation') return { name: actor.name ?? AUTOMATION_NAME, agent: false }
  // The kind doubles as the name of the roster's lookup, `person` or `agent`, so a further kind
  // would need its own branch above.
  const known = actor.id === null ? null : roster[actor.kind](actor.id)
  return { name: known ?? actor.name ?? UNKNOWN_AUTHOR, agent: actor.kind === 'agent' }
}

/** What follows the actor's name. */
export function activitySentence(
  { field, to, fieldLabel, valueRedacted }: TaskActivityEvent,
  roster: ConversationRoster,
  statuses: readonly { readonly key: string; readonly label: string }[],
): string {
  const value = valueText(field, to)
  switch (field) {
    case 'status': {
      if (value === null) return 'cleared the status'
      // The event's own label comes first, then the label of the matching status. A key found in
      // neither is made readable: "in_review" becomes "in review".
      const label = fieldLabel ?? statuses.find(({ key }) => key === value)?.label ?? value.replaceAll('_', ' ')
      return `set status to ${label}`
    }
    case 'assigneeUserId':
      // Tests for truth rather than null, so an empty value also reads as unassigned. An id that
      // the roster no longer has gets a phrase instead of being shown raw.
      return value ? `assigned this to ${roster.person(value) ?? 'a former team member'}` : 'unassigned this'
    case 'assigneeAgentId':
      return value ? `assigned this to ${roster.agent(value) ?? 'an agent that no longer exists'}` : 'unassigned this'
    case 'customField': {
      const noun = fieldLabel ?? 'a custom field'
      // Has to come before the value is looked at: a redacted value that reads as null would
      // otherwise be reported as cleared.
      if (valueRedacted) return `updated ${noun}`
      return value === null ? `cleared ${noun}` : `set ${noun} to ${value}`
    }
    default: {
      // A null `dueDate` reads "cleared the due date", and a `title` with the value Plan reads
      // "set name to Plan".
      const noun = FIELD_NOUNS.get(field) ?? field
      return value === null ? `cleared the ${noun}` : `set ${noun} to ${value}`
    }
  }
}

/**
 * A write that may have gone through is sorted out first, because every opening in HEADS claims
 * that it failed. Otherwise the opening and the reason are joined, as in "Your comment wasn’t
 * sent. Sign in again to continue."
 */
export function commentNotDone(answer: CommentRefusal, action: CommentAction): string {
  if (mayBeDone(answer)) return NOT_KNOWN
  const { status } = answer
  // Pinning that throws gives the opening alone, without the advice to try again in a moment.
  if (status === 'thrown' && (action === 'pin' || action === 'unpin')) return HEADS[action]
  return `${HEADS[action]} ${REASONS[status]}`
}

/**
 * The first two statuses belong to pictures and have no entry in REASONS, so they must return
 * before the table is read.
 */
export function pictureNotAdded({ status }: NotDone<'addCommentPicture'>): string {
  if (status === 'too-large') return 'That picture is larger than 4 MB.'
  if (status === 'not-a-picture') return 'Only PNG, JPEG or WebP pictures can be added.'
  return `The picture wasn’t added. ${REASONS[status]}`
}
