/** The text on one line, with single spaces between its words and none at its ends. */
export const collapseWhiteSpace = (text: string) => text.replace(/\s+/g, ' ').trim()
