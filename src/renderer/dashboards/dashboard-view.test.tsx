import { render, screen } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { expect, test, vi } from 'vitest'
import { fakeBridge } from '../../../tests/fake-bridge'
import { KeptPagesProvider } from '../shared/reads/kept-pages'
import { DashboardView } from './dashboard-view'
import { preloadBoardRenderer } from './loaded-board'

const SUMMARY = { id: 'd', name: 'Promotions', sharedByName: null, updatedAt: '', copyForClient: false }

test('a page that fails leaves the other pages of its dashboard alone', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  await preloadBoardRenderer()
  const pages = ['Spring', 'Autumn'].map((name) => ({ id: name, name }))
  const draws: Readonly<Record<string, Record<string, unknown>>> = {
    Spring: { theme: null, brand: null, tracker: { state: 'empty', message: 'No promotions yet.' } },
    Autumn: {
      get tracker() {
        throw new Error('broken')
      },
    },
  }
  fakeBridge({
    workspace: { getState: async () => ({ status: 'ready', chosen: null, options: [] }) },
    dashboards: {
      async get({ pageId }) {
        const shown = pageId ?? 'Spring'
        const detail = {
          ...{ kind: 'promo_tracker', dashboard: SUMMARY, pages, pageId: shown, rows: [] },
          ...{ draw: null, fixedCards: null, promoTracker: draws[shown] ?? null },
        }
        return { status: 'ok', detail, webLink: null, workspaceId: 'w' }
      },
    },
  })
  render(
    <KeptPagesProvider userId="maren">
      <DashboardView summary={SUMMARY} menu={null} webOff={null} webFailed={null} onShare={() => {}} />
    </KeptPagesProvider>,
  )
  await screen.findByText('No promotions yet.')
  const visit = (page: string) => userEvent.click(screen.getByRole('button', { name: page }))
  await visit('Autumn')
  await screen.findByRole('button', { name: 'Try again' })
  await visit('Spring')
  await screen.findByText('No promotions yet.')
  // Both pages are in the cache now, and show at once.
  await visit('Autumn')
  await visit('Spring')
  expect(screen.getByText('No promotions yet.')).toBeTruthy()
})
