/** For the log, where an error's message might quote what somebody wrote. */
export function errorName(error: unknown): string {
  return error instanceof Error ? error.name : 'unknown'
}
