import { createContext, useContext } from 'react'

/** What a saved board offers the leadership board that stands on it. */

/** With what the board was bound, and so with what its other months are read. */
export type LeadershipMonthReads = {
  /** The specification, as JSON. */
  readonly specBody: string
  /** The values of the board's controls, as JSON. */
  readonly controls: string | null
}

export type LeadershipBoardEdits = {
  readonly monthReads: LeadershipMonthReads
  /**
   * Holds back the board's own reads while a save is under way. Returns the function that ends the hold, and that is
   * told whether the board has to be read again.
   */
  readonly hold: () => (owesRead: boolean) => void
  /** Whether the board's next read also reads this sheet again. */
  readonly readsSheetAgain: (spreadsheetId: string) => boolean
}

const LeadershipBoardEditsContext = createContext<LeadershipBoardEdits | null>(null)

export const A2uiLeadershipBoardEditsProvider = LeadershipBoardEditsContext.Provider

/** `null` where no saved board encloses this one, as everywhere in the app. */
export function useA2uiLeadershipBoardEdits(): LeadershipBoardEdits | null {
  return useContext(LeadershipBoardEditsContext)
}
