/*
 * Turns a draft into the short texts of its list row: a title, a second line, a chip and a time. A
 * missing text is treated as an empty one, so that the fallbacks from name to subject to preview
 * can test for emptiness alone. The current time comes in as an argument, which keeps the results
 * repeatable in a test.
 */
import { collapseWhiteSpace } from '../../../../bridge/collapse-white-space'
import type { EmailDraft } from '../../../../bridge/inbox/email-drafts'
import { DAY_MS } from '../../../../bridge/time/time-units'
import type { Tone } from '../../../shared/controls/tone-class'
import { MONTH_ABBREVIATIONS, WEEKDAY_ABBREVIATIONS } from '../../../shared/dates/day-text'
import { EMAIL_COPY } from '../email-copy'

/**
 * The cut is made before the white space is collapsed, so a long body isn't worked through whole
 * for one row.
 */
const PREVIEW_READ = 300

const oneLine = (text: string | null) => collapseWhiteSpace(text ?? '')

/** Empty when the sender gave no name. */
export const emailName = (draft: EmailDraft) => oneLine(draft.recipientName)

function emailPreview({ original, draftBody, outcome, question, nextStep, reason }: EmailDraft): string {
  // The message that came in goes first, and the reply is read when that one is empty.
  const text = oneLine(original.body.slice(0, PREVIEW_READ)) || oneLine(draftBody.slice(0, PREVIEW_READ))
  // A finished draft without any text gets an empty preview. The lines below are for the outcomes
  // that have something else to say.
  if (text !== '' || outcome === 'draft-ready') return text
  if (outcome === 'needs-input') return oneLine(question)
  // The fixed text backs up a missing reason, not the label of a next step.
  return nextStep ? oneLine(nextStep.label) : oneLine(reason) || EMAIL_COPY.noReplyExpected
}

/**
 * Empty parts are dropped before the join, so no separator is left dangling: "Offer" and "Hello"
 * give "Offer · Hello", and "Offer" alone stays "Offer".
 */
const emailRowLineTwo = (draft: EmailDraft) => [oneLine(draft.subject), emailPreview(draft)].filter(Boolean).join(' · ')

/**
 * Without a name the subject moves up to be the title. Without a subject too, the preview is the
 * title and the second line stays empty, so that the same text isn't shown twice. `named` tells
 * the row whether the title is a person's name.
 */
export function emailRowLines(draft: EmailDraft) {
  const name = emailName(draft)
  if (name !== '') return { title: name, lineTwo: emailRowLineTwo(draft), named: true }
  const subject = oneLine(draft.subject)
  const preview = emailPreview(draft)
  return { title: subject || preview, lineTwo: subject && preview, named: false }
}

/** A reply that only waits for approval is the usual case, and has none. */
export function emailChip({ outcome, nextStep, edited }: EmailDraft): { tone: Tone; label: string } | null {
  if (outcome === 'needs-input') return { tone: 'amber', label: 'Question' }
  if (outcome === 'cannot-reply')
    return nextStep ? { tone: 'blue', label: 'To do' } : { tone: 'gray', label: 'No reply' }
  return edited ? { tone: 'gray', label: EMAIL_COPY.edited } : null
}

/** "09:05", "Yesterday", "Tue" or "3 Mar", by local calendar days. Null for a time that can't be read. */
export function emailWhen(createdAt: string, now: number): string | null {
  const created = new Date(createdAt)
  if (Number.isNaN(created.getTime())) return null
  // `setHours` changes the new `Date` and returns its timestamp, so `created` keeps its time of
  // day for the lines below.
  const midnightOf = (time: Date | number) => new Date(time).setHours(0, 0, 0, 0)
  // Rounded because a day on which the clocks change has 23 or 25 hours: 23 / 24 and 25 / 24 both
  // have to come out as 1.
  const days = Math.round((midnightOf(now) - midnightOf(created)) / DAY_MS)
  // A time ahead of `now` gives zero or a negative count, and is shown as a time of day as well.
  if (days <= 0) return [created.getHours(), created.getMinutes()].map((part) => `${part}`.padStart(2, '0')).join(':')
  if (days === 1) return EMAIL_COPY.yesterday
  // Six days is the limit, since a draft from seven days ago would carry the same weekday as
  // today.
  if (days < 7) return WEEKDAY_ABBREVIATIONS[created.getDay()] ?? null
  return `${created.getDate()} ${MONTH_ABBREVIATIONS[created.getMonth()]}`
}
