/*
 * Holds the wording of the conversation and the reactions it offers. Fixed texts sit in one
 * object, and small functions build those that depend on a name, a count or a state. The emoji
 * table feeds the picker, the quick buttons, the check for known reactions and the spoken labels.
 */
import { counted } from '../../../../bridge/counted'
import { PANEL_COPY } from '../../../shared/tasks/panel-copy'

export const CONVERSATION_COPY = {
  heading: 'Comments and activity',
  newest: 'Newest first',
  oldest: 'Oldest first',
  loading: 'Loading the conversation…',
  notAvailable: 'The conversation needs a newer version of Vemra.',
  gone: PANEL_COPY.detailGone,
  commentsFailed: 'The conversation couldn’t be read.',
  tryAgain: 'Try again',
  reactionsFailed: 'Reactions couldn’t be read.',
  olderNotShown: 'Older activity isn’t shown.',
  eventsFailed: 'The activity couldn’t be read.',
  empty: 'No comments yet. Start the conversation below.',

  // The composer
  composerLabel: 'Comment',
  composerPlaceholder: 'Write a comment, or @ to mention somebody',
  send: 'Send',
  sending: 'Sending…',
  sendHint: 'Ctrl+Enter or ⌘Enter',
  cancel: 'Cancel',
  uploadingPicture: 'Adding the picture…',
  mentionList: 'People and agents',
  mentionNone: 'No one matches',

  // A comment
  agent: 'Agent',
  agentUpdate: 'Agent update',
  picture: 'Picture',
  pictureMissing: 'This picture can’t be shown.',
  pinned: 'Pinned',
  pin: 'Pin',
  unpin: 'Unpin',
  pinLocked: 'Only people who can change this task can pin a comment.',
  reply: 'Reply',
  viewOnly: PANEL_COPY.viewOnly,
  edit: 'Edit',
  delete: 'Delete',
  importedNoDelete: 'This comment came from another tool. Delete it there.',
  editLabel: 'Edit comment',
  save: 'Save',
  addReaction: 'Add reaction',
  moreActions: 'More actions',
  commentActions: 'Comment actions',

  // A thread
  reply1: 'reply',
  replies: 'replies',
  collapse: 'collapse',
  replyLabel: 'Reply',
  replyPlaceholder: 'Write a reply',
}

/**
 * Order matters here, since a Map keeps its keys as they were inserted and the pickers show them
 * that way. Lookups compare the exact string, so the same heart without its variation selector
 * would not be found.
 */
const EMOJI_NAMES: ReadonlyMap<string, string> = new Map([
  ['👍', 'thumbs up'],
  ['✅', 'check mark'],
  ['👀', 'eyes'],
  ['❤️', 'heart'],
  ['🎉', 'party popper'],
  ['🙌', 'raised hands'],
  ['🙏', 'thanks'],
  ['😄', 'smile'],
  ['🤔', 'thinking face'],
  ['🔥', 'fire'],
  ['🚀', 'rocket'],
  ['👎', 'thumbs down'],
])
/**
 * Twelve emoji fill two rows of the card's six columns. Adding one starts a third row.
 */
export const REACTION_EMOJI = [...EMOJI_NAMES.keys()]
/**
 * The first two entries, thumbs up and check mark. Reordering the table changes the quick buttons.
 */
export const QUICK_REACTION_EMOJI = REACTION_EMOJI.slice(0, 2)

export const isReaction = (emoji: string) => EMOJI_NAMES.has(emoji)
/**
 * An emoji without a name here stands for itself, so a label is never left blank.
 */
export const emojiName = (emoji: string) => EMOJI_NAMES.get(emoji) ?? emoji

/**
 * Only the second part is lower-cased, as it lands mid-sentence: "Newest first. Switch to oldest
 * first".
 */
export const sortSays = (current: string, other: string) => `${current}. Switch to ${other.toLowerCase()}`
export const reactWith = (name: string) => `React with ${name}`
export const repliesTo = (name: string) => `Replies to ${name}`

/**
 * Spoken in place of the button's content, where the emoji is hidden from screen readers and
 * `mine` shows only as color.
 */
export function reactionSays(emoji: string, count: number, mine: boolean): string {
  return `${emojiName(emoji)}, ${counted(count, 'reaction')}${mine ? ', including yours' : ''}`
}

/**
 * Names what a press will do, not the present state: an open group says "Hide".
 */
export function showUpdates(count: number, open: boolean): string {
  return `${open ? 'Hide' : 'Show'} ${counted(count, 'update')}`
}
