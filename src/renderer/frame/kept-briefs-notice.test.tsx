/*
 * Walks a kept text through a refused save, a successful retry and a new edit, with a fake bridge
 * answering each request by hand. The two cases pair a status with whether the text reached the
 * disk, which changes what the notice says.
 */
import { render, screen } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { expect, test, vi } from 'vitest'
import { fakeBridge } from '../../../tests/fake-bridge'
import { webJson } from '../../bridge/web-answer'
import { closeKeptBrief, noteBriefText, openKeptBrief, startKeptBriefs } from '../shared/kept-text/kept-briefs'
import { KeptBriefsNotice } from './kept-briefs-notice'

const PLACE = { kind: 'document', placeId: 'd1' } as const

/**
 * Leaves a document with unsaved changes: `stored` is the text it was opened with, `text` what was
 * typed before closing.
 */
function leaveText(stored: string, text: string) {
  openKeptBrief({ ...PLACE, slug: 'notes', title: 'Notes', contentMarkdown: stored, lastEditedAt: 'v1' }, '')
  noteBriefText(PLACE, text, stored, false)
  closeKeptBrief(PLACE)
}

test.each([
  [403, true],
  [404, false],
])('after a %s nobody is sent to finish a text, and it can be saved later (on disk: %s)', async (status, onDisk) => {
  const bridge = fakeBridge({ tasks: { keptBriefs: async () => [], keepBrief: async () => ({ onDisk }) } })
  const userId = crypto.randomUUID()
  await startKeptBriefs(userId)
  leaveText('base', 'first')
  render(<KeptBriefsNotice userId={userId} />)
  const tryAgain = async () => userEvent.click(await screen.findByRole('button', { name: 'Try again' }))

  await tryAgain()
  await bridge.answer('cortex.editorRequest', webJson(status, {}))
  const said = screen.getByRole('alert').textContent
  expect(said).toContain('or you can’t change it any more')
  // The warning about quitting must appear exactly when the text isn't on disk.
  expect(said?.includes('until Vemra quits')).toBe(!onDisk)

  await tryAgain()
  await bridge.answer('cortex.editorRequest', webJson(200, { document: { updatedAt: 'v2' } }))
  await vi.waitFor(() => expect(screen.queryByRole('alert')).toBeNull())

  // The saved 'first' is now the base. The notice must offer the document again, so the earlier
  // refusal no longer counts.
  leaveText('first', 'second')
  expect((await screen.findByRole('alert')).textContent).toMatch(/open the document to finish/i)
})
