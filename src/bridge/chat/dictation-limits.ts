/**
 * Caps a dictation at five minutes (300,000 ms) and 10 MiB (10,485,760 bytes).
 */
export const MAX_DICTATION_MS = 5 * 60_000
export const MAX_DICTATION_BYTES = 10 * 1_048_576
