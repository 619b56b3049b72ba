/*
 * Decides what a card over the attached file says about the board's dates, and whether its window
 * can be compared with an earlier one. A card's pointer leads to its source entry and the payload
 * behind it; the note then depends on whether the board has a date range and the card follows it.
 * Notes and refusals rest on the same two range helpers, which compare days as text and count both
 * ends as inside.
 */
import { type A2uiBound, resolveA2uiBoundSource } from '../../contract/bound-answer'
import {
  type A2uiSourceLeaf,
  type A2uiSurfaceSpec,
  a2uiSourceEntryOf,
  isA2uiDerivedDescriptor,
  isDateRangeControl,
} from '../../contract/surface-spec'
import { boundTabularDataset } from './bound-tabular-dataset'
import { DATASET_WINDOW_COPY } from './dataset-window-copy'
import {
  type AppliedDatasetWindow,
  type DayRange,
  firstDateColumn,
  type PreviousDatasetWindow,
  type TabularDataset,
} from './tabular-dataset'
import { USER_DATASET_SOURCE_ID } from './tabular-sources'

/** How a card stands to the board's date range. */
type DateWiring = { readonly boardHasDateRange: boolean; readonly cardFollows: boolean }

/** What a card over the attached file says under it of the board's dates. */
export function a2uiFileDateNoteFor(spec: A2uiSurfaceSpec, bound: A2uiBound, pointer: string): string | null {
  const leaf = userFileLeaf(spec, pointer)
  const entry = leaf && resolveA2uiBoundSource(bound, pointer)
  // Cards over another source, derived entries and answers that failed get no note.
  if (!leaf || !entry?.ok) return null
  const isDateRange = (control: string) => isDateRangeControl(spec, control)
  return datasetDateRangeNote(entry.data, {
    boardHasDateRange: Object.keys(spec.controls ?? {}).some(isDateRange),
    cardFollows: (leaf.dependsOnControls ?? []).some(isDateRange),
  })
}

/** The entry of a card that reads the attached file. */
export function userFileLeaf(spec: A2uiSurfaceSpec, pointer: string): A2uiSourceLeaf | null {
  const entry = a2uiSourceEntryOf(spec, pointer)
  if (!entry || isA2uiDerivedDescriptor(entry)) return null
  return entry.source === USER_DATASET_SOURCE_ID ? entry : null
}

function datasetDateRangeNote(payload: unknown, wiring: DateWiring): string | null {
  const data = boundTabularDataset(payload)
  if (!data) return null
  // Nobody could pick dates on this board, so a missing date column needs no word. Any other
  // window that the payload carries is still described.
  if (!wiring.boardHasDateRange) return data.window?.kind === 'no_date_column' ? null : datasetDateWindowNote(data)
  if (wiring.cardFollows) return datasetDateWindowNote(data)
  // From here on the board has dates that the card doesn't follow. A missing date column is named
  // first, since following them would not help then.
  if (!firstDateColumn(data.dataset)) return DATASET_WINDOW_COPY.noDateColumn
  if (data.window?.kind !== 'applied') return DATASET_WINDOW_COPY.notFollowing
  return joined([DATASET_WINDOW_COPY.fixedDates(data.window), datasetDateWindowNote(data)])
}

export function datasetDateWindowNote({ dataset, window }: TabularDataset): string | null {
  if (!window) return null
  if (window.kind === 'no_date_column') return DATASET_WINDOW_COPY.noDateColumn
  if (window.kind === 'whole_file') return DATASET_WINDOW_COPY.wholeFile(window.covers)
  // With no rows to show, the sentence about that replaces the one about partial cover. Months
  // left out are named in both cases, as they can be why the rows are gone.
  const rowsNote = dataset.rows.length === 0 ? DATASET_WINDOW_COPY.noRows(window) : partNote(window)
  const months = window.partialMonths ?? []
  return joined([rowsNote, months.length > 0 ? DATASET_WINDOW_COPY.partialMonths(months) : null])
}

function partNote(window: AppliedDatasetWindow): string | null {
  const { covers } = window
  const shown = covers && overlapOf(covers, window)
  // Silent if the file covers the whole window or none of it. For a window of Mar 1–31, cover of
  // Mar 3–20 gives 'outside', and cover from January to Mar 14 gives 'after'.
  if (!shown || isCovered(covers, window)) return null
  const startsLate = covers.start > window.start
  const endsEarly = covers.end < window.end
  return DATASET_WINDOW_COPY.showingPart(shown, startsLate ? (endsEarly ? 'outside' : 'before') : 'after')
}

/** Why the window can't be compared with the earlier one: the file lacks some of their days. */
export function datasetWindowCoverageRefusal(
  window: AppliedDatasetWindow,
  previous: PreviousDatasetWindow,
): string | null {
  const { covers } = window
  const earlier = covers && overlapOf(covers, previous)
  const current = covers && overlapOf(covers, window)
  // Without covers there is no overlap to find, so an empty earlier period is refused here; the
  // range checks below need covers.
  if (previous.rows.length === 0 && !earlier) return DATASET_WINDOW_COPY.noPreviousRows(previous)
  if (covers && !isCovered(covers, previous)) {
    return earlier ? DATASET_WINDOW_COPY.partPrevious(earlier, previous) : DATASET_WINDOW_COPY.noPreviousRows(previous)
  }
  if (covers && current && !isCovered(covers, window)) return DATASET_WINDOW_COPY.partCurrent(current, window)
  // A month left out on either side would make that side's figure too small, so the months of both
  // windows count.
  const cutMonths = [...(window.partialMonths ?? []), ...(previous.partialMonths ?? [])]
  if (cutMonths.length > 0) return DATASET_WINDOW_COPY.monthCut
  // Rows can be missing here only if the file's dates span the whole earlier window and yet no row
  // falls in it.
  return previous.rows.length === 0 ? DATASET_WINDOW_COPY.noPreviousRows(previous) : null
}

function isCovered(covers: DayRange, range: DayRange): boolean {
  return covers.start <= range.start && covers.end >= range.end
}

function overlapOf(a: DayRange, b: DayRange): DayRange | null {
  // Ranges that share a single day do overlap. Jan 1 – Mar 14 and Mar 1–31 give Mar 1–14.
  if (a.start > b.end || b.start > a.end) return null
  return { start: (a.start > b.start ? a : b).start, end: (a.end < b.end ? a : b).end }
}

function joined(notes: readonly (string | null)[]): string | null {
  // Without any note the joined text is empty and becomes null, so callers get either a sentence
  // or null.
  return notes.filter((note) => note !== null).join(' ') || null
}
