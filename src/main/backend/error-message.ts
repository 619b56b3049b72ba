/** The message of whatever was thrown, for the log. */
export function errorMessage(error: unknown): string {
  return error instanceof Error ? error.message : String(error)
}

/** For errors that may quote a signed address: whoever reads one can use it. */
export function errorWithoutLinks(error: unknown, placeholder = '<link>'): string {
  return errorMessage(error).replace(/https?:\/\/\S+/gi, placeholder)
}
