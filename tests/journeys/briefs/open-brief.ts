import type { Page } from 'playwright-core'
import type { Platform } from '../../../stand_in/platform/start-platform'
import { briefOf } from '../../../stand_in/platform/tasks/briefs/brief-store'
import { placeNamed } from '../../../stand_in/platform/tasks/tasks-for'
import { openTasks } from '../tasks/spaces-tree'

export const briefEditor = (page: Page) => page.getByRole('textbox', { name: 'Brief text' })

export const storedBrief = (platform: Platform, name: string) =>
  briefOf(platform, { id: placeNamed(platform, name).id, name })

export const showTab = (page: Page, name: string) =>
  page.getByRole('navigation', { name: 'Views' }).getByRole('button', { name, exact: true }).click()

/** Clicks down the tree of the tasks area, and opens the last place's Brief tab. */
export async function openBrief(page: Page, ...places: string[]) {
  await openTasks(page, ...places)
  await showTab(page, 'Brief')
  await briefEditor(page).waitFor()
}

export async function typeAtEnd(page: Page, text: string) {
  // Through the editor: it takes a moment to notice a caret that the browser has moved.
  await briefEditor(page).evaluate((element) => {
    const editor = Reflect.get(element, 'editor')
    editor.commands.setTextSelection(editor.state.doc.content.size)
    editor.view.focus()
  })
  await page.keyboard.type(text)
}

/** Opens the history, and in it the version at this place in the list. */
export async function openVersion(page: Page, index: number) {
  await page.getByRole('button', { name: 'History', exact: true }).click()
  const drawer = page.getByRole('dialog', { name: 'History' })
  await drawer.getByRole('listitem').nth(index).getByRole('button').click()
  await drawer.getByRole('button', { name: 'Compare with current' }).waitFor()
  return drawer
}
