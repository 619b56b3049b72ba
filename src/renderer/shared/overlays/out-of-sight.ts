import { createContext } from 'react'

/**
 * Whether the page around is kept but hidden. Its open dialogs step aside, since a hidden modal dialog would leave the
 * whole window without clicks, and are back with the page, with what was typed.
 */
export const OutOfSight = createContext(false)
