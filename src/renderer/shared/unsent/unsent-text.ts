/** Marks a box that holds text which isn't sent or saved yet, so that a panel around it stays open. */
export const UNSENT_TEXT_ATTRIBUTE = 'data-unsent-text'
