/*
 * Checks that a mounted card keeps its DOM element when `isLate` turns true afterwards.
 */
import { render, screen } from '@testing-library/react'
import { expect, test } from 'vitest'
import { LateCard } from './late-card'

test('a card on screen stays as it is when a new read moves it down the page', () => {
  const cardAt = (isLate: boolean) => (
    <LateCard isLate={isLate}>
      <input defaultValue="Typed" />
    </LateCard>
  )
  const { rerender } = render(cardAt(false))
  const card = screen.getByRole('textbox')
  rerender(cardAt(true))
  // `toBe` compares identity, so a new input that merely looks the same would fail.
  expect(screen.getByRole('textbox')).toBe(card)
})
