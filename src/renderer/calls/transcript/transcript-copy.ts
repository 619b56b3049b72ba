/*
 * Holds the wording of the transcript, as fixed texts and as functions for labels and
 * announcements that depend on a count or a time.
 */
import { counted, plural } from '../../../bridge/counted'

export const TRANSCRIPT_COPY = {
  heading: 'Transcript',
  searchTitle: 'Search the transcript',
  searchToggle: 'Search the transcript',
  searchLabel: 'Search the transcript',
  truncatedTitle: "Your agents don't know the end of this call",
  truncatedBody: 'The transcript was too long for them. What you read here is complete.',
  unknownSpeaker: 'Unknown speaker',
  liveWaiting: 'What is said appears here.',
  pending: 'The transcript comes once the call is written up.',
  empty: 'This call has no transcript.',
  closedHint: 'Open it to see where a moment was said.',
  liveEarlierOmitted: 'What was said earlier comes with the finished transcript.',
}

export function transcriptLinesLabel(count: number): string {
  return plural(count, 'line')
}

/**
 * The same button either plays or only marks the line, so its label has to say which.
 */
export function transcriptLineTimeLabel(time: string, isSeekable: boolean): string {
  return isSeekable ? `Play from ${time}` : `Mark the line at ${time}`
}

/**
 * added covers only the new lines, total the whole transcript so far.
 */
export function liveTranscriptAnnouncement(added: number, total: number): string {
  return `${counted(added, 'new line')}, ${total} in all`
}

/**
 * Zero has a sentence of its own. Otherwise both forms are passed whole, because the verb changes
 * with the noun.
 */
export function transcriptMatchAnnouncement(count: number): string {
  if (count === 0) return 'No line matches'
  return plural(count, 'line matches', 'lines match')
}
