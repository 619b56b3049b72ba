/*
 * Exercises the page-link routes over HTTP: the search, the lookup of names for link targets and
 * the creation of a new page. `start` gives each test its own platform and stops it when the test
 * finishes, so a page made in one test can't show up in another. Some answers are checked against
 * the document library, which is read straight from the platform's store.
 */
import { expect, onTestFinished, test } from 'vitest'
import { PEOPLE, type Person } from '../company/people'
import { cortexStore } from '../cortex/cortex-store'
import { requestAs } from '../request-as'
import { startPlatform } from '../start-platform'

const PAGE_LINKS = '/api/desktop/doc-page-links'
const { maren, daniel, priya, chloe } = PEOPLE

async function start() {
  const platform = await startPlatform({ plain: true })
  onTestFinished(() => platform.stop())
  const { documents } = cortexStore(platform).libraryOf(platform.company.workspaces.tidewell)
  return {
    documents,
    search: (person: Person, query: string) => requestAs(platform, person, 'GET', `${PAGE_LINKS}/search?${query}`),
    post: (person: Person, path: string, body: object) => requestAs(platform, person, 'POST', PAGE_LINKS + path, body),
  }
}

test('the search finds documents and briefs, but neither the present page nor a closed one', async () => {
  const { search } = await start()
  expect((await search(maren, 'q=harb+HALL')).pages).toContainEqual(
    expect.objectContaining({ kind: 'folder-brief', name: 'Harbour Hall', location: 'Brief in Projects' }),
  )
  expect((await search(maren, 'q=salary')).pages).toMatchObject([{ location: 'Company / Leadership' }])
  expect((await search(maren, 'q=salary&excludeSlug=salary-bands')).pages).toEqual([])
  expect((await search(priya, 'q=salary')).pages).toEqual([])
})

test('a name is told only to those who can open the page', async () => {
  const { documents, post } = await start()
  // Takes kind and id out of each link in the document's text: `(page:a/b)` gives kind `a` and id
  // `b`.
  const links = documents.get('balcony-study')?.markdown.matchAll(/\(page:(.+?)\/(.+?)\)/g) ?? []
  const targets = [...links].map(([, kind, id]) => ({ kind, id }))
  const namesFor = async (person: Person) =>
    Object.values<{ name: string }>((await post(person, '', { targets })).names)

  // The order of the links in the seeded document matters here. The first is skipped, the second
  // and third must carry the same name, and exactly two more must follow, one deleted and one
  // unavailable.
  const [, ours, theirs, ...nameless] = await namesFor(maren)
  expect(theirs).toMatchObject({ state: 'ok', name: ours?.name })
  expect(nameless).toEqual([{ state: 'deleted' }, { state: 'unavailable' }])
  // The last target is the one that was unavailable to Maren, so the difference lies in the person
  // and not in the page.
  expect((await namesFor(daniel)).at(-1)).toMatchObject({ state: 'ok', name: 'Finance' })
})

test('a new page is an empty document beside the present one, and a guest is refused', async () => {
  const { documents, post, search } = await start()
  const body = { title: 'Night trains', nextToSlug: 'travel-policy' }
  expect(await post(chloe, '/new-page', body)).toEqual({ error: 'new_page_refused', reason: 'forbidden' })
  expect((await search(chloe, 'q=&excludeSlug=travel-policy')).newPage).toEqual({
    available: false,
    reason: 'forbidden',
  })

  const { page } = await post(priya, '/new-page', body)
  const { folderId } = documents.get('travel-policy') ?? {}
  // The slug comes from the title, and the folder from the page named in `nextToSlug`.
  expect(documents.get('night-trains')).toMatchObject({ id: page.id, markdown: '', folderId })
})
