/*
 * Tests the picker from the inside out: first the plain functions that rank, group and suggest
 * options, then the rendered list with its search, labels and keyboard. The rendered tests go
 * through `Picker`, which fills in the required props. The two mocks near the end are shared at
 * module level and never reset, so their call counts hold only as long as a single test uses them.
 */
import { render, screen } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { useState } from 'react'
import { expect, test, vi } from 'vitest'
import { buildOptions, suggestedOptionsFor } from './picker-options'
import { RebindPickerContent, type RebindPickerContentProps } from './rebind-picker-content'
import { groupMetricsBySource, rankMetricOptions } from './search-options'

/**
 * Without entries no metric counts as locked. Sharing one map also keeps the picker's memoized
 * options stable across rerenders.
 */
const NONE_MISSING = new Map()
const OPTIONS = buildOptions(NONE_MISSING)
const keys = (options: readonly { readonly metricKey: string }[]) => options.map(({ metricKey }) => metricKey)

function Picker(props: Partial<RebindPickerContentProps>) {
  // The props come last, so a test can replace either default.
  return <RebindPickerContent availability={NONE_MISSING} onSelect={() => {}} {...props} />
}
/**
 * Field rows have an aria-label. The manual row has none, so its text is read instead.
 */
const rows = () => screen.queryAllByRole('radio').map((row) => row.ariaLabel ?? row.textContent)
const search = (text: string) => userEvent.type(screen.getByLabelText('Search fields'), text)

test('a search ranks what the text names as a label before what only holds it', () => {
  const ranked = keys(rankMetricOptions(OPTIONS, 'aov'))
  expect(ranked[0]).toBe('average_order_value')
  expect(rankMetricOptions(OPTIONS, 'google search console').every(({ connector }) => connector === 'gsc')).toBe(true)
  expect(keys(rankMetricOptions(OPTIONS, 'klaviyo_open_rate'))).toContain('klaviyo_open_rate')
  // Every plain object inherits a property of this name, so a lookup in one would wrongly find
  // something.
  expect(rankMetricOptions(OPTIONS, 'constructor')).toEqual([])
  // An empty query hands back the very same array, not a copy.
  expect(rankMetricOptions(OPTIONS, '')).toBe(OPTIONS)
})

test('sources keep their order, whatever ranks first', () => {
  // Reversed, and with a sourceless option in front, the input contradicts the expected order as
  // far as it can.
  const ranked = OPTIONS.toReversed()
  const withoutSource = ranked.slice(0, 1).map((option) => ({ ...option, connector: null }))
  expect(groupMetricsBySource([...withoutSource, ...ranked]).map(({ connector }) => connector)).toEqual([
    ...['shopify', 'shopify_analytics', 'ga4', 'klaviyo', 'gsc', 'quickbooks', 'subscription', 'sms'],
    null,
  ])
})

test('suggestions keep their order, without doubles and unknown fields', () => {
  const suggestions = ['sessions', 'constructor', 'orders', 'sessions'].map((token) => ({ token }))
  expect(keys(suggestedOptionsFor(suggestions, [OPTIONS]))).toEqual(['sessions', 'orders'])
})

test('the manual row and the suggestions outlast every search', async () => {
  const { rerender } = render(<Picker onHandleIt={() => {}} spotSuggestions={[{ token: 'orders' }]} />)
  // A text that no field holds, so only what ignores the search is left.
  await search('xqzt')
  expect(rows()).toEqual(["I'll handle it", 'Orders (Shopify)'])
  expect(screen.queryByText('No fields match your search.')).toBeNull()
  // The rerender keeps the typed text. Without suggestions no group remains, so the message
  // appears although the manual row is still there.
  rerender(<Picker onHandleIt={() => {}} />)
  expect(rows()).toEqual(["I'll handle it"])
  screen.getByText('No fields match your search.')
})

test('a row says what speaks against it', () => {
  const availability = new Map(['sms_subscribers', 'orders'].map((key) => [key, { status: 'unavailable' }] as const))
  const claimedByToken = new Map([
    ['sessions', ['20,861', '507']],
    ['total_users', ['507']],
  ])
  // The spot's own find, 507, is taken out of the claims: Sessions keeps only "20,861", and Total
  // Users has none left.
  render(
    <Picker {...{ availability, claimedByToken }} ownFind="507" disabledTokens={new Map([['discounts', 'Why']])} />,
  )
  // This metric is unavailable and sourceless at once, and the missing connector wins.
  screen.getByLabelText('SMS Subscribers (SMS) — No connector yet')
  screen.getByLabelText('Orders (Shopify) — Not connected yet')
  screen.getByLabelText('Sessions (Google Analytics) — already fills "20,861"')
  screen.getByLabelText('Total Users (Google Analytics)')
  const unavailable = screen.getByLabelText('Discounts (Shopify)')
  expect([unavailable.ariaDisabled, unavailable.dataset.tip, unavailable.tabIndex]).toEqual(['true', 'Why', -1])
})

const onSelect = vi.fn()
const onHandleIt = vi.fn()
const UNAVAILABLE = new Map([['sessions', 'Why']])
const SUGGESTIONS = ['orders', 'sessions', 'gross_revenue'].map((token) => ({ token }))

/**
 * Feeds each preview back as the selection, so an arrow key marks a row without calling
 * `onSelect`.
 */
function PreviewingPicker() {
  const [token, setToken] = useState('')
  const options = { disabledTokens: UNAVAILABLE, spotSuggestions: SUGGESTIONS, onSelect, onHandleIt }
  return <Picker {...options} selectedToken={token} onPreview={setToken} />
}

test('arrow keys pass over what can’t be chosen, and lead from the manual row to the end of the list', async () => {
  render(<PreviewingPicker />)
  // Leaves the manual row and the three suggestions. As Sessions is disabled, the keys walk
  // through three stops: manual, Orders, Gross Revenue.
  await search('xqzt')
  await userEvent.keyboard('{Tab}')
  expect(document.activeElement?.textContent).toBe("I'll handle it")
  // From the first stop, up wraps around to the last.
  await userEvent.keyboard('{ArrowUp}')
  expect(screen.getByRole('radio', { checked: true }).textContent).toBe('Gross Revenue')
  // The next step up passes over Sessions and lands on Orders, which Enter then chooses.
  await userEvent.keyboard('{ArrowUp}{Enter}')
  expect(onSelect.mock.calls).toEqual([['orders']])
  // Reaching the manual row by arrow only focuses it. It takes Enter to call `onHandleIt`.
  await userEvent.keyboard('{ArrowUp}{Enter}')
  expect(onHandleIt).toHaveBeenCalledOnce()
  expect(onSelect).toHaveBeenCalledOnce()
})
