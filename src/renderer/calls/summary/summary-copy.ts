import type { SectionStatus } from '../../../bridge/calls/call-record'

export const AGENT_PANE_COPY = {
  summaryLabel: 'Summary',
  summaryEmpty: 'There was nothing to sum up.',
}

/** Follows the section's name: "Summary couldn't be written." */
export const SECTION_STATUS_REASONS: Readonly<Record<SectionStatus['status'], string>> = {
  ok: 'is ready',
  empty: 'found nothing to tell',
  failed: "couldn't be written",
  not_attempted: "hasn't been written yet",
  transcript_too_long: "wasn't written, because the call was too long",
}

const FLAG_NOTES: Readonly<Record<string, string>> = {
  transcript_incomplete: 'Parts of the call are missing from the transcript that this was written from.',
  speakers_unclear: 'Some of what was said may be put down to the wrong person.',
}

/** Caveats about a section. The server may raise flags that this version has no text for. */
export function sectionFlagNotes(flags: readonly string[]): string[] {
  return flags.flatMap((flag) => FLAG_NOTES[flag] ?? [])
}
