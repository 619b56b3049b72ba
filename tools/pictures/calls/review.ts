/*
 * Pictures the review page of a call: its tabs, the approving and pushing of to-dos, and the
 * questions asked about it. Each state in STATES describes just what to do once the call is open;
 * inLayout opens the call and turns the state into a wide and a stacked picture. The guest's
 * picture stands apart, since it signs in as somebody else and reaches the call through the team's
 * calls.
 */
import type { Page } from 'playwright-core'
import { runCommand } from '../../../stand_in/platform/commands'
import { PEOPLE } from '../../../stand_in/platform/company/people'
import { askQuestion, openAsk, openFullReviewCall } from '../../../tests/journeys/calls/open-call'
import { signInAs } from '../../../tests/journeys/sign-in-as'
import type { Picture } from '../picture'

const QUESTION = 'What would the panels cost?'
/** The smallest window, in which the panes stand one below the other. */
const STACKED = { width: 960, height: 600 }

/**
 * Returns a show function instead of running one, so a tab's entry needs no function of its own.
 * The pattern is tied to the start of the name, which leaves room for text after it, such as a
 * count.
 */
const showTab = (name: RegExp) => (page: Page) => page.getByRole('tab', { name }).click()

async function chooseList(page: Page) {
  await page.getByRole('button', { name: 'Add to a list' }).click()
  // Playwright refuses to click when several elements match, so first() settles it if Main hall is
  // found more than once.
  await page.getByRole('dialog').getByRole('button', { name: 'Main hall' }).first().click()
}

/** Each starts on the call's page, and is taken in both layouts. */
const STATES: readonly Picture[] = [
  { name: 'todos', show: async () => {} },
  {
    name: 'todos-approved',
    async show(page) {
      await page.getByRole('button', { name: 'Approve 3 to-dos' }).click()
      // Approving changes the button's label, so this second click waits until the approval has
      // gone through. Then nth(2), counted from zero, ticks the third checkbox.
      await page.getByRole('button', { name: 'Approved 3' }).click()
      await page.getByRole('checkbox').nth(2).check()
    },
  },
  { name: 'summary', show: showTab(/^Summary/) },
  { name: 'decisions', show: showTab(/^Decisions/) },
  { name: 'blockers', show: showTab(/^Blockers/) },
  { name: 'questions', show: showTab(/^Questions/) },
  { name: 'push', show: chooseList },
  {
    name: 'push-failed',
    async show(page, _app, platform) {
      // The failure has to be arranged before the to-dos are sent; the alert is the sign that it
      // has reached the page.
      runCommand('pushing partial', platform)
      await chooseList(page)
      await page.getByRole('button', { name: 'Add to-dos' }).click()
      await page.getByRole('alert').waitFor()
    },
  },
  { name: 'ask-empty', show: openAsk },
  {
    name: 'ask-thinking',
    platform: { wordMs: 3_000 },
    async show(page) {
      await openAsk(page)
      await askQuestion(page, QUESTION)
      // This state passes by itself, so the picture depends on a slow answer: wordMs is 3,000
      // here, against 1 for the finished answer.
      await page.getByText('Running Search transcript…').waitFor()
    },
  },
  {
    name: 'ask-answered',
    platform: { wordMs: 1 },
    async show(page) {
      await openAsk(page)
      await askQuestion(page, QUESTION)
      await page.getByRole('link', { name: /^Choosing acoustic panels/ }).waitFor()
    },
  },
  {
    name: 'ask-failed',
    platform: { wordMs: 1 },
    async show(page, _app, platform) {
      // Set before the question is asked, since it is the answer to that question that has to
      // break.
      runCommand('answers break', platform)
      await openAsk(page)
      await askQuestion(page, QUESTION)
      await page.getByText('Not answered').waitFor()
    },
  },
]

export const PICTURES: readonly Picture[] = [
  ...STATES.flatMap((state) => [inLayout(state, 'wide'), inLayout(state, 'stacked')]),
  {
    name: 'review-guest',
    signedOut: true,
    async show(page) {
      await signInAs(page, PEOPLE.chloe)
      await page.getByRole('button', { name: 'Team calls' }).click()
      await openFullReviewCall(page)
    },
  },
]

/**
 * Whatever else a state sets, such as platform, is kept through setUp, while name and show are
 * replaced. The state push becomes review-push-wide and review-push-stacked.
 */
function inLayout({ name, show, ...setUp }: Picture, layout: 'wide' | 'stacked'): Picture {
  return {
    ...setUp,
    name: `review-${name}-${layout}`,
    async show(page, app, platform) {
      // The size is set before the call opens, so the state's own steps already run in the stacked
      // layout. The wide picture keeps the size the page came with.
      if (layout === 'stacked') await page.setViewportSize(STACKED)
      await openFullReviewCall(page)
      await show(page, app, platform)
    },
  }
}
