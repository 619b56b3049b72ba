/*
 * Runs the dashboard view on a fake bridge and checks what a person sees when pages fail, vanish,
 * can't be drawn or are out of date. Each test gives `showDashboard` a function that decides, at
 * every read, what a page holds. Tests change a flag between clicks to make a later read of the
 * same page turn out differently.
 */
import { render, screen, waitFor } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { expect, test, vi } from 'vitest'
import { fakeBridge } from '../../../tests/fake-bridge'
import { KeptPagesProvider } from '../shared/reads/kept-pages'
import { DashboardView } from './dashboard-view'
import { DASHBOARDS_COPY } from './dashboards-copy'
import { preloadBoardRenderer } from './loaded-board'

/**
 * Every fake answer carries this name, whatever the list says after a rename. The last test relies
 * on that.
 */
const SUMMARY = { id: 'd', name: 'Promotions', sharedByName: null, updatedAt: '', copyForClient: false }
/**
 * The id is the name, so one string serves `drawOf`, `visit` and the tabs.
 */
const PAGES = ['Spring', 'Autumn'].map((name) => ({ id: name, name }))
const SPRING = { theme: null, brand: null, tracker: { state: 'empty', message: 'No promotions yet.' } }

/** `drawOf` gives what each page shows, or null for a page that isn't there. */
function showDashboard(drawOf: (page: string) => Record<string, unknown> | null, kind = 'promo_tracker') {
  fakeBridge({
    workspace: { getState: async () => ({ status: 'ready', chosen: null, options: [] }) },
    dashboards: {
      async get({ pageId }) {
        // The view asks without a page id at first, and that stands for the first page.
        const shown = pageId ?? 'Spring'
        const draw = drawOf(shown)
        if (!draw) return { status: 'not-found' }
        // The same `draw` fills both fields, so the helper serves 'promo_tracker' and 'layout'
        // alike.
        const detail = {
          ...{ kind, dashboard: SUMMARY, pages: PAGES, pageId: shown, rows: [] },
          ...{ draw, fixedCards: null, promoTracker: draw },
        }
        return { status: 'ok', detail, webLink: null, workspaceId: 'w' }
      },
    },
  })
  const viewOf = (name: string) => (
    <KeptPagesProvider userId="maren">
      <DashboardView summary={{ ...SUMMARY, name }} menu={null} webOff={null} webFailed={null} onShare={() => {}} />
    </KeptPagesProvider>
  )
  const { rerender } = render(viewOf(SUMMARY.name))
  // Rendering the same tree again keeps the view mounted, with its state, as a rename in the list
  // does.
  return { rename: (name: string) => rerender(viewOf(name)) }
}

const visit = (page: string) => userEvent.click(screen.getByRole('button', { name: page }))

test('a page that fails leaves the other pages of its dashboard alone', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  await preloadBoardRenderer()
  // The answer arrives as usual. Reading `tracker` is what throws, so the failure belongs to
  // drawing the page, not to fetching it.
  const broken = {
    get tracker() {
      throw new Error('broken')
    },
  }
  showDashboard((page) => (page === 'Spring' ? SPRING : broken))
  await screen.findByText('No promotions yet.')
  await visit('Autumn')
  await screen.findByRole('button', { name: 'Try again' })
  await visit('Spring')
  await screen.findByText('No promotions yet.')
  // Both pages are in the cache now, and show at once.
  await visit('Autumn')
  await visit('Spring')
  // `getByText` doesn't wait, unlike `findByText` above, so the board must be back as soon as the
  // click is done.
  expect(screen.getByText('No promotions yet.')).toBeTruthy()
})

test('a deleted page leads to the first one, and a dashboard that is gone keeps no tabs and no buttons', async () => {
  await preloadBoardRenderer()
  let isGone = false
  showDashboard((page) => (page === 'Spring' && !isGone ? SPRING : null))
  await screen.findByText('No promotions yet.')
  await visit('Autumn')
  // Autumn is asked for and not found first, and only then does the view return to Spring, hence
  // the wait.
  await waitFor(() => expect(screen.getByRole('button', { current: 'page' }).textContent).toBe('Spring'))
  expect(screen.getByText('No promotions yet.')).toBeTruthy()
  // From here Spring is missing too, so the return to the first page finds nothing either.
  isGone = true
  await visit('Autumn')
  await screen.findByText(DASHBOARDS_COPY.boardNotFound)
  expect(screen.queryAllByRole('button')).toEqual([])
})

test('a board that can’t be read says so, with a way to the web', async () => {
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  await preloadBoardRenderer()
  // `rows` is empty, so there are no own widgets to fall back on and the message for the web is
  // left.
  showDashboard(() => ({ page: 'damaged' }), 'layout')
  await screen.findByText(DASHBOARDS_COPY.webOnlyTitle)
})

test('a page that was kept from before a rename doesn’t bring the old name back', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  await preloadBoardRenderer()
  let isOffline = false
  const { rename } = showDashboard(() => {
    if (isOffline) throw new Error('offline')
    return SPRING
  })
  await screen.findByText('No promotions yet.')
  await visit('Autumn')
  await visit('Spring')
  rename('Offers')
  // The new read of Autumn fails, which leaves the kept copy with 'Promotions' in it. It was asked
  // for before the rename, so the heading must stay 'Offers'.
  isOffline = true
  await visit('Autumn')
  expect(screen.getByRole('heading', { level: 1 }).textContent).toBe('Offers')
})
