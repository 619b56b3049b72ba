/*
 * Mounts `useFollowNewest` with a small log and the real button, then plays scrolls and new props
 * against it. The test sets the height of the content itself, so each distance from the bottom is
 * a plain subtraction. The view follows new text up to 80 pixels of scrolling up, and stays put
 * beyond that.
 */
import { fireEvent, render, screen } from '@testing-library/react'
import { expect, test } from 'vitest'
import { LatestButton } from './latest-button'
import { useFollowNewest } from './use-follow-newest'

const BOTTOM = 1_000

function Log({ revision = 'a', showing = true, asked = 'q1' }) {
  const { scrollerRef, onScroll, showLatest, jumpToLatest } = useFollowNewest(revision, showing, asked)
  // The button looks for the log inside its own parent, so the two must be siblings. `tabIndex`
  // lets the log take the focus.
  return (
    <div>
      <div role="log" tabIndex={-1} ref={scrollerRef} onScroll={onScroll} />
      {showLatest && <LatestButton onClick={jumpToLatest} />}
    </div>
  )
}

function scrolledTo(scrollTop: number) {
  const { rerender } = render(<Log />)
  // The height is set after the first render, and must stay configurable because a later test
  // makes the log grow.
  const log = Object.defineProperty(screen.getByRole('log'), 'scrollHeight', { value: BOTTOM, configurable: true })
  fireEvent.scroll(log, { target: { scrollTop } })
  return { log, rerender }
}

// 920 leaves 80 pixels below, which still counts as the bottom; 919 leaves 81, which doesn't. In
// the last case the text changes only while hidden, so the hook has to remember that until the log
// is shown.
test.each([
  { when: 'text arrives near the bottom', from: 920, steps: [{ revision: 'b' }], to: BOTTOM },
  { when: 'text arrives after scrolling up', from: 919, steps: [{ revision: 'b' }], to: 919 },
  { when: 'a question is asked', from: 100, steps: [{ revision: 'b', asked: 'q2' }], to: BOTTOM },
  { when: 'it is shown again unchanged', from: 100, steps: [{ showing: false }, {}], to: 100 },
  {
    when: 'it changed while hidden',
    from: 100,
    steps: [{ showing: false, revision: 'b' }, { revision: 'b' }],
    to: BOTTOM,
  },
])('when $when, the view goes from $from to $to', ({ from, steps, to }) => {
  const { log, rerender } = scrolledTo(from)
  for (const props of steps) rerender(<Log {...props} />)
  expect(log.scrollTop).toBe(to)
  // The button is there exactly when the view isn't at the bottom.
  expect(screen.queryByRole('button') !== null).toBe(to !== BOTTOM)
})

test('small steps up add up, also while new text pulls the view back between them', () => {
  const { log, rerender } = scrolledTo(BOTTOM)
  // Three steps of 30 make 30, 60 and 90. The first two are pulled back down; the third passes 80,
  // so the view stays where it is.
  for (const revision of ['b', 'c', 'd']) {
    fireEvent.scroll(log, { target: { scrollTop: BOTTOM - 30 } })
    rerender(<Log revision={revision} />)
    fireEvent.scroll(log) // The browser also reports the view's own scrolls.
  }
  expect(log.scrollTop).toBe(BOTTOM - 30)
  fireEvent.scroll(log, { target: { scrollTop: BOTTOM } })
  expect(screen.queryByRole('button')).toBe(null)
})

test('a card that grows while a line above goes away doesn’t count as scrolled', () => {
  const { log, rerender } = scrolledTo(BOTTOM)
  // The view is now 175 pixels from the bottom, but moved up by only 25. The hook goes by the 25
  // and keeps following.
  Object.defineProperty(log, 'scrollHeight', { value: BOTTOM + 150 })
  fireEvent.scroll(log, { target: { scrollTop: BOTTOM - 25 } })
  rerender(<Log revision="b" />)
  expect(log.scrollTop).toBe(BOTTOM + 150)
})

test('the button jumps to the newest entry, and leaves the focus in the conversation', () => {
  const { log } = scrolledTo(100)
  fireEvent.click(screen.getByRole('button'))
  expect(log.scrollTop).toBe(BOTTOM)
  expect(document.activeElement).toBe(log)
})
