import { errorName } from '../../../bridge/error-name'
import { type KeptRecord, keptRecordSchema } from '../../../bridge/tasks/kept-brief'
import { PLACE_KINDS } from '../../../bridge/tasks/space-tree'
import type { Log } from '../../backend/logger'

// A person has up to three entries. Two are JSON lists of records: the briefs under the user id, everything else under
// DOCUMENTS. PUT_BY holds, one per line, entry texts that could not be read.
const DOCUMENTS = ':documents'
const PUT_BY = ':put-by'

export type TextStore = {
  readonly getItem: (key: string) => Promise<string | null>
  readonly setItem: (key: string, value: string) => Promise<void>
  readonly removeItem: (key: string) => Promise<void>
}

/** `unknown` is what another version of the app wrote. It is never dropped. */
type Records = { readonly known: readonly KeptRecord[]; readonly unknown: readonly unknown[] }
const NO_RECORDS: Records = { known: [], unknown: [] }

/** How kept texts lie in the store. Its caller runs one call at a time. */
export function createKeptEntries(store: TextStore, log: Log) {
  const reported = new Set<string>()
  /** After a failed write the store holds an entry in memory only, so it must be written even if it hasn't changed. */
  const unwritten = new Set<string>()

  async function writeText(name: string, text: string | null) {
    if (!unwritten.has(name) && (await store.getItem(name)) === text) return
    unwritten.add(name)
    await (text === null ? store.removeItem(name) : store.setItem(name, text))
    unwritten.delete(name)
  }

  async function readPutBy(userId: string): Promise<string[]> {
    return (await store.getItem(userId + PUT_BY))?.split('\n') ?? []
  }

  function writePutBy(userId: string, lines: readonly string[]) {
    return writeText(userId + PUT_BY, lines.length > 0 ? lines.join('\n') : null)
  }

  async function readEntry(userId: string, name: string): Promise<Records> {
    const text = await store.getItem(name)
    if (text === null) return NO_RECORDS
    try {
      const records = parseRecords(text)
      if (records.unknown.length > 0 && !reported.has(name)) {
        reported.add(name)
        log.error('tasks.kept_briefs_unreadable', { error: 'unknown shape', count: records.unknown.length })
      }
      return records
    } catch (error) {
      log.error('tasks.kept_briefs_unreadable', { error: errorName(error) })
      const lines = await readPutBy(userId)
      if (!lines.join('\n').includes(text)) await writePutBy(userId, [...lines, text])
      return NO_RECORDS
    }
  }

  function writeEntry(name: string, records: readonly unknown[]) {
    return writeText(name, records.length > 0 ? JSON.stringify(records) : null)
  }

  return {
    /** The person's records, briefs first, and the way to put others in their place. */
    async open(userId: string) {
      const briefs = await readEntry(userId, userId)
      const documents = await readEntry(userId, userId + DOCUMENTS)
      const records: readonly KeptRecord[] = [...briefs.known, ...documents.known]
      return {
        records,
        async write(next: readonly KeptRecord[]) {
          await writeEntry(userId, [...next.filter(isBriefPlace), ...briefs.unknown])
          await writeEntry(userId + DOCUMENTS, [...next.filter((kept) => !isBriefPlace(kept)), ...documents.unknown])
        },
      }
    },

    /** The records that this version can read among the texts put by, and the way to keep only the rest. */
    async openPutBy(userId: string) {
      const lines = (await readPutBy(userId)).map((line) => ({ line, ...parseLine(line) }))
      const remaining = lines.flatMap(({ line, known, unknown }) => {
        if (known.length === 0) return line
        return unknown.length > 0 ? JSON.stringify(unknown) : []
      })
      return { records: lines.flatMap(({ known }) => known), dropRecords: () => writePutBy(userId, remaining) }
    },
  }
}

function parseRecords(text: string): Records {
  const items: unknown = JSON.parse(text)
  if (!Array.isArray(items)) throw new TypeError('The entry is not a list')
  const known: KeptRecord[] = []
  const unknown: unknown[] = []
  for (const item of items) {
    const record = keptRecordSchema.safeParse(item)
    if (record.success) known.push(record.data)
    else unknown.push(item)
  }
  return { known, unknown }
}

function parseLine(line: string): Records {
  try {
    return parseRecords(line)
  } catch {
    return NO_RECORDS // It was logged when it was put by, and stays there.
  }
}

function isBriefPlace({ kind }: KeptRecord): boolean {
  return PLACE_KINDS.some((place) => place === kind)
}
