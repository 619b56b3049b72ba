/** Launch options for a time zone where it is about ten o'clock, so that the next hours' meetings are today's. */
export function inTheMorning() {
  const hoursAhead = ((10 - new Date().getUTCHours() + 36) % 24) - 12
  return { app: { env: { TZ: `Etc/GMT${hoursAhead > 0 ? '-' : '+'}${Math.abs(hoursAhead)}` } } }
}
