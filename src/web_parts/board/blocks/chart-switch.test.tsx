/*
 * Tests the switch over a chart inside its section, and the segmented choice by itself. The chart
 * gets orders by store plus an extra client payload, and its draw function prints the measure,
 * title and source it receives, so the tests can read the picked tab's effect as text. Tabs are
 * moved by keyboard to check their order, the heading and the selection after a new render.
 */
import { render, screen, within } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { expect, test, vi } from 'vitest'
import { A2uiSection } from '../surface/layout/a2ui-section'
import { A2uiChartSwitch } from './chart-switch'
import { SegmentedChoice } from './segmented-choice'

const window = { startDate: '2026-03-01', endDate: '2026-03-02' }
const STORES = { byStore: { window, stores: [], total: { currencies: [], days: [], traffic: [] } } }
const CLIENTS = { daily: { window, status: 'not_ready' } }
const extra = { source: 'klaviyo.revenue', data: CLIENTS }

/**
 * An empty title prints as 'own title', which tells a chart without tabs from one whose tab names
 * it.
 */
function chart(data: unknown, focusedStore: string | null = null) {
  return (
    <A2uiSection title="Stores" wide headerChartId="chart" sourceMark="shopify">
      <A2uiChartSwitch
        {...{ nodeId: 'chart', source: 'shopify.orders', data, extra, focusedStore, measures: ['revenue'] }}
        draw={({ measures, title, entry }) => <p>{[...measures, title || 'own title', entry?.source].join(', ')}</p>}
      />
    </A2uiSection>
  )
}

test('the tabs stand in the heading, which names what is drawn, and stay when the board is read again', async () => {
  const { rerender } = render(chart(STORES))
  const marks = () => within(screen.getByRole('heading')).queryAllByRole('presentation')
  screen.getByRole('heading', { name: 'Revenue by store' })
  expect(marks()).toHaveLength(1)
  screen.getByRole('tab', { name: 'Revenue', selected: true }).focus()
  // The client tabs follow those of the stores, so the last tab is 'Owned %', drawn from the extra
  // payload.
  await userEvent.keyboard('{End}')
  screen.getByRole('heading', { name: 'Owned marketing % by client' })
  expect(marks(), 'the mark of the stores beside a title of Klaviyo').toHaveLength(0)
  screen.getByText('owned_pct, Owned marketing % by client, klaviyo.revenue')
  // From the last tab the first step wraps round to Revenue, and the second reaches AOV.
  await userEvent.keyboard('{ArrowRight}{ArrowRight}')
  expect(document.activeElement?.textContent?.trim()).toBe('AOV')
  // The copied payload is a new object, as after another read, and the AOV tab must outlast it.
  // The focused store turns 'by store' into 'of Hall'.
  rerender(chart({ ...STORES }, 'Hall'))
  screen.getByRole('heading', { name: 'AOV of Hall' })
})

test('a chart without stores has no tabs', () => {
  // The extra client payload is still passed, but it gives no tabs when the chart's own data has
  // nothing to draw.
  render(chart({}))
  expect(screen.queryByRole('tablist')).toBeNull()
  screen.getByRole('heading', { name: 'Stores' })
  screen.getByText(/own title/)
})

test('a choice calls back for another option alone, and never while it is held back', async () => {
  const onChange = vi.fn()
  const options = ['a', 'b', 'c'].map((value) => ({ value, label: value }))
  const choice = (disabledReason?: string) => (
    <SegmentedChoice label="Figure" options={options} value="a" {...{ onChange, disabledReason }} />
  )
  const { rerender } = render(choice())
  await userEvent.click(screen.getByRole('radio', { name: 'a' }))
  await userEvent.keyboard('{End}')
  expect(onChange).not.toHaveBeenCalled()
  // The value is still 'a', so a step to the left wraps round to 'c'.
  await userEvent.keyboard('{ArrowLeft}')
  expect(onChange).toHaveBeenLastCalledWith('c')

  rerender(choice('Not now'))
  screen.getByRole('radiogroup', { name: 'Figure', description: 'Not now' })
  await userEvent.click(screen.getByRole('radio', { name: 'b' }))
  await userEvent.keyboard('{ArrowRight}')
  // The one call is the earlier step to 'c', so the click and the arrow key added none while the
  // choice was held back.
  expect(onChange).toHaveBeenCalledOnce()
})
