// For the web app's money and ratio figures, which no web part of the desktop app shows.

/** Halves round up, towards positive infinity. */
export function roundCents(value: number): number {
  return Math.round(value * 100) / 100
}

export function roundRatio(value: number): number {
  return Math.round(value * 10_000) / 10_000
}
