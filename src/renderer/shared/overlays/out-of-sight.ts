import { createContext } from 'react'

/**
 * Whether the page around is kept but hidden. Everything that it has opened goes out of sight with it, and is back with
 * the page, with what was typed: a modal dialog would leave the whole window without clicks, and a menu would lie over
 * the next page. Wrap every page that is hidden rather than unmounted.
 */
export const OutOfSight = createContext(false)
