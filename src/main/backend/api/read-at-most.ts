/** The whole body, or null when it is longer than `maxBytes`. An oversized body isn't read to the end. */
export async function readAtMost(reply: Response, maxBytes: number): Promise<Uint8Array<ArrayBuffer> | null> {
  if (Number(reply.headers.get('content-length')) > maxBytes) {
    await reply.body?.cancel()
    return null
  }
  const chunks: Uint8Array[] = []
  let total = 0
  // Leaving the loop early cancels the body.
  for await (const chunk of reply.body ?? []) {
    total += chunk.byteLength
    if (total > maxBytes) return null
    chunks.push(chunk)
  }
  const bytes = new Uint8Array(total)
  let at = 0
  for (const chunk of chunks) {
    bytes.set(chunk, at)
    at += chunk.byteLength
  }
  return bytes
}
