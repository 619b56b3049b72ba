/*
 * Pictures the Cortex library: its folders, search, the dialog for adding, failures, and the
 * graph. openCortex takes the names of the folders to walk through, and without names stays at the
 * top. Entries that share a longer way go through openAddDialog or openGraph. The graph's entries
 * run without motion, so they need no wait for it to come to rest.
 */
import type { Page } from 'playwright-core'
import { cardOf, openCortex, showGraph } from '../../../tests/journeys/cortex/open-cortex'
import type { Picture } from '../picture'

/** Without motion the graph is finished as soon as it is painted. */
const STILL = { reducedMotion: true }

export const PICTURES: readonly Picture[] = [
  {
    name: 'cortex',
    async show(page) {
      await openCortex(page, 'Lab', 'Measurement methods')
      // With exact, names that merely contain the word, such as Unpin, don't match.
      await page.getByRole('button', { name: 'Pin', exact: true }).click()
      // Goes back to the top, where the pinned folder can be seen. The search is limited to the
      // breadcrumb because a button named Cortex stands elsewhere on the page too.
      await page.getByRole('navigation', { name: 'Breadcrumb' }).getByRole('button', { name: 'Cortex' }).click()
      // Last, because the clicks before it move the pointer away.
      await cardOf(page, 'Lab').hover()
    },
  },
  { name: 'cortex-company', show: (page) => openCortex(page, 'Company') },
  {
    name: 'cortex-narrow',
    async show(page) {
      await page.setViewportSize({ width: 960, height: 700 })
      await openCortex(page, 'Clients', 'Harbour Hall')
    },
  },
  {
    name: 'cortex-search',
    async show(page) {
      await openCortex(page)
      await page.getByRole('searchbox').fill('survey')
      // The filter is chosen after the search text is filled in, so the picture shows the two
      // together.
      await page.getByRole('button', { name: 'Choose what to show' }).click()
      await page.getByRole('menuitemradio', { name: 'Recent' }).click()
    },
  },
  { name: 'cortex-add', show: openAddDialog },
  {
    name: 'cortex-add-where',
    async show(page) {
      await openAddDialog(page)
      await page.getByRole('button', { name: 'New folder' }).click()
    },
  },
  {
    name: 'cortex-add-files',
    async show(page) {
      await openAddDialog(page)
      await page.getByRole('button', { name: 'File or link' }).click()
      await page.getByRole('button', { name: 'Continue' }).click()
      const files = ['Stage sweep.txt', 'Balcony sweep.csv', 'Analyser.exe']
      const buffer = Buffer.from('125 Hz, 1.9 s')
      // The files exist only in memory and share one content. Their type is left empty, so the
      // name is what tells them apart: the .exe is turned away, which makes it 2 of 3.
      await page.getByLabel('Choose files').setInputFiles(files.map((name) => ({ name, mimeType: '', buffer })))
      await page.getByText('2 of 3 added').waitFor()
    },
  },
  {
    name: 'cortex-rename-folder',
    async show(page) {
      await openCortex(page, 'Lab', 'Materials')
      await page.getByRole('button', { name: 'Folder actions' }).click()
      await page.getByRole('menuitem', { name: 'Rename' }).click()
      // Lab already has a folder named Instruments, the one openAddDialog opens. The name is
      // therefore refused and the alert appears without an arranged fault.
      await page.getByLabel('Folder name').fill('Instruments')
      await page.keyboard.press('Enter')
      await page.getByRole('alert').waitFor()
    },
  },
  {
    name: 'cortex-failed',
    prepare: ({ faults }) => faults.add({ kind: 'refuse', status: 500, code: 'down', path: '/api/desktop/cortex' }),
    async show(page) {
      // Clicks the button directly, as the library can't load here and there are no folders to
      // walk through.
      await page.getByRole('button', { name: 'Cortex' }).click()
      await page.getByRole('alert').waitFor()
    },
  },
  { name: 'cortex-graph', app: STILL, show: openGraph },
  {
    name: 'cortex-graph-wide',
    app: STILL,
    async show(page) {
      // Set before the graph opens, so it is drawn for the wide window from the start.
      await page.setViewportSize({ width: 1680, height: 1050 })
      await openGraph(page)
    },
  },
  {
    name: 'cortex-graph-chosen',
    app: STILL,
    async show(page) {
      await openGraph(page)
      await page.getByRole('searchbox', { name: 'Find in the graph' }).fill('Measurement methods')
      // Enter takes the match for the typed title, which leaves that document chosen in the graph.
      await page.keyboard.press('Enter')
    },
  },
  { name: 'cortex-graph-many', app: STILL, platform: { documents: 5_000 }, show: openGraph },
]

/**
 * Starts inside a folder, so the dialog opens from there; callers can click in it at once, since
 * it is awaited.
 */
async function openAddDialog(page: Page) {
  await openCortex(page, 'Lab', 'Instruments')
  await page.getByRole('button', { name: 'Add', exact: true }).click()
  await page.getByRole('dialog').waitFor()
}

async function openGraph(page: Page) {
  await openCortex(page)
  await showGraph(page)
}
