/*
 * Renders the attachments section against a fake bridge and gives the same unclear answer to two
 * actions, opening and removing. Only the removal may change the task, so only it reports an
 * unknown outcome.
 */
import { render, screen } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { test } from 'vitest'
import { fakeBridge } from '../../../../../tests/fake-bridge'
import { NOT_KNOWN } from '../../../shared/writes/settle'
import { ATTACHMENT_COPY } from './attachment-copy'
import { TaskAttachments } from './task-attachments'

/**
 * mayBeDone is what matters here: the request may have been carried out although no answer came.
 */
const UNREADABLE = { status: 'unavailable', retryAfterMs: null, mayBeDone: true } as const

test('without an answer, a removal may have been made, but a file just wasn’t opened', async () => {
  const bridge = fakeBridge()
  render(<TaskAttachments taskId="t" canEdit />)
  const plan = { id: 'a', kind: 'file', name: 'Plan.pdf', sizeBytes: 10 } as const
  await bridge.answer('tasks.attachments', { status: 'ok', attachments: [plan] })
  await userEvent.click(screen.getByRole('button', { name: 'Plan.pdf' }))
  await bridge.answer('tasks.openAttachment', UNREADABLE)
  screen.getByText(ATTACHMENT_COPY.openFailed)

  await userEvent.click(screen.getByRole('button', { name: /^Remove/ }))
  // The first click only asks for confirmation; this one sends the removal.
  await userEvent.click(screen.getByRole('button', { name: 'Remove' }))
  await bridge.answer('tasks.deleteAttachment', UNREADABLE)
  screen.getByText(NOT_KNOWN)
})
