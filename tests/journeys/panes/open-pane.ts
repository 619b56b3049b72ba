import type { Page } from 'playwright-core'
import { headingOf, openCortex } from '../cortex/open-cortex'

export async function openPane(page: Page, name: 'Agent memory' | 'Brand Kit') {
  await openCortex(page, 'Company')
  await page
    .getByRole('main')
    .getByRole('button', { name: new RegExp(`^${name}`) })
    .click()
  await headingOf(page, name).waitFor()
}
