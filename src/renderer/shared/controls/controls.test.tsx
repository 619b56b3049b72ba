/*
 * Drives the shared controls with a simulated mouse and keyboard, and checks what they report to
 * their callbacks. The callbacks are mocks that never pass a new value back, so the controls keep
 * the state they were rendered with unless a test renders again.
 */
import { render, screen } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { expect, test, vi } from 'vitest'
import { TickBox } from '../fields/tick-box'
import { Button } from './button'
import { SegmentedRadio } from './segmented-radio'
import { SegmentedTabs } from './segmented-tabs'
import { SwitchRow } from './setting-row'

const WHY = 'Only people who manage the workspace can change this.'

test('a click on the label toggles a switch, unless it is disabled', async () => {
  const onChange = vi.fn()
  const { rerender } = render(<SwitchRow label="Record video" checked={false} onChange={onChange} disabled />)
  await userEvent.click(screen.getByText('Record video'))
  expect(onChange).not.toHaveBeenCalled()

  // The same click now reports true, the opposite of `checked`.
  rerender(<SwitchRow label="Record video" checked={false} onChange={onChange} />)
  await userEvent.click(screen.getByText('Record video'))
  expect(onChange).toHaveBeenCalledExactlyOnceWith(true)
})

test('busy and held-back controls are focusable and announced as disabled, but neither submit nor change', async () => {
  // Prevents the default, so that a submit that did get through would be counted without the form
  // being sent.
  const onSubmit = vi.fn((event) => event.preventDefault())
  const onChange = vi.fn()
  render(
    <form onSubmit={onSubmit}>
      <TickBox checked={false} onChange={onChange} disabledReason={WHY} aria-label="Everyone" />
      <Button type="submit" busy>
        Saving…
      </Button>
      <Button type="submit" disabledReason={WHY}>
        Save
      </Button>
    </form>,
  )
  // In the order of the form, because each Tab in the loop moves on by one control.
  for (const control of [
    screen.getByRole('checkbox'),
    screen.getByRole('button', { name: 'Saving…' }),
    screen.getByRole('button', { name: 'Save' }),
  ]) {
    await userEvent.tab()
    expect(document.activeElement).toBe(control)
    expect(control.getAttribute('aria-disabled')).toBe('true')
    // Space and the mouse are both tried, since a control could block one and let the other
    // through.
    await userEvent.keyboard(' ')
    await userEvent.click(control)
  }
  expect(onSubmit).not.toHaveBeenCalled()
  expect(onChange).not.toHaveBeenCalled()
})

test('arrow keys select the next enabled tab or segment', async () => {
  const onTab = vi.fn()
  const onSegment = vi.fn()
  // The disabled option is in the middle, so that a single arrow key has to skip it.
  const options = [
    { value: 'list', label: 'List' },
    { value: 'timeline', label: 'Timeline', disabledReason: WHY },
    { value: 'brief', label: 'Brief' },
  ]
  // The radio group's value matches none of its options, so it starts with nothing chosen.
  render(
    <>
      <SegmentedTabs
        tabs={options.map(({ value, ...tab }) => ({ id: value, ...tab }))}
        activeId="list"
        onChange={onTab}
        ariaLabel="Views"
        tabDomId={(id) => `tab-${id}`}
        panelDomId={(id) => `panel-${id}`}
      />
      <SegmentedRadio label="Views" options={options} value="one from an older version" onChange={onSegment} />
    </>,
  )
  await userEvent.tab()
  await userEvent.keyboard('{ArrowRight}')
  expect(onTab).toHaveBeenCalledExactlyOnceWith('brief')
  expect(document.activeElement).toBe(screen.getByRole('tab', { name: 'Brief' }))

  // Back to the active tab, from where one Tab leads out of the tabs and into the radio group.
  screen.getByRole('tab', { name: 'List' }).focus()
  await userEvent.tab()
  // With Alt held, End must not select anything. The same key without it then picks the last
  // option.
  await userEvent.keyboard('{Alt>}{End}{/Alt}')
  expect(onSegment).not.toHaveBeenCalled()
  await userEvent.keyboard('{End}')
  expect(onSegment).toHaveBeenCalledExactlyOnceWith('brief')
  // That wasn't taken, and still the keys go on from there.
  await userEvent.keyboard('{ArrowLeft}')
  // From Brief, the step to the left skips Timeline and ends at List.
  expect(onSegment).toHaveBeenLastCalledWith('list')
})
