const HTTP = /^https?:\/\//i
/** An issue of the Linear tracker, such as PRJ-7. */
const LINEAR_ID = /^[a-z][a-z0-9]*-\d+$/i

/** Whether a stored text may become a link. */
export function isSafeHttpUrl(value: unknown): value is string {
  return typeof value === 'string' && HTTP.test(value) && URL.canParse(value)
}

export function isBareLinearId(value: unknown): value is string {
  return typeof value === 'string' && LINEAR_ID.test(value)
}

/** Whether a field with links takes this text. On a Linear field it may be the id of an issue. */
export function isFieldLink(url: string, linear: boolean): boolean {
  return isSafeHttpUrl(url) || (linear && isBareLinearId(url))
}
