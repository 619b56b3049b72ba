/*
 * Holds the words that the decision controls show, as fixed texts and as small functions that put
 * counts and field names into sentences. The functions for binding every spot share one phrase for
 * the number of spots, so the verb, the preview and the confirmation agree.
 */
import { counted } from '../../../../bridge/counted'
import { fieldLabelWithSource } from '../field-labels'
import type { SlideSpots } from '../session/review-proposal'

export const ACTION_COPY = {
  undecided: 'Back to undecided',
  alreadyUndecided: 'Nothing has been decided here.',
  accept: 'Accept',
  useThis: 'Use',
  change: 'Change',
  changeIt: 'Choose another field',
  pickAMetric: 'Pick a metric',
  addBinding: 'Choose a field',
  rebind: 'Choose a field',
  humanInput: 'A person writes it',
  humanInputDescription: 'A person writes this text for each report.',
  literal: 'Keep as fixed text',
  literalDescription: 'Fixed text stays as it is in each report.',
  dismiss: 'Not a spot',
  dismissConsequence: 'What isn’t a spot stays as it is, and leaves the review.',
  changeField: 'Choose another field',
  confirmBindAll: 'Bind them all',
  needsFieldHint: 'No field is bound here yet.',
  noMatchToAcceptTitle: 'No field was matched to accept',
  bindFieldFirst: 'Bind a field first to mark it for human input',
  prominentDismissConfirm: 'This figure stands out on its slide. Is it really not a spot?',
  prominentDismissConfirmYes: 'Not a spot',
  prominentDismissConfirmCancel: 'Cancel',
  pickerUnitMismatch: 'Another unit',
}

/**
 * Takes the place of the breakdown by slide when no spots per slide are known.
 */
export const NO_POSITION_FALLBACK = 'Where they are on the slides isn’t known.'

export const spotCountLabel = (count: number) => counted(count, 'spot')

export const bindAllLabel = (count: number) => `Choose a field for ${allSpots(count)}`
export const bindAllFeedforward = (token: string, count: number) =>
  `${fieldLabelWithSource(token)} will fill ${allSpots(count)}.`
/**
 * For a change of a field that is already bound to all, hence "instead". A first binding uses the
 * prompt without a field name.
 */
export const bindAllChangePrompt = (token: string, count: number) =>
  `Confirm to fill ${allSpots(count)} with ${fieldLabelWithSource(token)} instead.`
export const bindAllConfirmPrompt = (count: number) => `Confirm to bind ${allSpots(count)}.`

/** "Slide 1: 2 spots · Slide 4: 1 spot · 2 shown in the list only" */
export function perSlideBreakdown(counts: readonly SlideSpots[], total: number): string {
  // Spots without a slide are in the total but not in the counts. Counts of 2 and 1 locate 3, so a
  // total of 5 leaves 2 for the list. A total below 3 adds no such part.
  const located = counts.reduce((sum, { count }) => sum + count, 0)
  const slides = counts.map(({ slideIndex, count }) => `Slide ${slideIndex + 1}: ${spotCountLabel(count)}`)
  return [...slides, ...(total > located ? [`${total - located} shown in the list only`] : [])].join(' · ')
}

/**
 * Worded for two spots or more, which is when `BindingActions` chooses the controls for a whole
 * find.
 */
function allSpots(count: number): string {
  return count === 2 ? 'both spots' : `all ${count} spots`
}
