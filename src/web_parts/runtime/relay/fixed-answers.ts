/** The bodies of the answers that the relay gives by itself. In the first two, `error` is a sentence and not a code. */

/** For a write that no family takes. */
export const ON_THE_WEB = { error: 'This change is made in Vemra on the web.' }
/** For a read that no family takes. */
export const NOT_IN_APP = { error: 'This part of the dashboard can only be changed in Vemra on the web.' }

export const SHARING_NEEDS_NEWER_MESSAGE =
  'Sharing from the app needs a newer version of Vemra. Share it on Vemra on the web for now.'
export const VIEWER_NEEDS_NEWER_MESSAGE =
  'Showing this file in the app needs a newer version of Vemra. Open it on Vemra on the web for now.'
export const PANE_NEEDS_NEWER_MESSAGE = 'This needs a newer version of Vemra. Open it on Vemra on the web for now.'
export const WIDGETS_NEED_NEWER_MESSAGE =
  'Widgets in the app need a newer version of Vemra. Use them on Vemra on the web for now.'
