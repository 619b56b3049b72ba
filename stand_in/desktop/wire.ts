/**
 * Serializes messages between the main process and a page. Both sides run these functions: the page gets their source,
 * so they must not refer to anything outside themselves.
 */
export type Base64 = {
  readonly encode: (bytes: Uint8Array) => string
  readonly decode: (text: string) => Uint8Array<ArrayBuffer>
}

export const nodeBase64: Base64 = {
  // The offset and length matter: a view may cover only part of its buffer, and the rest must not
  // be encoded.
  encode: (bytes) => Buffer.from(bytes.buffer, bytes.byteOffset, bytes.byteLength).toString('base64'),
  // Copies into a buffer of exactly the right length. Node may decode into a shared pool, and
  // `fromWire` uses the whole underlying buffer.
  decode: (text) => new Uint8Array(Buffer.from(text, 'base64')),
}

/**
 * Packs the message recursively, then writes it as JSON. What JSON can't express becomes a tagged
 * object: 12n turns into {"$wire":"bigint","value":"12"}, which `fromWire` reverses.
 */
export function toWire(message: unknown, base64: Base64): string {
  const tagged = (kind: string, value?: unknown) => ({ $wire: kind, value })
  function pack(value: unknown): unknown {
    // JSON would drop an undefined property, and turn an undefined array element into null.
    if (value === undefined) return tagged('undefined')
    if (typeof value === 'function' || typeof value === 'symbol') throw new Error('An object could not be cloned.')
    if (typeof value === 'bigint') return tagged('bigint', String(value))
    if (typeof value === 'number' && !Number.isFinite(value)) return tagged('number', String(value))
    if (typeof value !== 'object' || value === null) return value
    if (Array.isArray(value)) return value.map(pack)
    if (value instanceof Date) return tagged('Date', value.getTime())
    // Spreading a map gives [key, value] arrays, so `pack` handles keys as well as values.
    if (value instanceof Map) return tagged('Map', [...value].map(pack))
    if (value instanceof Set) return tagged('Set', [...value].map(pack))
    // Only the name and message cross; the stack and any other properties are lost.
    if (value instanceof Error) return tagged('Error', [value.name, value.message])
    if (value instanceof ArrayBuffer) return tagged('ArrayBuffer', base64.encode(new Uint8Array(value)))
    if (ArrayBuffer.isView(value)) {
      const { buffer, byteOffset, byteLength } = value
      // `Buffer` is Node's own subclass and pages lack it, so its bytes travel as a plain
      // `Uint8Array`.
      const name = value.constructor.name === 'Buffer' ? 'Uint8Array' : value.constructor.name
      return tagged(name, base64.encode(new Uint8Array(buffer, byteOffset, byteLength)))
    }
    // Takes own enumerable properties only, so an instance of a class arrives as a plain object.
    return Object.fromEntries(Object.entries(value).map(([key, entry]) => [key, pack(entry)]))
  }
  return JSON.stringify(pack(message))
}

export function fromWire(text: string, base64: Base64): unknown {
  function unpack(value: unknown): unknown {
    if (typeof value !== 'object' || value === null) return value
    if (Array.isArray(value)) return value.map(unpack)
    if ('$wire' in value) return untag(value as { $wire: string; value: never })
    return Object.fromEntries(Object.entries(value).map(([key, entry]) => [key, unpack(entry)]))
  }
  function untag({ $wire: kind, value }: { $wire: string; value: never }): unknown {
    if (kind === 'undefined') return undefined
    if (kind === 'bigint') return BigInt(value)
    if (kind === 'number') return Number(value)
    if (kind === 'Date') return new Date(value)
    if (kind === 'Map') return new Map((value as unknown[]).map(unpack) as [unknown, unknown][])
    if (kind === 'Set') return new Set((value as unknown[]).map(unpack))
    if (kind === 'Error') return Object.assign(new Error(value[1]), { name: value[0] })
    const { buffer } = base64.decode(value)
    if (kind === 'ArrayBuffer') return buffer
    // The tag is the name of a global constructor: "Float32Array" with 8 bytes gives two elements.
    // An unknown name yields the bare buffer.
    const View = (globalThis as unknown as Record<string, new (bytes: ArrayBuffer) => unknown>)[kind]
    return View ? new View(buffer) : buffer
  }
  return unpack(JSON.parse(text))
}

/** Chromium closes the DevTools pipe for good at 100 MB. Each slice starts with "+", the last one with ".". */
export function toSlices(text: string, sliceLength = 2_000_000): string[] {
  const slices: string[] = []
  for (let start = 0; start < text.length; start += sliceLength) {
    const end = start + sliceLength
    // With a slice length of 2, "abc" becomes "+ab" and ".c", while "ab" fits exactly and becomes
    // ".ab".
    slices.push((end < text.length ? '+' : '.') + text.slice(start, end))
  }
  return slices
}

/** Returns the receiver of slices, which calls `onMessage` with each complete text. */
export function joinSlices(onMessage: (text: string) => void): (slice: string) => void {
  const received: string[] = []
  return (slice) => {
    received.push(slice.slice(1))
    // `splice(0)` empties the list as it reads it, so the next message starts afresh. Slices of
    // different messages must therefore not be interleaved.
    if (slice.startsWith('.')) onMessage(received.splice(0).join(''))
  }
}
