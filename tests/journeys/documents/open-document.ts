import type { Page } from 'playwright-core'
import { PEOPLE } from '../../../stand_in/platform/company/people'
import { cortexStore } from '../../../stand_in/platform/cortex/cortex-store'
import type { Platform } from '../../../stand_in/platform/start-platform'
import { openCortex } from '../cortex/open-cortex'

export const moreActions = (page: Page) => page.getByRole('button', { name: 'More actions' })

export const rowOf = (page: Page, title: string) =>
  page.getByRole('list', { name: 'Documents' }).getByRole('button', { name: title }).first()

/** Through the cards of these places, to the document with this title. */
export async function openDocument(page: Page, places: readonly string[], title: string) {
  await openCortex(page, ...places)
  await rowOf(page, title).click()
  await moreActions(page).waitFor()
}

export async function chooseAction(page: Page, name: string) {
  await moreActions(page).click()
  await page.getByRole('menuitem', { name }).click()
}

/** The platform's own record, which can be changed in place. */
export function storedDocument(platform: Platform, slug: string) {
  const document = cortexStore(platform).libraryOf(platform.company.workspaces.tidewell).documents.get(slug)
  if (!document) throw new Error(`There is no document "${slug}"`)
  return document
}

/** Hands main what an editor does after a keystroke. */
export async function keepText(page: Page, platform: Platform, slug: string, content: string) {
  const { id: placeId, title, markdown: baseContent } = storedDocument(platform, slug)
  const text = { content, baseContent, sent: [], why: 'unsaved', since: 0 } as const
  const workspace = platform.company.workspaces.tidewell.id
  const brief = { kind: 'document', placeId, workspace, slug, title, text, aside: [] } as const
  await page.evaluate((request) => vemra.tasks.keepBrief(request), {
    userId: PEOPLE.maren.id,
    brief,
    event: 'typed',
  } as const)
}
