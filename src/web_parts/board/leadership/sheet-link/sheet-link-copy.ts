/** What each board says about the sheet that it is drawn from. */
export type SheetLinkCopy = {
  readonly firstLabel: string
  readonly differentLabel: string
  readonly placeholder: string
  readonly button: string
  readonly saving: string
  readonly reading: string
  readonly hint: string
  readonly saved: string
  readonly savedPlain: string
  readonly failed: string
}

/**
 * Spread first into the copy of both boards, so a text that a board sets under the same name would
 * win.
 */
const SHARED = {
  placeholder: 'https://docs.google.com/spreadsheets/d/…',
  saving: 'Saving…',
  reading: 'Reading…',
  saved: 'Saved. The sheet is being read.',
  savedPlain: 'Saved. The board shows the sheet after its next read.',
  /** The answer can be lost after the link was saved. Saving it twice changes nothing. */
  failed: 'The link may not have been saved. It is still here: save it again.',
}

export const POD_ECONOMICS_SHEET_LINK_COPY: SheetLinkCopy = {
  ...SHARED,
  firstLabel: 'Link your Pod Economics sheet',
  differentLabel: 'Link a different sheet',
  button: 'Use this sheet',
  hint: 'Paste the address of a Google Sheet with a Pod Economics tab.',
}

/**
 * The type requires a full set of texts, so one that is taken out of `SHARED` has to be written
 * here and in the copy above.
 */
export const DAILY_REPORT_SHEET_LINK_COPY: SheetLinkCopy = {
  ...SHARED,
  firstLabel: 'Link your daily report sheet',
  differentLabel: 'Link a different daily report sheet',
  button: 'Compare with this sheet',
  hint: 'Paste the address of the Google Sheet that your daily report is kept in.',
}

/**
 * Texts of the line around the form. `comparedWith` and `sheet` are read as one sentence, with a
 * space between them and the link on `sheet` alone, so changing one means rereading both.
 */
export const DAILY_REPORT_SHEET_COPY = {
  comparedWith: 'Compared with your',
  sheet: 'daily report sheet',
  set: 'Link a daily report sheet',
  change: 'Change',
  clear: 'Remove',
  clearing: 'Removing…',
  cancel: 'Cancel',
}
