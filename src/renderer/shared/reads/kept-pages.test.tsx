/*
 * Checks that `useKeptRead`, given the store from `useKeptStore`, can show an earlier answer on a
 * page that has just been mounted.
 */
import { act, render, screen } from '@testing-library/react'
import { expect, test } from 'vitest'
import { fakeBridge } from '../../../../tests/fake-bridge'
import { createKeptReads, readyVerdict } from './create-kept-reads'
import { KeptPagesProvider, useKeptStore } from './kept-pages'
import { useKeptRead } from './use-kept-read'

type Notes = { readonly status: 'ready' | 'failed' }
/**
 * Defined at module level, because a factory created during a render would be a new key in the
 * registry and get an empty store.
 */
const keptNotes = () => createKeptReads<Notes>()

test.each([
  { whose: 'a chosen workspace', chosen: { id: 'tidewell', name: 'Tidewell' } },
  { whose: 'the only workspace, which nobody chooses', chosen: null },
])('a screen shows at its next visit what it has read, in $whose', async ({ chosen }) => {
  fakeBridge({ workspace: { getState: async () => ({ status: 'ready', chosen, options: [] }) } })
  const visit = (count: number) => (
    <KeptPagesProvider userId="maren">
      <NotesPage key={count} />
    </KeptPagesProvider>
  )
  const { rerender } = render(visit(1))
  expect(screen.getByRole('status').textContent).toBe('loading')
  await act(async () => {})
  // The new key mounts a fresh page while the provider and its registry stay. Nothing is awaited
  // before the next check, so "ready" can only come from the store.
  rerender(visit(2))
  expect(screen.getByRole('status').textContent).toBe('ready')
})

function NotesPage() {
  const { state } = useKeptRead<Notes>({
    ...useKeptStore(keptNotes),
    key: 'notes',
    read: async () => ({ status: 'ready' }),
    rejected: { status: 'failed' },
    verdict: readyVerdict,
  })
  return <output>{state.status}</output>
}
