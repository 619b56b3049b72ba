/** `search_call_notes` and `searchCallNotes` both read "Search call notes". */
export function humanizeToolName(toolName: string): string {
  const words = toolName
    .replace(/[_-]+/g, ' ')
    .replace(/([a-z\d])([A-Z])/g, '$1 $2')
    .trim()
  return words === '' ? toolName : words.charAt(0).toUpperCase() + words.slice(1).toLowerCase()
}
