/** A data address, because pages fetch nothing themselves. Null: there is no picture to show. */
export type Picture = string | null

/** What the pictures of one cache may take together. A single one can have four million. */
const TOTAL_CHARS = 40_000_000

type Entry = { readonly picture: Promise<Picture>; found?: Picture }

const charsOf = ({ found }: Entry) => found?.length ?? 0

/** One read per key. When full, by count or by length, the oldest goes first, however often it is seen. */
export function createPictureReads(size: number, totalChars = TOTAL_CHARS) {
  const entries = new Map<string, Entry>()

  function forgetOldest() {
    let chars = [...entries.values()].reduce((total, entry) => total + charsOf(entry), 0)
    for (const [key, entry] of entries) {
      if (entries.size <= size && (chars <= totalChars || entries.size === 1)) return
      entries.delete(key)
      chars -= charsOf(entry)
    }
  }

  return {
    /** A `read` that gives undefined failed in passing: the next one who asks tries again. */
    get(key: string, read: () => Promise<Picture | undefined>): Promise<Picture> {
      const known = entries.get(key)
      if (known) return known.picture
      const picture = read().then((found) => {
        if (found === undefined && entries.get(key) === entry) entries.delete(key)
        entry.found = found
        forgetOldest()
        return found ?? null
      })
      const entry: Entry = { picture }
      entries.set(key, entry)
      forgetOldest()
      return picture
    },
    /** Without a promise, for a picture that has been read. */
    found: (key: string) => entries.get(key)?.found,
    /** After a null, tells a picture that isn't there from a read that failed in passing. */
    has: (key: string) => entries.has(key),
    clear: () => entries.clear(),
  }
}
