/*
 * Renders two notes without a place, one of them a linked chart, and checks their labels, tooltip
 * and focus.
 */
import { render, screen } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { expect, test } from 'vitest'
import { Tooltips } from '../../../renderer/shared/overlays/tooltips'
import { NonFillableNoteLayer } from './non-fillable-notes'

test('each badge tells what to do about its element, also after a click', async () => {
  // "photo" is missing from the map below, so it gets the default wording of a pasted picture.
  const notes = ['chart', 'photo'].map((elementId) => ({ elementId, slideIndex: 0, boundingBox: null }))
  render(
    <>
      <NonFillableNoteLayer notes={notes} visualByElementId={new Map([['chart', 'linked-chart']])} />
      <Tooltips />
    </>,
  )
  expect(screen.getAllByRole('button').map(({ textContent }) => textContent)).toEqual(['Linked', 'Manual'])
  await userEvent.click(screen.getByRole('button', { name: /^Manual/ }))
  expect(screen.getByRole('tooltip').textContent).toBe("This won't update automatically — replace it each report.")
  // The badge focuses itself when clicked, so focus doesn't depend on the browser doing so.
  expect(document.activeElement?.textContent).toBe('Manual')
})
