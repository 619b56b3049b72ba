/*
 * Holds the wording, colours and limits for Google files in the reader, with a few functions that
 * fit numbers into that wording. The tables are keyed by GoogleKind, so a new kind doesn't compile
 * until each of them has an entry for it. The functions keep no state and print the counts they
 * are given, so the caller decides which text applies and passes numbers that agree with each
 * other.
 */
import { clamp } from '../../../bridge/clamp'
import { CORTEX_FILE_KIND_LABELS } from '../../../bridge/cortex/cortex-file-kinds'
import { counted } from '../../../bridge/counted'
import { TONE_CLASS } from '../../../renderer/shared/controls/tone-class'

/** The document reader's texts and limits for Google documents, slide decks, and syncing them. */

export type GoogleKind = 'google-doc' | 'google-sheet' | 'google-slide'

/**
 * The annotation makes the compiler check that the shared labels cover all three Google kinds.
 */
export const GOOGLE_KIND_LABEL: Readonly<Record<GoogleKind, string>> = CORTEX_FILE_KIND_LABELS
export const GOOGLE_OPEN_LABEL: Readonly<Record<GoogleKind, string>> = {
  'google-doc': 'Open in Google Docs',
  'google-sheet': 'Open in Google Sheets',
  'google-slide': 'Open in Google Slides',
}
export const GOOGLE_BADGE_CLASS: Readonly<Record<GoogleKind, string>> = {
  'google-doc': TONE_CLASS.blue,
  'google-sheet': TONE_CLASS.green,
  'google-slide': TONE_CLASS.amber,
}
/** About the height of the deck that takes its place. */
export const GOOGLE_EMBED_HEIGHT_CLASS = 'aspect-video max-h-170 w-full'
export const GOOGLE_DOC_TEXT_COPY_NOTICE = "This is Vemra's copy of the text. It may look different in Google Docs."
/**
 * The name comes from GOOGLE_KIND_LABEL, so this notice changes along with the shared labels.
 */
export const googleTextFallbackNotice = (kind: GoogleKind) =>
  `Couldn't show this file as it looks in ${GOOGLE_KIND_LABEL[kind]}, so this is Vemra's copy of its text.`

export const SLIDE_DECK_MAX_PAGES = 200
/** In pixels. */
export const SLIDE_DECK_MAX_STAGE_HEIGHT = 560
/**
 * Ratios of width to height. At a height of 560 pixels, the least gives a width of 280 and the
 * most a width of 1680.
 */
const DECK_ASPECT = { usual: 16 / 9, least: 1 / 2, most: 3 }

/** Width by height, kept within what a stage can show. Until a slide has been measured, that of most decks. */
export function clampDeckAspect(aspect: number | null | undefined): number {
  // The first test catches null, undefined, 0 and NaN, since all are falsy. NaN has to stop here
  // because it fails every comparison, so no bound would hold it.
  if (!aspect || aspect < 0) return DECK_ASPECT.usual
  // A ratio of 4 / 3 passes unchanged, 40 becomes 3 and 0.2 becomes 0.5.
  return clamp(aspect, DECK_ASPECT.least, DECK_ASPECT.most)
}

export const CONNECTOR_SLIDES_RETRY_COOLDOWN_MS = 15_000
/**
 * Ten minutes, against the fifteen seconds of the cooldown above.
 */
export const CONNECTOR_SLIDES_CACHE_TTL_MS = 600_000
/** Small, so that the first slides come soon. */
export const CONNECTOR_SLIDES_BATCH_SIZE = 4
/** How many slides near the selected one get their pictures. */
export const CONNECTOR_SLIDES_WINDOW = 8

export const SLIDE_DECK_LOADING = 'Loading the slides…'
export const SLIDES_EMPTY_NOTICE = 'This presentation has no slides.'
export const SLIDES_PREV_LABEL = 'Previous slide'
export const SLIDES_NEXT_LABEL = 'Next slide'
export const SLIDES_FALLBACK_TITLE = "Couldn't show these slides"
export const SLIDES_FALLBACK_BODY = 'Open the presentation in Google Slides to see them.'
export const SLIDES_FALLBACK_BODY_NO_LINK = "The presentation's link isn't known, so look for it in Google Slides."
export const slideCountLabel = (total: number) => counted(total, 'slide')
/**
 * It doesn't compare the two numbers, so it is for a deck where `shown` is less than `total`.
 */
export const slidesCappedNotice = (shown: number, total: number) => `Showing the first ${shown} of ${total} slides.`
/** `position` counts from 1, here and below. */
export const slidesCounterLabel = (position: number, total: number) => `${position} / ${total}`
export const slidePositionLabel = (position: number, total: number) => `Slide ${position} of ${total}`

export const SYNC_NOW_LABEL = 'Sync now'
export const SYNC_NOW_IN_FLIGHT_LABEL = 'Syncing…'
export const SYNC_NOW_NO_ACCESS_REASON = "You don't have permission to sync this document."
export const SYNC_NOW_SUCCESS_TOAST = 'This document is up to date with Google.'
export const SYNC_NOW_SUPERSEDED_TOAST = 'A newer sync has already updated this document.'
export const SYNC_NOW_ACCESS_LOST_TOAST = "Couldn't sync. Vemra no longer has access to the file in Google Drive."
export const SYNC_NOW_DISCONNECTED_OWNER_TOAST =
  "Couldn't sync. The person who added this file has disconnected Google."
export const SYNC_NOW_TIMED_OUT_TOAST = 'The sync is taking longer than usual. It may still finish.'
export const SYNC_NOW_FAILED_TOAST = "Couldn't sync this document."
/**
 * Claims neither success nor failure, for a case where the outcome is unknown.
 */
export const SYNC_NOW_MAY_NOT_HAVE_RUN = 'The sync may or may not have run. Check your connection and try again.'

export function syncNowRateLimitedLabel(waitSeconds: number | null | undefined): string {
  // Up to 90 seconds the wait is told in seconds, above that in minutes, rounded up so that nobody
  // is sent back too early: 90 stays 90 seconds, and 91 becomes 2 minutes.
  const [count, unit] =
    waitSeconds && waitSeconds > 90 ? [Math.ceil(waitSeconds / 60), 'minute'] : [waitSeconds, 'second']
  // A wait of 0, null or undefined has no count to name, so the sentence ends in "a moment".
  const wait = count ? counted(count, unit) : 'a moment'
  return `This document was synced a short while ago. Try again in ${wait}.`
}
