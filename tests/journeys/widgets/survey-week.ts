/*
 * Opens the seeded survey document, finds widgets in it by title, works their options menu and
 * stores extra widgets for the journeys. A widget lives in two places, as a record in the widget
 * store and as an envelope in the document's markdown, and `storeWidget` writes both.
 */
import type { Page } from 'playwright-core'
import type { WidgetCode } from '../../../src/bridge/cortex/cortex-widget'
import { buildWidgetEnvelope } from '../../../src/bridge/markdown/widget-envelopes'
import type { Platform } from '../../../stand_in/platform/start-platform'
import { widgetStore } from '../../../stand_in/platform/widgets/widget-store'
import { openDocument, storedDocument } from '../documents/open-document'

/** The seeded document with a checklist and a chart. */
export const SURVEY_WEEK = { places: ['Company', 'Know-how'], title: 'Survey week', slug: 'survey-week' }

export const openSurveyWeek = (page: Page) => openDocument(page, SURVEY_WEEK.places, SURVEY_WEEK.title)

/**
 * Gives the inside of the frame, so locators made from it search the widget's own page.
 */
export const widgetTitled = (page: Page, title: string) => page.getByTitle(title).first().contentFrame()

export async function chooseFromWidgetMenu(page: Page, name: string) {
  // Takes the page's first widget, whichever that is.
  await page.getByRole('button', { name: 'Widget options' }).first().press('Enter')
  await page.getByRole('menuitem', { name }).press('Enter')
}

/** Stores a widget past every check, at the end of a document. */
export function storeWidget(platform: Platform, slug: string, fields: WidgetCode & { readonly title: string }) {
  const document = storedDocument(platform, slug)
  const widget = widgetStore(platform).put({ ...fields, documentId: document.id, source: 'paste', dataSource: null })
  // Comes after `put`, since the envelope carries the stored widget's id.
  document.markdown += `\n\n${buildWidgetEnvelope(widget.id)}`
  return widget
}
