/*
 * Fills two stored documents with copies of the same text, one ten times as long as the other, and
 * times opening them and clicking their star button. The texts are replaced before sign-in, and
 * measureDocument then works from the Handbook folder, to which it returns after each round. Both
 * kinds of click go through clickUntilPainted, so they are timed in the same way.
 */
import type { Page } from 'playwright-core'
import { headingOf, openCortex } from '../../../tests/journeys/cortex/open-cortex'
import { moreActions, rowOf, storedDocument } from '../../../tests/journeys/documents/open-document'
import { launchWithPlatform } from '../../../tests/journeys/launch-with-platform'
import { signInAsMaren } from '../../../tests/journeys/sign-in-as'
import { type Figure, median } from '../figure'

const SMALL = { title: 'Travel policy', slug: 'travel-policy', kilobytes: 20 }
const LARGE = { title: 'How we work', slug: 'how-we-work', kilobytes: 200 }
const ROUNDS = 5

/** Opening a document of the largest size, and a click on its page, against one a tenth as long. */
export async function measure(): Promise<Figure[]> {
  const { page, platform, stop } = await launchWithPlatform({ app: { reducedMotion: true } })
  try {
    // Read before the loop, which overwrites this document too.
    const section = storedDocument(platform, LARGE.slug).markdown
    for (const { slug, kilobytes } of [SMALL, LARGE]) {
      // repeat drops the fraction: a section of 2,998 characters gives 6 copies for 20 KB and 66
      // for 200 KB. A section above 19,998 characters would leave the small document empty.
      storedDocument(platform, slug).markdown = `${section}\n\n`.repeat((kilobytes * 1_000) / (section.length + 2))
    }
    await signInAsMaren(page, platform)
    await openCortex(page, 'Company', 'Handbook')
    const small = await measureDocument(page, SMALL.title)
    const large = await measureDocument(page, LARGE.title)
    return [
      {
        name: 'Opening a document of 200 KB',
        unit: 'ms',
        value: large.openMs,
        baseline: { name: '20 KB', value: small.openMs },
      },
      {
        name: 'A click on its page',
        unit: 'ms',
        value: large.clickMs,
        baseline: { name: '20 KB', value: small.clickMs },
      },
    ]
  } finally {
    await stop()
  }
}

async function measureDocument(page: Page, title: string) {
  const opens: number[] = []
  const clicks: number[] = []
  for (let round = 0; round < ROUNDS; round++) {
    opens.push(await rowOf(page, title).evaluate(clickUntilPainted))
    await moreActions(page).waitFor()
    const star = page.locator('button[aria-label="Star"]')
    // Five clicks in each of five rounds give 25 times, against five for opening.
    for (let click = 0; click < ROUNDS; click++) clicks.push(await star.evaluate(clickUntilPainted))
    // The next round looks for the document's row again, so it has to start from the folder.
    await page.getByRole('navigation', { name: 'Breadcrumb' }).getByRole('button', { name: 'Handbook' }).click()
    await headingOf(page, 'Handbook').waitFor()
  }
  return { openMs: median(opens), clickMs: median(clicks) }
}

/** Runs in the page. It starts at a frame, and ends when the document's text has been painted. */
async function clickUntilPainted(control: HTMLElement | SVGElement) {
  // Playwright sends this function to the page as source, so it cannot use anything from the
  // module around it.
  await new Promise(requestAnimationFrame)
  const startedAt = performance.now()
  control.dispatchEvent(new MouseEvent('click', { bubbles: true }))
  // The body runs before the condition is checked, so at least one timer passes after the click.
  // For the star, the heading is already there and the loop ends after that one.
  do await new Promise((resolve) => setTimeout(resolve))
  while (!document.querySelector('main h3'))
  return performance.now() - startedAt
}
