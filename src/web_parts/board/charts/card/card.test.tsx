/*
 * Checks what readers meet around a card's content: the corner action, the footnotes in a title's
 * tooltip, the marks of its sources and a long note that opens by key. Cards are rendered inside
 * the context providers that steer them, then rendered again with other values to see what
 * changes.
 */
import { fireEvent, render, screen } from '@testing-library/react'
import { expect, test, vi } from 'vitest'
import { CardTitleHiddenProvider, ChatCardCornerProvider, FootnoteSinkProvider } from '../../contract/card-surroundings'
import { CardSourceConnectorsProvider } from './card-sources'
import { CardTitle } from './card-title'
import { ChartFootnotes } from './chart-footnotes'
import { ChatCard } from './chat-card'
import { DatasetFullNoteCell } from './dataset-marks'

/**
 * The labels of the marks in drawing order. A connector's picture has an empty alt text and so
 * isn't counted as an image of its own.
 */
const marks = () => screen.queryAllByRole('img').map((mark) => mark.getAttribute('aria-label'))

test('only the outermost card has the corner action', () => {
  render(
    <ChatCardCornerProvider value={<button type="button">Open</button>}>
      <ChatCard>
        <ChatCard>Inside</ChatCard>
      </ChatCard>
    </ChatCardCornerProvider>,
  )
  // Both cards sit under the same provider, yet one button is found.
  expect(screen.getAllByRole('button', { name: 'Open' })).toHaveLength(1)
})

test('footnotes add up, each line once, and are withdrawn with their chart', () => {
  const sink = vi.fn()
  // Builds a new callback and new lists of lines on every call, so a second render has equal
  // content but no equal identities.
  const page = (shows: boolean) => (
    <FootnoteSinkProvider value={(id, lines) => sink(id, lines)}>
      <ChartFootnotes lines={['A', 'B']}>
        {shows && (
          <ChartFootnotes lines={['B', 'C']}>
            <CardTitle>Orders</CardTitle>
          </ChartFootnotes>
        )}
      </ChartFootnotes>
    </FootnoteSinkProvider>
  )
  const { rerender } = render(page(true))
  // The title gathers the lines of both levels, outer first, and the shared "B" appears once.
  expect(screen.getByRole('button', { name: 'Orders' }).getAttribute('data-tip')).toBe('A\nB\nC')
  // The id under which all three lines were reported, needed to recognise the withdrawal below.
  const [id] = sink.mock.calls.find(([, lines]) => lines?.length === 3) ?? []
  sink.mockClear()
  rerender(page(true))
  // Equal lines must not be reported again. A sink that stores them in state could otherwise
  // render and report without end.
  expect(sink).not.toHaveBeenCalled()
  rerender(page(false))
  // Exactly one call: null for the chart that left, and nothing for the outer one that stays.
  expect(sink.mock.calls).toEqual([[id, null]])
})

test('a card names its connector, its account, or the systems of a calculation', () => {
  const account = { connector: 'shopify', name: 'Tidewell EU' }
  const derived = { derived: { op: 'divide' as const, terms: [] }, basis: ['stripe', 'crm_of_tomorrow'] }
  // The same element is reused, so a changed mark shows that the title follows the context and not
  // its own props.
  const title = <CardTitle>Sales</CardTitle>
  const { rerender } = render(
    <CardSourceConnectorsProvider connector="klaviyo" account={account}>
      {title}
    </CardSourceConnectorsProvider>,
  )
  // The account belongs to Shopify, so it doesn't name the Klaviyo mark.
  expect(marks()).toEqual(['Source: Klaviyo'])
  rerender(
    <CardSourceConnectorsProvider connector="shopify" account={account}>
      {title}
    </CardSourceConnectorsProvider>,
  )
  expect(marks()).toEqual(['Shopify · Tidewell EU'])
  rerender(
    <CardSourceConnectorsProvider connector="shopify" provenanceOf={derived} account={account}>
      {title}
    </CardSourceConnectorsProvider>,
  )
  // The calculation's systems push out both connector and account, in the order of its basis. A
  // type without a known name is shown as it is written.
  expect(marks().slice(0, 2)).toEqual(['Source: Stripe', 'Source: crm_of_tomorrow'])
  expect(marks()[2]).toMatch(/^How this is derived: /)
  rerender(
    <CardSourceConnectorsProvider connector="shopify" fileOrigin="google_drive">
      <CardTitleHiddenProvider value="heading-marks">{title}</CardTitleHiddenProvider>
    </CardSourceConnectorsProvider>,
  )
  // The heading has the connector's mark, so the one for the file is left.
  expect(marks()).toEqual(['Google Drive · Uploaded file'])
})

test('one press of a key opens a long text, and the next one closes it', () => {
  render(<DatasetFullNoteCell label="Note" shortText="The launch…" fullText="The launch moved to May." />)
  const cell = screen.getByRole('button', { name: 'Open full text: The launch…' })
  for (const isOpen of [true, false]) {
    // `fireEvent` returns false when the default action was prevented. For a space that is
    // scrolling the page, or a click on key up, which would toggle the text a second time.
    expect(fireEvent.keyDown(cell, { key: ' ' })).toBe(false)
    expect(fireEvent.keyUp(cell, { key: ' ' })).toBe(false)
    expect(cell.getAttribute('aria-expanded')).toBe(String(isOpen))
  }
})
