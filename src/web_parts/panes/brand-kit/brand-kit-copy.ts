/** The texts that several parts of the brand kit pane show. */

export const BRAND_KIT_RETRY_LABEL = 'Try again'
export const BRAND_KIT_DEVICES_HEADING = 'Design devices'
export const BRAND_KIT_COLORS_HEADING = 'Colors'
export const BRAND_KIT_TYPOGRAPHY_HEADING = 'Typography'
export const BRAND_KIT_DECK_COLOR_DENIED_REASON = 'Only an owner or an admin can change the brand kit.'
export const BRAND_KIT_PREFERENCES_BUSY_REASON = 'Saving…'
export const BRAND_KIT_PREFERENCE_ACTION_FAILED = "Couldn't save that change. Try again."

export const BRAND_KIT_COLOR_ROLE_LABEL = {
  background: 'Background',
  surface: 'Surface',
  text: 'Text',
  muted: 'Muted',
  accent: 'Accent',
  border: 'Border',
  positive: 'Positive',
  warning: 'Warning',
  negative: 'Negative',
  core: 'Core',
}
export const BRAND_KIT_FONT_ROLE_LABEL = { display: 'Display', body: 'Body' }

/** The hidden end of a button's name, which says what the button acts on. */
export const srOnlySentence = (sentence: string) => `: ${sentence}`
