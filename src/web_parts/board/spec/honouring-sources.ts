/*
 * Words the list of sources that honour a date range for use in a sentence, with the caller's
 * quoting and without the sources the caller leaves out.
 */
import { reachableHonouringSources } from '../data/registry/source-follows'

/** "a, b or c (only when …)". */
export function honouringSourcesList(quote: (source: string) => string, leftOut: ReadonlySet<string>): string {
  const names = reachableHonouringSources()
    .filter(({ source }) => !leftOut.has(source))
    .map(({ source, condition }) => (condition ? `${quote(source)} (only when ${condition})` : quote(source)))
  // Taken off first, so that a single name stands without "or".
  const last = names.pop()
  if (last === undefined) return 'no source currently honours a date range'
  return names.length > 0 ? `${names.join(', ')} or ${last}` : last
}
