/*
 * Walks the note through the states that main can send: a choice, another choice, a loss, and
 * being let in again. The steps build on each other, since the hook stays mounted and each state
 * replaces the one before.
 */
import { renderHook, screen, waitFor } from '@testing-library/react'
import type { ReactNode } from 'react'
import { expect, test } from 'vitest'
import { fakeBridge } from '../../../tests/fake-bridge'
import { KeptPagesProvider } from '../shared/reads/kept-pages'
import { useClosedWorkspaceNote } from './use-closed-workspace-note'

const HALL = { id: 'hall', name: 'Hall' }
const SCHOOL = { id: 'school', name: 'School' }

test('names a workspace that was closed to the person, but says nothing of a new choice', async () => {
  const bridge = fakeBridge()
  const wrapper = ({ children }: { children: ReactNode }) => (
    <KeptPagesProvider userId="maren">{children}</KeptPagesProvider>
  )
  renderHook(useClosedWorkspaceNote, { wrapper })
  const choose = (chosen: typeof HALL | null, lost?: typeof HALL) =>
    bridge.emit('workspace.onStateChanged', { status: 'ready', chosen, options: [HALL, SCHOOL], lost })
  await choose(HALL)
  // Stands for the person's return to the window. Hall is chosen by now, so the hook doesn't skip
  // the read.
  window.dispatchEvent(new Event('focus'))
  expect(bridge.requests('workspace.readAgain')).toHaveLength(1) // They may have been let into a third.
  await choose(SCHOOL)
  expect(screen.queryByText(/was closed/)).toBeNull()
  await choose(null, SCHOOL)
  await screen.findByText(/“School” was closed.* Choose another workspace/)
  // Without `lost` the hook has no name to show, and the effect's cleanup takes the toast away.
  await choose(null) // They were let in again.
  await waitFor(() => expect(screen.queryByText(/was closed/)).toBeNull())
})
