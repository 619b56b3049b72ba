import { DASH_TEXT } from '../../view/figure-texts'

/** Where the cockpit has no figure. */
export const COCKPIT_NO_FIGURE = DASH_TEXT
export const COCKPIT_HARVEST_NOT_CONNECTED = 'Harvest isn’t connected'
