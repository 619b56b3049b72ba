const UUID = /^[0-9a-f]{8}(?:-[0-9a-f]{4}){3}-[0-9a-f]{12}$/i

/** In either letter case, of any version. */
export function isUuid(value: unknown): value is string {
  return typeof value === 'string' && UUID.test(value)
}

export function isLowerCaseUuid(value: unknown): value is string {
  return isUuid(value) && value === value.toLowerCase()
}
