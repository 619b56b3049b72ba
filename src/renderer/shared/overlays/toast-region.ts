import { followTopmostContainer, topmostContainer } from './overlay-stack'

let region: HTMLElement | undefined

/**
 * The container of toasts: newest at the bottom, at most three visible. It stands above the chat page's message box, and
 * moves into each open dialog to stay usable.
 * `WindowOverlays` creates it early, because screen readers announce changes only in an existing live region.
 */
export function toastRegion(): HTMLElement {
  if (!region) {
    region = document.createElement('div')
    region.setAttribute('role', 'status')
    region.setAttribute('aria-atomic', 'false') // Announce only the new toast.
    region.className =
      'pointer-events-none fixed inset-x-4 bottom-[calc(anchor(--message-box_top,3.5rem)+0.5rem)] z-60 flex flex-col items-center gap-2 type-body in-[dialog]:bottom-16 data-raised:bottom-40 data-[raised=behind-menu]:z-40 [&>:nth-last-child(n+4)]:hidden'
    followTopmostContainer(toastRegion)
  }
  const container = topmostContainer()
  if (region.parentElement !== container) container.append(region)
  return region
}
