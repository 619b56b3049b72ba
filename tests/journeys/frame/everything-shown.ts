/*
 * Joins what the windows and the latest tray menu hold into one string, which a test can search
 * for text that must not show.
 */
import type { RunningApp } from '../launch-app'

/** The texts and fields of every window, and the tray's menu. */
export async function everythingShown(app: RunningApp) {
  const inWindows = app.windows().map((window) =>
    window
      .evaluate(() => {
        // Typed text is no part of `textContent`, so it's read from the fields.
        const typed = [...document.querySelectorAll('input, textarea')].map((field) => Reflect.get(field, 'value'))
        return [document.body.textContent, ...typed].join('\n')
      })
      .catch(() => 'a window that has just closed'),
  )
  const tray = app.recorded.findLast(({ name }) => name === 'menu.tray')
  return [...(await Promise.all(inWindows)), JSON.stringify(tray)].join('\n')
}
