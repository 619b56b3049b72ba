/** Normalizes text for searching: no case, accents or surrounding spaces. */
export const searchKey = (text: string) => text.normalize('NFKD').replace(/\p{M}/gu, '').toLowerCase().trim()

/** An empty key matches everything. */
export const matches = (key: string, label: string) => searchKey(label).includes(key)
