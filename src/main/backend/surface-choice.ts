type Options<Surface> = {
  /** The surface that should be in use now. */
  readonly wanted: () => Surface
  readonly onSwitch: (left: Surface, next: Surface, reason: string) => void
}

/** Remembers which of two surfaces is in use, so that it changes only when its owner asks to look again. */
export function surfaceChoice<Surface>({ wanted, onSwitch }: Options<Surface>) {
  let current = wanted()
  return {
    current: () => current,
    /** True when it switched. */
    lookAgain(reason: string): boolean {
      const left = current
      current = wanted()
      if (current === left) return false
      onSwitch(left, current, reason)
      return true
    },
  }
}
