/**
 * Writes plain text to the system clipboard. It rejects when the write fails, and never throws synchronously.
 * Pages have no permission to read the clipboard.
 */
export async function writeToClipboard(text: string): Promise<void> {
  await navigator.clipboard.writeText(text)
}
