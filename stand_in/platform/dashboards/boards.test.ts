/*
 * Puts the pages of each board in `boards` through the app's own readers and editing code. The
 * first test checks that the app can read what a page sends, and the second that cards can be
 * deleted from its specification. Both collect faults in a list and compare it with an empty one
 * at the end, so a single run names every page that fails.
 */
import { fileURLToPath } from 'node:url'
import { expect, test } from 'vitest'
import { deleteNode } from '../../../src/web_parts/board/spec/edits/delete-node'
import { parseA2uiSpec } from '../../../src/web_parts/board/spec/parsing/parse-a2ui-spec'
import { readPromoTrackerDraw } from '../../../src/web_parts/board/surface/promo-tracker/read-promo-tracker-draw'
import { readDesktopBoardDraw } from '../../../src/web_parts/board/surface/read-board-draw'
import { loadDomainFiles } from '../../../tools/load-domain-files'
import { PEOPLE } from '../company/people'
import type { Caller } from '../route'
import { startPlatform } from '../start-platform'
import type { Board } from './board'

const BOARDS = await loadDomainFiles<Board>(fileURLToPath(new URL('./boards', import.meta.url)), 'BOARD')

test('the app can read every page that isn’t marked as one for the web', async () => {
  const platform = await startPlatform({ plain: true })
  const workspace = platform.company.workspaces.tidewell
  const caller: Caller = { person: PEOPLE.maren, workspace, role: 'owner' }
  const faults: string[] = []
  for (const { id, exported: board } of BOARDS) {
    for (const { name, fallback = false, read } of board.pages) {
      const { draw, promoTracker } = await read(platform, caller)
      // A page with a `draw` is judged by that alone. One without it passes if its promo tracker
      // can be read, or if it has none, since its rows or fixed cards need no reader here.
      const isRead = draw ? readDesktopBoardDraw(draw) !== null : !promoTracker || readPromoTrackerDraw(promoTracker)
      if (isRead || fallback) continue
      const page = draw?.page as { readonly spec?: unknown } | undefined // As this folder's boards write it.
      // The reader just says that it failed, so the specification is parsed again to get a reason.
      // If that succeeds, the trouble lies around the specification or in its data.
      const parsed = parseA2uiSpec(page?.spec)
      faults.push(`${id}, "${name}": ${parsed.ok ? 'its envelope or data' : parsed.error}`)
    }
  }
  await platform.stop()
  expect(faults).toEqual([])
})

test('a card can be taken off any page, or a reason is given, and the page itself stays as it was', async () => {
  const platform = await startPlatform({ plain: true })
  const caller: Caller = { person: PEOPLE.maren, workspace: platform.company.workspaces.tidewell, role: 'owner' }
  const faults: string[] = []
  let removed = 0
  for (const { id, exported: board } of BOARDS) {
    for (const { read } of board.pages) {
      const { draw } = await read(platform, caller)
      const page = draw && readDesktopBoardDraw(draw)?.page
      if (page?.format !== 'a2ui') continue
      // Each deletion below starts from the same full specification, so they don't add up.
      // Comparing the text afterwards shows whether `deleteNode` changed its input instead of
      // returning an edited copy.
      const before = JSON.stringify(page.spec)
      for (const node of page.spec.components) {
        const edited = deleteNode(page.spec, node.id)
        // These two refusals are proper answers to a user. Any other error counts as a fault.
        const isExplained = !edited.ok && /cannot be deleted|would be left with no children/.test(edited.error)
        if (edited.ok) removed += 1
        else if (!isExplained) faults.push(`${id}, ${node.id}: ${edited.error}`)
      }
      if (JSON.stringify(page.spec) !== before) faults.push(`${id} was changed`)
    }
  }
  await platform.stop()
  expect(faults).toEqual([])
  // Guards against an empty success: if no page could be read, or each deletion was refused with a
  // reason, the list of faults would be empty too.
  expect(removed).toBeGreaterThan(50)
})
