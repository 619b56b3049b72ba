/**
 * Call it when a press becomes a drag: the click that ends the drag reaches nobody, wherever it falls. That outlasts
 * the drag, because after Escape the button is still down. A click by keyboard has no `detail`, and passes.
 */
export function holdOffDragClick() {
  const press = new AbortController()
  const options = { capture: true, signal: press.signal }
  function swallow(event: MouseEvent) {
    if (event.detail === 0) return
    event.preventDefault()
    event.stopPropagation()
    press.abort()
  }
  window.addEventListener('click', swallow, options)
  // A new press means that the click isn't coming.
  window.addEventListener('pointerdown', () => press.abort(), options)
}
