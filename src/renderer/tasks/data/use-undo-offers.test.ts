/*
 * Checks that an offer's `leave` runs when a newer offer retires it, but only while its toast
 * still shows.
 */
import { act, renderHook } from '@testing-library/react'
import { expect, test, vi } from 'vitest'
import { retireLiveUndo } from '../../shared/undo-offers'
import { useUndoOffers } from './use-undo-offers'

test.each([true, false])(
  'a newer offer hands on one that outlives the screen, if its toast shows: %s',
  (toastShows) => {
    const { result } = renderHook(() => useUndoOffers('scope'))
    const leave = vi.fn()
    act(() => result.current.offerUndo({ message: 'Archived “Hall”', toast: true, undo: vi.fn(), leave }))
    // Closing the toast strips `leave` from the entry, so retiring it falls back to `end`, which
    // this entry lacks.
    if (!toastShows) act(() => result.current.closeToast())
    act(() => void retireLiveUndo())
    expect(result.current.offer).toBeNull()
    expect(leave).toHaveBeenCalledTimes(toastShows ? 1 : 0)
  },
)
