/** The leadership board as it is offered as a template. Under any other title, a cockpit shows its own. */
export const LEADERSHIP_TEMPLATE_BOARD_TITLE = 'Leadership board'
const COCKPIT_BOARD_TITLE = 'Leadership cockpit'
const COCKPIT_BOARD_TAG = 'Agency'

type BoardHead = { readonly title: string; readonly tag: string | null }

/** The title and tag that every cockpit shows, from those that its board was given. */
export function cockpitHeadOf(title: string, tag: string | null): BoardHead {
  if (title === LEADERSHIP_TEMPLATE_BOARD_TITLE) return { title, tag }
  return { title: COCKPIT_BOARD_TITLE, tag: COCKPIT_BOARD_TAG }
}
