/** Normalizes text for searching: no case, accents or surrounding spaces. */
export const searchKey = (text: string) => text.normalize('NFKD').replace(/\p{M}/gu, '').toLowerCase().trim()

/**
 * The same text for all spellings of a name, but for its accents, which count. A Mac may store "é" in a file's name as
 * two characters.
 */
export const plainName = (name: string) => name.normalize().toLowerCase()

/** An empty key matches everything. */
export const matches = (key: string, label: string) => searchKey(label).includes(key)
