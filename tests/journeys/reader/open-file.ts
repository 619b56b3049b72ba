import type { Page } from 'playwright-core'
import { headingOf } from '../cortex/open-cortex'
import { openDocument, rowOf } from '../documents/open-document'

export const FILES = ['Company', 'Reports and data']

/** From a document's page to another document of the same folder. */
export async function openSibling(page: Page, title: string) {
  await backToFolder(page)
  await rowOf(page, title).click()
  await headingOf(page, title).waitFor()
}

/** From a document's page to a document in other places. */
export async function openElsewhere(page: Page, places: readonly string[], title: string) {
  await page.getByRole('navigation', { name: 'Breadcrumb' }).getByRole('button').first().click()
  await openDocument(page, places, title)
}

export const backToFolder = (page: Page) =>
  page.getByRole('navigation', { name: 'Breadcrumb' }).getByRole('button').last().click()

/** The canvas of a PDF's page, once it has been rendered. */
export const renderedPage = (page: Page, pageNumber: number) =>
  page.locator(`canvas[aria-label^="Page ${pageNumber} of"][aria-busy="false"]`)

export const currentSlide = (page: Page) => page.getByRole('img', { name: 'Current slide' })
