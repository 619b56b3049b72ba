// What events, windows and pages of Electron have in common.

/** An event with `preventDefault`. */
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

/** As in Electron, every method of a closed window or page throws, even during its "closed" event. */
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
