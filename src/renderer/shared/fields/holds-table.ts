/** Whether copied cells are being pasted. Their text is wanted, not the picture that a spreadsheet adds. */
export const holdsTable = (copied: DataTransfer) => /<table[\s>]/i.test(copied.getData('text/html'))
