/** What a click on a value starts. */
export type HighlightActivation = 'bind' | 'offer-spot'

const MAKE_SPOT_VERB = 'Make this a spot'

export const HIGHLIGHT_COPY = {
  // The activation is tested before the disposition: a "fixed_text" value "12%" reads "Make this a
  // spot: 12%" under "offer-spot", but "Keep as fixed text: 12%" under "bind". Any other
  // disposition under "bind" gets the sentence about a metric.
  overlayLabel(text: string, defaultDisposition: string, activation: HighlightActivation = 'bind'): string {
    if (activation === 'offer-spot') return `${MAKE_SPOT_VERB}: ${text}`
    return defaultDisposition === 'fixed_text' ? `Keep as fixed text: ${text}` : `Bind a metric to this spot: ${text}`
  },
  marqueeRegionLabel: 'Draw a region on the slide to mark a missed spot',
  marqueeChoicesLabel: 'Choose which text the drawn region covers',
  marqueeChoicesHint: 'That region covers more than one spot — pick one:',
  marqueeChoicesCancel: 'Cancel',
}

export const DRAWN_REGION_IMAGE_REFUSAL =
  'That region lies on a picture, which has no text to fill. Draw it around a printed figure.'
