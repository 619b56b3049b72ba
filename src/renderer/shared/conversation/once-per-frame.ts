/**
 * Pieces of an answer arrive faster than the screen refreshes. A store calls `soon` for text, so that it renders once a
 * frame, and `now` for everything else: a hidden window gets no frames, and must still learn that an answer has ended.
 */
export function oncePerFrame(notify: () => void) {
  let frame: number | null = null

  function now() {
    if (frame !== null) cancelAnimationFrame(frame)
    frame = null
    notify()
  }

  return {
    now,
    soon() {
      frame ??= requestAnimationFrame(now)
    },
  }
}
