/** In lower case. Our pages are a secure context, so the runtime always has a generator. */
export function randomUuidV4(): string {
  return crypto.randomUUID()
}
