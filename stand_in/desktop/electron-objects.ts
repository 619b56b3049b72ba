// What events, windows and pages of Electron have in common.

/** An event that a listener can hold back. */
export function preventable<Details extends object>(details: Details) {
  const event = {
    ...details,
    defaultPrevented: false,
    preventDefault() {
      event.defaultPrevented = true
    },
  }
  return event
}

/** What a closed window or page is asked afterwards throws, in its own "closed" event, too. */
export function markDestroyed(target: object) {
  for (const [name, value] of Object.entries(target)) {
    if (typeof value !== 'function' || name === 'isDestroyed') continue
    Object.assign(target, {
      [name]() {
        throw new TypeError('Object has been destroyed')
      },
    })
  }
}
