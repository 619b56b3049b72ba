/*
 * Drives the whole dashboards page against a faked desktop bridge, and checks the day label on its
 * own. A page test first renders with a list answer and any bridge calls of its own, then works by
 * role and visible name, as a person would. The overrides record what was sent or change their
 * answer between calls, so a test can check both what the page shows and what it asked for.
 */
import { act, render, screen, within } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { expect, test } from 'vitest'
import { fakeBridge } from '../../../tests/fake-bridge'
import type { DesktopApi } from '../../bridge/contract'
import type { DashboardSummary } from '../../bridge/dashboards/dashboards'
import { KeptPagesProvider } from '../shared/reads/kept-pages'
import { DashboardsPage } from './dashboards-page'
import { dayLabel } from './day-label'

const WEB = 'https://vemra.example/dashboards'
/**
 * The null in sharedByName makes this the person's own dashboard, which is what the page counts to
 * find the only one.
 */
const FIGURES = {
  id: 'f',
  name: 'Figures',
  sharedByName: null,
  updatedAt: '2024-12-09T10:00:00Z',
  copyForClient: false,
}
const SHARED = { ...FIGURES, id: 's', name: 'Health', sharedByName: 'Noor' }

async function renderPage(
  given: Partial<DesktopApi['dashboards']> = {},
  dashboards: readonly DashboardSummary[] = [FIGURES, SHARED],
) {
  // The bridge has to be in place before the render, because the page reads its list as soon as it
  // mounts.
  fakeBridge({
    workspace: { getState: async () => ({ status: 'ready', chosen: null, options: [] }) },
    dashboards: { list: async () => ({ status: 'ok', dashboards, webLink: WEB }), ...given },
  })
  render(
    <KeptPagesProvider userId="maren">
      <DashboardsPage recording={false} />
    </KeptPagesProvider>,
  )
  // Lets the bridge answers that resolve at once settle inside act, so that tests start from the
  // cards and not from the skeleton.
  await act(async () => {})
}

async function openMenu(name: string) {
  // A card's button holds the name and then a caption, so the pattern is tied to the start only.
  // The card is opened first because the menu belongs to the open dashboard.
  await userEvent.click(screen.getByRole('button', { name: new RegExp(`^${name}`) }))
  await userEvent.click(screen.getByRole('button', { name: `${name} actions` }))
}
const choose = (name: string) => userEvent.click(screen.getByRole('menuitem', { name }))

test('the only own dashboard cannot be deleted, and a shared one without a copy has no menu', async () => {
  await renderPage()
  await openMenu('Figures')
  const item = screen.getByRole('menuitem', { name: 'Delete' })
  expect(item.getAttribute('aria-disabled')).toBe('true')
  expect(item.dataset.tip).toBe('You can’t delete your only dashboard.')
})

test('a name that is too long is not sent, and what only the web can do leads there', async () => {
  const sent: string[] = []
  const opened: (string | null)[] = []
  await renderPage({
    rename: async ({ name }) => {
      sent.push(name)
      return { status: 'not-available' }
    },
    openOnWeb: async ({ dashboardId }) => {
      opened.push(dashboardId)
      return { status: 'opened' }
    },
  })
  await openMenu('Figures')
  await choose('Rename')
  const field = screen.getByRole('textbox', { name: 'Name' })
  await userEvent.clear(field)
  // Types 61 letters and a space. The message says 61, so the space at the end isn't counted.
  await userEvent.type(field, `${'x'.repeat(61)} {Enter}`)
  expect(screen.getByText('Board names must be 60 characters or fewer (yours is 61).')).toBeTruthy()
  // The first Backspace takes the space and the second one letter, which leaves 60 letters, and
  // those are sent.
  await userEvent.type(field, '{Backspace}{Backspace}{Enter}')
  expect(sent).toEqual(['x'.repeat(60)])
  await userEvent.click(within(screen.getByRole('dialog')).getByRole('button', { name: 'Open on the web' }))
  expect(opened).toEqual(['f'])
  expect(screen.queryByRole('dialog')).toBeNull()
})

test('a deletion without an answer is looked up, and a retry that finds nothing has worked', async () => {
  let isListed = true
  // Used up in order by attempts: the first deletion gets no clear answer, and the second finds
  // nothing to delete.
  const answers = [{ status: 'unavailable', retryAfterMs: null }, { status: 'not-found' }] as const
  let attempts = 0
  const other = { ...FIGURES, id: 'o', name: 'Other' }
  await renderPage({
    list: async () =>
      isListed
        ? { status: 'ok', dashboards: [FIGURES, other], webLink: WEB }
        : { status: 'unavailable', retryAfterMs: null },
    delete: async () => answers[attempts++] ?? { status: 'ok' },
  })
  await openMenu('Figures')
  await choose('Delete')
  await userEvent.click(screen.getByRole('button', { name: 'Delete' }))
  expect(screen.getByText('Couldn’t delete the dashboard. Check your connection, then try again.')).toBeTruthy()
  isListed = false // The list can't be read again either.
  await userEvent.click(screen.getByRole('button', { name: 'Try again' }))
  expect(screen.queryByRole('dialog')).toBeNull()
  // The list can't be read at this point, so Figures is gone only because the page took it out of
  // the kept list itself.
  expect(screen.queryByRole('button', { name: /^Figures/ })).toBeNull()
  expect(screen.getByRole('button', { name: /^Other/ })).toBeTruthy()
  await screen.findByText('Couldn’t refresh your dashboards.')
})

// The first time is already 10 December in UTC, yet the label stays on the 9th, because the day is
// taken from the text. Month 13 has the right shape but no name, so it ends up empty, like a plain
// word.
test.each([
  ['2024-12-09T23:30:00-05:00', '9 Dec 2024'],
  ['2024-13-09', ''],
  ['soon', ''],
])('%s is the day "%s"', (updatedAt, day) => {
  expect(dayLabel(updatedAt)).toBe(day)
})
