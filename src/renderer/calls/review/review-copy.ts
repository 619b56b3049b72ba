/*
 * Holds the wording of the review as constants and as small functions that build labels,
 * announcements and result messages. Tables typed as a full `Record` make the compiler ask for
 * text when a section, decision or status is added. `countOf` supplies the counted nouns for the
 * approve labels and the inbox note, and `approveBatchMessage` turns the tallies of a batch
 * approval into one message with a tone.
 */
import type { SectionStatus } from '../../../bridge/calls/call-record'
import { counted } from '../../../bridge/counted'
import type { PanelMessage } from '../../shared/states/review-message-line'
import type { ApprovableSection, ReviewSection } from './review-items'

export type Decision = 'approve' | 'reject'

export const KIND_LABELS: Readonly<Record<ReviewSection, string>> = {
  actionItems: 'To-dos',
  decisions: 'Decisions',
  blockers: 'Blockers',
  questions: 'Questions',
}

export const REVIEW_COPY = {
  kindsLabel: 'What the call led to',
  pending: 'Waiting for approval',
  nothingWaiting: 'Nothing is waiting.',
  pendingInInbox: 'In the inbox',
  approve: 'Approve',
  reject: 'Reject',
  heldWithoutList: 'Can’t be approved until it has a task list',
  approved: 'Approved',
  rejected: 'Rejected',
  taskFailed: 'Approved, but the task couldn’t be created',
  recordFailed: 'Approved, but couldn’t be recorded',
  raised: 'Also raised',
  nothingRaised: 'Nothing of this kind came up in the call.',
  allAlreadyHandled: 'All of these had been handled already.',
}

export const FAILED_MESSAGE: Readonly<Record<Decision, string>> = {
  approve: 'Couldn’t confirm the approval. Try again.',
  reject: 'Couldn’t confirm the rejection. Try again.',
}

/**
 * Unlike the failed messages, these don't invite another try, since the decision may already have
 * gone through.
 */
export const UNKNOWN_MESSAGE: Readonly<Record<Decision, string>> = {
  approve: 'No answer came. It may have been approved.',
  reject: 'No answer came. It may have been rejected.',
}

export const APPROVAL_HINTS: Readonly<Record<ApprovableSection, string>> = {
  actionItems: 'An approved to-do becomes a task.',
  decisions: 'An approved decision is recorded for the workspace.',
}

/**
 * Partial, because blockers and questions have no hint; whoever reads it has to handle undefined.
 */
export const RAISED_HINTS: Readonly<Partial<Record<ReviewSection, string>>> = {
  actionItems: 'These aren’t tasks yet. Add them to a list to keep track of them.',
  decisions: 'Noted from the call. These need no approval.',
}

/** Continues a section's name, singular or plural: "To-dos couldn’t be written." */
export const SECTION_STATUS_REASONS: Readonly<Record<SectionStatus['status'], string>> = {
  ok: 'came through',
  empty: 'came up empty',
  failed: 'couldn’t be written',
  not_attempted: 'not written yet',
  transcript_too_long: 'couldn’t be written, because the call was too long',
}

/**
 * Keyed by plain strings, so a flag without a text is a failed lookup and not a type error.
 */
const FLAG_NOTES: ReadonlyMap<string, string> = new Map([
  ['transcript_incomplete', 'Parts of the call are missing from the transcript that this was written from.'],
  ['speakers_unclear', 'Some of what was said may be put down to the wrong person.'],
])

/** What to know before trusting a section. The server may raise flags that this version has no text for. */
export function sectionFlagNotes(flags: readonly string[]): string[] {
  // The `Set` drops repeats and keeps the order of first appearance, and a flag without a note
  // becomes an empty array that `flatMap` removes. Two `speakers_unclear` flags around an unknown
  // one give a single note.
  return [...new Set(flags)].flatMap((flag) => FLAG_NOTES.get(flag) ?? [])
}

const NOUNS: Readonly<Record<ApprovableSection, string>> = { actionItems: 'to-do', decisions: 'decision' }

/** "1 to-do", "3 decisions". */
export const countOf = (section: ApprovableSection, count: number) => counted(count, NOUNS[section])

export const approveKindLabel = (section: ApprovableSection, count: number) => `Approve ${countOf(section, count)}`
export const approveKindAnnouncement = (section: ApprovableSection, count: number) =>
  `Approving ${countOf(section, count)}`
export const approveItemLabel = (text: string) => `Approve: ${text}`
export const rejectItemLabel = (text: string) => `Reject: ${text}`
export const decisionAnnouncement = (decision: Decision, text: string) =>
  `${decision === 'approve' ? REVIEW_COPY.approved : REVIEW_COPY.rejected}: ${text}`
/**
 * Starts with a comma because it is appended to a heading, as in "Decisions 5, 2 waiting for
 * approval".
 */
export const pendingSuffix = (count: number) => `, ${count} waiting for approval`
export const dueText = (day: string) => `Due ${day}`
export const raisedBy = (speaker: string) => `Raised by ${speaker}`

export const todoReviewUnmatchedNote = (count: number) =>
  `The inbox has ${countOf('actionItems', count)} from this call that couldn’t be matched to this list.`

export const minuteLabel = (label: string, recordingSeekable: boolean) =>
  recordingSeekable ? `Go to ${label} in the recording` : `Show ${label} in the transcript`

type BatchCounts = Readonly<Record<'total' | 'approved' | 'alreadyHandled' | 'failed' | 'unknown', number>>

/**
 * The order of the checks sets the priority: failures, then missing answers, then nothing
 * approved, then success. For a total of 5 with 2 approved and 1 each handled, failed and unknown,
 * the text is "Approved 2 of 5 · 1 already handled. 1 failed — try again. No answer came for 1,
 * which may have been approved."
 */
export function approveBatchMessage({ total, approved, alreadyHandled, failed, unknown }: BatchCounts): PanelMessage {
  const handled = alreadyHandled > 0 ? ` · ${alreadyHandled} already handled` : ''
  const mayBe = unknown > 0 ? ` No answer came for ${unknown}, which may have been approved.` : ''
  if (failed > 0) {
    return { tone: 'error', text: `Approved ${approved} of ${total}${handled}. ${failed} failed — try again.${mayBe}` }
  }
  if (unknown > 0) return { tone: 'error', text: `Approved ${approved} of ${total}${handled}.${mayBe}` }
  // Reached only without failures or missing answers, so zero approved is taken to mean that the
  // items had been handled before. A total of 0 would get this text too.
  if (approved === 0) return { tone: 'info', text: REVIEW_COPY.allAlreadyHandled }
  return { tone: 'success', text: `Approved ${approved}${handled}` }
}
