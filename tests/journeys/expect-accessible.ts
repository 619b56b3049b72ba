import axe, { type AxeResults } from 'axe-core'
import type { Page } from 'playwright-core'
import { expect } from 'vitest'
import { transitionsEnded } from './controls'

/** Elements that may lie outside the page's landmarks, because they float above it. */
const FLOATING = 'dialog, [role=dialog], [role=alertdialog], [role=menu], [role=tooltip], svg'

/** A focus trap's hidden edges pass the focus on at once, which axe can't see. */
const FOCUS_GUARDS = '[data-floating-ui-focus-guard]'

/** Runs axe on the page, or on one part of the gallery. Call it on every screen that a journey shows. */
export async function expectAccessible(page: Page, part = 'html') {
  await transitionsEnded(page) // A text that is fading in has too little contrast.
  await page.evaluate(`${axe.source}; 0`) // The content policy would block a script element.
  await page.evaluate(`axe.configure({ checks: [{ id: 'region', options: { regionMatcher: '${FLOATING}' } }] })`)
  // What passes would fill megabytes.
  const violations = await page.evaluate<AxeResults['violations']>(
    `axe.run({ include: ['${part}'], exclude: ['${FOCUS_GUARDS}'] }, { resultTypes: ['violations'] }).then(({ violations }) => violations)`,
  )
  expect(violations.map(({ id, help, nodes }) => ({ id, help, at: nodes.map(({ target }) => target) }))).toEqual([])
}
