import { render } from '@testing-library/react'
import { expect, test } from 'vitest'
import type { CallListItem } from '../../../../bridge/calls/call-list'
import { CallCard } from './call-card'

const KEPT_OUT = {
  id: 'call',
  title: 'Harbour Hall',
  meetingSource: 'meet',
  startedAtISO: '2026-03-10T09:00:00Z',
  durationMs: null,
  people: [],
  sections: {},
  capturedRecently: true,
  recorderName: 'Maren',
  recorderSourceKind: 'bot',
  recorderJoinFailure: 'not_admitted',
} as unknown as CallListItem

test.each([
  { name: 'missed', item: KEPT_OUT, isRecorded: false },
  { name: 'recorded all the same', item: { ...KEPT_OUT, durationMs: 60_000 }, isRecorded: true },
])('a notetaker that was kept out of a call that was $name', ({ item, isRecorded }) => {
  const { container } = render(<CallCard item={item} showRecorder onOpen={() => {}} />)
  expect(container.textContent).toContain('Notetaker kept out')
  expect(/recorded/i.test(container.textContent ?? '')).toBe(isRecorded)
})
