/*
 * Picks the sentence for a board whose drawn view has an empty list of clients.
 */
import type { A2uiViewName } from '../../contract/control-values'
import { a2uiDrawnView, type ResolvedControls } from '../../contract/resolved-controls'

/** What a board says when its view switch has no clients to show. */

export const A2UI_VIEW_ROSTER_UNREAD_ERROR = "Couldn't load data for this block."

export const A2UI_VIEW_EMPTY_SENTENCES: Readonly<Record<A2uiViewName, string>> = {
  cro: 'No client has a store connected for this view yet.',
  retention: 'No client has Klaviyo connected for this view yet.',
  dual: 'No client has both a store and Klaviyo connected yet.',
  all: 'No client has a store or Klaviyo connected yet.',
}

/** @public */
export function a2uiViewEmptySentenceOf(drawn: ResolvedControls | undefined): string | null {
  const view = a2uiDrawnView(drawn)
  // A withheld view gives null, and so does one without a client list, since `undefined === 0` is
  // false. Just a list known to be empty gets a sentence.
  const isEmpty = view && !view.withheld && view.clients?.length === 0
  return isEmpty ? A2UI_VIEW_EMPTY_SENTENCES[view.view] : null
}
