/*
 * Pictures the editor in a document, in a task's description and in the gallery. Entries open the
 * text first, then type as a user would, because the menus open in answer to keys. The listbox
 * serves as the sign that such a menu is there.
 */
import { editDocument, pastePictures } from '../../../tests/journeys/editor/edit-document'
import { openTasks } from '../../../tests/journeys/tasks/spaces-tree'
import { findTask } from '../../../tests/journeys/tasks/task-panel'
import type { Picture } from '../picture'

export const PICTURES: readonly Picture[] = [
  {
    name: 'editor-whole',
    async show(page) {
      await page.setViewportSize({ width: 1500, height: 1750 })
      await editDocument(page, { places: ['Company', 'Know-how'], title: 'Field guide to room surveys' })
    },
  },
  {
    name: 'editor-slash-menu',
    async show(page) {
      await editDocument(page)
      // The line break is typed as Enter, so the slash stands at the start of a new line and not
      // behind existing text.
      await page.keyboard.type('\n/')
      await page.getByRole('listbox').waitFor()
    },
  },
  {
    name: 'editor-unreachable',
    async show(page, _app, { faults }) {
      await editDocument(page)
      // Both faults are added once the document is open. Saving the text, a PATCH, loses its
      // connection, while adding the picture, a POST, hangs for a minute, so the picture shows the
      // two side by side.
      faults.add({ kind: 'drop', method: 'PATCH', path: '/api/desktop/cortex' })
      faults.add({ kind: 'slow', ms: 60_000, method: 'POST', path: '/api/desktop/cortex' })
      await page.keyboard.type('\nThe stage: ')
      await pastePictures(page, ['stage.png'])
      // The message comes only after a save has failed, so this wait covers the editor's own delay
      // before saving as well.
      await page.getByText('Your last changes aren’t saved yet').waitFor()
    },
  },
  {
    name: 'editor-description',
    async show(page) {
      await openTasks(page, 'Harbour Hall', 'Main hall')
      const panel = await findTask(page, 'Find the late echo under the balcony')
      await panel.getByRole('button', { name: 'Description, open to edit' }).click()
      // Matches the editor only once it has the focus, so typing can't start before the
      // description has turned from plain text into an editor.
      await page.locator('.ProseMirror:focus').pressSequentially('Ask the organ builder.')
    },
  },
  {
    name: 'editor-classic-menu',
    async show(page) {
      await page.evaluate(() => history.replaceState(null, '', '#gallery/editor/editor'))
      await page.reload()
      // Several editors can stand in the gallery, so the slash goes to the one named Classic.
      await page.getByRole('textbox', { name: 'Classic' }).pressSequentially('/')
      await page.getByRole('listbox').waitFor()
    },
  },
]
