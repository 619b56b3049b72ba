/** With less, rows moved just when somebody had read the next title and set out for it. With more, old rows stay too long. */
const REST_MS = 2_000
const SLIP_PX = 4

let place = { x: 0, y: 0 }
let movedAt = Number.NEGATIVE_INFINITY

/**
 * Resolves once no hand has been on its way for 2 s, anywhere in the window. Rows that would move by themselves wait for
 * it, so that a press reaches the row that it was aimed at. Whoever uses the keyboard alone never waits.
 */
export async function handRests(): Promise<void> {
  for (;;) {
    const waitMs = movedAt + REST_MS - performance.now()
    if (waitMs <= 0) return
    await new Promise((resolve) => setTimeout(resolve, waitMs))
  }
}

function onPointer({ clientX: x, clientY: y }: PointerEvent) {
  if (Math.hypot(x - place.x, y - place.y) <= SLIP_PX) return
  place = { x, y }
  movedAt = performance.now()
}

function onWheel() {
  movedAt = performance.now()
}

// From the start, since a hand may have moved before anything waits for it.
window.addEventListener('pointermove', onPointer, true)
window.addEventListener('pointerdown', onPointer, true) // A finger is seen only when it presses.
window.addEventListener('wheel', onWheel, true)
