/** Words as people look for them: without case, accents or spaces around them. */
export const searchKey = (text: string) => text.normalize('NFKD').replace(/\p{M}/gu, '').toLowerCase().trim()

/** An empty key matches everything. */
export const matches = (key: string, label: string) => searchKey(label).includes(key)
