export const U32_MAX = 0xffff_ffff

export function plainBox(type: string, children: readonly Buffer[]): Buffer {
  const size = children.reduce((sum, { length }) => sum + length, 8)
  return Buffer.concat([words([size]), Buffer.from(type, 'latin1'), ...children])
}

/** A box with a version and flags, whose fields are given as 32-bit words. */
export function fullBox(type: string, fields: readonly number[], { version = 0, flags = 0 } = {}): Buffer {
  return plainBox(type, [words([(version << 24) | flags]), words(fields)])
}

/** A 64-bit value as its high and its low word. */
export function wide(value: number): [number, number] {
  return [Math.floor(value / 2 ** 32), value % 2 ** 32]
}

/** Negative values are written in two's complement. */
export function words(values: readonly number[]): Buffer {
  const bytes = Buffer.alloc(values.length * 4)
  for (const [index, value] of values.entries()) bytes.writeUInt32BE(value >>> 0, index * 4)
  return bytes
}
