import { readFileSync } from 'node:fs'
import type { AxeResults } from 'axe-core'
import type { Page } from 'playwright-core'
import { expect } from 'vitest'
import { transitionsEnded } from './controls'

/** Elements that may lie outside the page's landmarks, because they float above it. */
const FLOATING = 'dialog, [role=dialog], [role=alertdialog], [role=menu], [role=tooltip], svg'

/** A focus trap's hidden edges pass the focus on at once, which axe can't see. */
const FOCUS_GUARDS = '[data-floating-ui-focus-guard]'

/** The browser leaves out options in a fieldset, and an `aria-hidden` without a value hides nothing. axe sees neither. */
const MISSED_BY_AXE = '[role=listbox] fieldset, [aria-hidden=""]'

/**
 * Evaluated in the page, since the content policy would block a script element. Elements are named by their selectors:
 * writing out their markup would only cost time.
 */
const SET_UP_AXE = `${readFileSync('node_modules/axe-core/axe.min.js', 'utf8')}
  axe.configure({ noHtml: true, checks: [{ id: 'region', options: { regionMatcher: '${FLOATING}' } }] })`

/** Runs axe on the page, or on one part of the gallery. Call it on every screen that a journey shows. */
export async function expectAccessible(page: Page, part = 'html') {
  await transitionsEnded(page) // A text that is fading in has too little contrast.
  if (!(await page.evaluate('typeof axe === "object"'))) await page.evaluate(SET_UP_AXE)
  const violations = await page.evaluate<AxeResults['violations']>(
    `axe.run({ include: ['${part}'], exclude: ['${FOCUS_GUARDS}'] }, { resultTypes: ['violations'] }).then(({ violations }) => violations)`,
  )
  expect(violations.map(({ id, help, nodes }) => ({ id, help, at: nodes.map(({ target }) => target) }))).toEqual([])
  expect(await page.locator(part).locator(MISSED_BY_AXE).count()).toBe(0)
}
