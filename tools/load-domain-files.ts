import { readdirSync } from 'node:fs'
import { resolve } from 'node:path'
import { pathToFileURL } from 'node:url'

/**
 * Finds what the files under a folder export by the given name, so that no central list is needed. Files that don't
 * export it are helpers. An `id` is the file's path inside the folder, such as "calls/scroll".
 */
export async function loadDomainFiles<Exported>(folder: string, exportName: string) {
  const found: { id: string; exported: Exported }[] = []
  for (const file of readdirSync(folder, { recursive: true, encoding: 'utf8' }).sort()) {
    if (!/(?<!\.test)\.ts$/.test(file)) continue
    const exported = (await import(pathToFileURL(resolve(folder, file)).href))[exportName]
    if (exported) found.push({ id: file.replaceAll('\\', '/').replace(/\.ts$/, ''), exported })
  }
  return found
}

/** Without filters, everything matches. */
export function matchesAny(id: string, filters: readonly string[]): boolean {
  return filters.length === 0 || filters.some((filter) => id.includes(filter))
}
