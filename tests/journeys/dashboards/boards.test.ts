/*
 * Opens every page of each board and checks that it is accessible, logs no errors and isn't
 * replaced by a fallback unless the board says so. The boards are loaded before the tests are
 * defined, since test.each needs the list to make one test for each.
 */
import { afterAll, beforeAll, expect, test } from 'vitest'
import type { Board } from '../../../stand_in/platform/dashboards/board'
import { loadDomainFiles } from '../../../tools/load-domain-files'
import { expectAccessible } from '../expect-accessible'
import { type AppWithPlatform, launchWithPlatform } from '../launch-with-platform'
import { signInAsMaren } from '../sign-in-as'
import { BOARDS_FOLDER, openDashboard, openPage } from './open-dashboard'

const BOARDS = await loadDomainFiles<Board>(BOARDS_FOLDER, 'BOARD')

// All boards are looked at in one app: nothing here changes them, and thirty starts would take minutes.
let launched: AppWithPlatform
beforeAll(async () => {
  launched = await launchWithPlatform()
  await signInAsMaren(launched.page, launched.platform)
})
afterAll(() => launched.stop())

test.each(BOARDS)('every page of boards/$id is drawn', async ({ exported: board }) => {
  const { page } = launched
  const errors: string[] = []
  page.on('console', (message) => message.type() === 'error' && errors.push(message.text()))
  // Uncaught exceptions come through this event, and not as console messages.
  page.on('pageerror', (error) => errors.push(error.message))

  await openDashboard(page, board.name)
  for (const { name, fallback = false } of board.pages) {
    await openPage(page, board, name)
    const isReplaced = (await page.locator('[data-board-fallback]').count()) > 0
    if (!fallback) expect(isReplaced, `"${name}" is replaced, because the app can't draw it`).toBe(false)
    await expectAccessible(page)
    // The list is kept for the whole board, so this also holds errors that came while the
    // dashboard opened.
    expect(errors, `"${name}" logs errors`).toEqual([])
  }
})
