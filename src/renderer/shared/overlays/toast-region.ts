import { followTopmostContainer, topmostContainer } from './overlay-stack'

let region: HTMLElement | undefined

/**
 * Where toasts stand, the newest lowest, at most three in sight. It moves into each dialog that opens, to stay in reach.
 * `WindowOverlays` puts it there early: screen readers announce only what changes in a region they know.
 */
export function toastRegion(): HTMLElement {
  if (!region) {
    region = document.createElement('div')
    region.setAttribute('role', 'status')
    region.setAttribute('aria-atomic', 'false') // Each toast once, not all of them again.
    region.className =
      'pointer-events-none fixed inset-x-4 bottom-16 z-60 flex flex-col items-center gap-2 type-body [&>:nth-last-child(n+4)]:hidden'
    followTopmostContainer(toastRegion)
  }
  const ground = topmostContainer()
  if (region.parentElement !== ground) ground.append(region)
  return region
}
