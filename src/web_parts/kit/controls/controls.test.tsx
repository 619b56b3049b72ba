/*
 * Checks through the rendered page that kit controls refuse use when they should, and that the
 * tabs skip a disabled one. Real clicks and keys are sent, so what counts is what a user could do,
 * not which props were passed.
 */
import { render, screen } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { expect, test, vi } from 'vitest'
import { FoundationButton } from './foundation-button'
import { FoundationSearchField } from './foundation-fields'
import { Tabs } from './tabs'

test('a control without an action, or with a reason, is disabled and says why', async () => {
  const onUse = vi.fn()
  render(
    <>
      <FoundationButton>Export</FoundationButton>
      <FoundationButton onClick={onUse} disabledReason="Choose a Space">
        Move
      </FoundationButton>
      <FoundationSearchField label="Search: people!" onChange={onUse} disabledReason="Still loading" />
    </>,
  )
  // "Export" has neither action nor reason, so its tip is the default text.
  expect(screen.getByRole('button', { name: 'Export' }).dataset.tip).toBe('Preview only')
  await userEvent.click(screen.getByRole('button', { name: 'Move' }))
  const search = screen.getByRole<HTMLInputElement>('searchbox')
  await userEvent.type(search, 'a')
  // The colon and the space become one hyphen, and the one left by the exclamation mark is cut
  // off.
  expect(search.name).toBe('search-people')
  expect(onUse).not.toHaveBeenCalled()
})

test('tabs pass over a disabled tab, whoever asks for it', async () => {
  const tabs = ['a', 'b', 'c'].map((id) => ({ id, label: id, panel: `Panel ${id}`, disabled: id === 'b' }))
  // Both props ask for the disabled tab, and `a` is shown instead.
  render(<Tabs tabs={tabs} ariaLabel="Views" defaultTabId="b" activeId="b" />)
  const shown = () => screen.getByRole('tabpanel').textContent
  await userEvent.click(screen.getByRole('tab', { name: 'b' }))
  expect(shown()).toBe('Panel a')
  await userEvent.keyboard('{ArrowRight}')
  expect(shown()).toBe('Panel c')
  // `c` is the last tab, so the arrow wraps round to `a`.
  await userEvent.keyboard('{ArrowRight}')
  expect(shown()).toBe('Panel a')
})
