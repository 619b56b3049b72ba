import type { Locator, Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { cortexStore } from '../../../stand_in/platform/cortex/cortex-store'
import { button } from '../controls'
import { expectAccessible } from '../expect-accessible'
import { signedInApp } from '../signed-in-app'
import { cardOf, headingOf, openCortex, showGraph } from './open-cortex'

const CORTEX_API = '/api/desktop/cortex'

const pinnedRow = (page: Page, name: string) =>
  page.getByRole('list', { name: 'Pinned' }).getByRole('button', { name, exact: true })

/** Presses Tab until the control has the focus, then Enter. */
async function pressByKeyboard(control: Locator, direction: 'Tab' | 'Shift+Tab' = 'Tab') {
  const { keyboard } = control.page()
  // The focus is checked before each press, so a control that already has it gets Enter at once.
  // After 41 presses in vain the loop throws, as it would otherwise go round for ever on a control
  // that can't be reached.
  for (let presses = 0; !(await control.evaluate((element) => element === document.activeElement)); presses++) {
    if (presses > 40) throw new Error(`The keyboard doesn't reach ${control}`)
    await keyboard.press(direction)
  }
  await keyboard.press('Enter')
}

/**
 * The focus moves on from wherever the last step left it: backwards to "Add", then forwards
 * through what that opens.
 */
async function startAdding(page: Page, option: string) {
  await pressByKeyboard(button(page, 'Add'), 'Shift+Tab')
  await pressByKeyboard(button(page, option))
  await pressByKeyboard(button(page, 'Continue'))
}

async function dropOn(zone: Locator, { files = [], link = '' }: { files?: string[]; link?: string }) {
  // The function runs in the page, where the test's variables don't exist, so the names and the
  // link go over as an argument.
  await zone.evaluate(
    (element, dropped) => {
      const dataTransfer = new DataTransfer()
      for (const name of dropped.files) dataTransfer.items.add(new File([`Text of ${name}`], name))
      if (dropped.link) dataTransfer.setData('text/uri-list', dropped.link)
      // It bubbles, so a listener on an element around the zone gets it too.
      element.dispatchEvent(new DragEvent('drop', { dataTransfer, bubbles: true, cancelable: true }))
    },
    { files, link },
  )
}

test('a new folder is filled, found, pinned and renamed, and is still pinned after a restart', async () => {
  const { page, app, platform, relaunch } = await signedInApp({ app: { reducedMotion: true } })
  const dropZone = page.getByRole('group', { name: 'Files and links' })
  await openCortex(page, 'Lab')
  await expectAccessible(page)

  await startAdding(page, 'New folder')
  // The line break is typed as Enter, which submits the name.
  await page.keyboard.type('Chapel\n')
  await pressByKeyboard(cardOf(page, 'Chapel'))
  await pressByKeyboard(button(page, 'Pin'))

  await startAdding(page, 'File or link')
  await expectAccessible(page)
  await dropOn(dropZone, { files: ['Nave.md', 'Choir.txt', 'Apse.csv', 'Crypt.md', 'Porch.md', 'Belfry.md'] })
  await headingOf(page, 'Nave').waitFor()
  await page.getByRole('navigation', { name: 'Breadcrumb' }).getByText('Chapel').waitFor()
  // The last of the six files is looked for by its contents, which dropOn made from its name. This
  // shows that the bytes arrived, and not just a title.
  expect([...cortexStore(platform).files.values()].map(({ bytes }) => String(bytes))).toContain('Text of Belfry.md')

  await startAdding(page, 'File or link')
  await dropOn(dropZone, { link: 'https://docs.google.com/document/d/organ' })
  await page.keyboard.press('Enter')
  await pressByKeyboard(button(page, 'Import file'))
  await headingOf(page, 'docs.google.com/document/d/organ').waitFor()

  await page.getByRole('searchbox').pressSequentially('belf')
  await page.getByRole('button', { name: /^Belfry Lab \/ Chapel/ }).waitFor()
  await expectAccessible(page)

  await pressByKeyboard(page.getByRole('main').getByRole('button', { name: 'Cortex' }))
  const canvas = await showGraph(page)
  await page.getByRole('searchbox', { name: 'Find in the graph' }).pressSequentially('crypt\n')
  await page.getByText('A document in Chapel').waitFor()
  await expectAccessible(page)
  await pressByKeyboard(button(page, 'Close details'))
  await canvas.click() // The found node stands at the centre.
  await page.getByText('A document in Chapel').waitFor()

  await pinnedRow(page, 'Chapel').press('Enter')
  await pressByKeyboard(button(page, 'Folder actions'))
  await page.keyboard.press('Enter')
  await page.keyboard.type('Abbey\n')
  await headingOf(page, 'Abbey').waitFor()

  await app.quit()
  const { page: restarted } = await relaunch()
  await button(restarted, 'Cortex').click()
  await pinnedRow(restarted, 'Abbey').click()
  // Six dropped files and one imported document make seven, all still in the folder under its new
  // name.
  await expect.poll(() => restarted.getByRole('list', { name: 'Documents' }).getByRole('button').count()).toBe(7)
})

test('a failing platform costs neither the tree nor a typed name, and a write that may have landed says so', async () => {
  const { page, platform } = await signedInApp()
  platform.faults.add({ kind: 'refuse', status: 503, code: 'down', path: CORTEX_API })
  await button(page, 'Cortex').click()
  await page.getByRole('alert').waitFor()
  platform.faults.clear()
  await button(page, 'Try again').click()
  await cardOf(page, 'Studio').click()

  // From here reading is refused, while a write loses its answer. The app can't tell whether the
  // folder exists, and the card for "Leases" at the end shows that it does.
  platform.faults.add({ kind: 'refuse', status: 503, code: 'down', method: 'GET', path: CORTEX_API })
  platform.faults.add({ kind: 'lose', method: 'POST', path: CORTEX_API })
  await startAdding(page, 'New folder')
  await page.keyboard.type('Leases\n')
  await page.getByRole('alert').getByText('may have been created').waitFor()
  // The typed name stays in its field, so nobody has to type it again.
  expect(await page.getByLabel('Folder name').inputValue()).toBe('Leases')
  await page.keyboard.press('Escape')
  await page.getByText("Couldn't refresh").waitFor()
  // The refresh has failed, but the cards loaded earlier are still shown.
  await cardOf(page, 'Finance').waitFor()

  platform.faults.clear()
  await button(page, 'Try again').click()
  await cardOf(page, 'Leases').waitFor()
})

test("a client's calls open in the calls area, and a search answer streams to the page", async () => {
  const { page } = await signedInApp()
  await openCortex(page, 'Clients', 'Alameda School')
  await cardOf(page, 'Calls').click()
  await page.getByRole('article').first().waitFor()
  await headingOf(page, 'Alameda School').waitFor()

  const lastEvent = await page.evaluate(
    () =>
      new Promise((resolve, reject) => {
        // The listener is set before the search starts, so no early piece is missed. Pieces of the
        // answer's text are passed over, and the first event of another type settles the promise.
        vemra.cortex.onSearchPiece(({ piece }) => {
          if (piece.kind === 'event' && piece.event.type !== 'answer_delta') resolve(piece.event)
        })
        // A search that can't start fails the test at once, instead of leaving it to wait for an
        // event until it times out.
        vemra.cortex.searchStart({ requestId: 'r1', body: { query: 'holiday' } }).catch(reject)
      }),
  )
  expect(lastEvent).toMatchObject({ result: { citations: [{ documentSlug: 'holidays-and-leave' }] } })
})
