import type { ReactNode } from 'react'
import { App } from './app'
import { preloadScreen } from './frame/screen'
import { frameKind } from './shared/frame-kind'

type WindowRoot = {
  /** `argument` is the decoded text after the first slash of the hash, or empty. */
  readonly load: (argument: string) => Promise<ReactNode>
  /** The window shows nothing but what the root paints. */
  readonly transparent?: boolean
}

/** Every window but the main one, by its location hash. Only `import()` here: each window loads its own code alone. */
const WINDOW_ROOTS: Readonly<Record<string, WindowRoot>> = {
  '#floating': { load: () => import('./floating/floating-app').then(({ FloatingApp }) => <FloatingApp />) },
  '#offer': { load: () => import('./floating/offer-app').then(({ OfferApp }) => <OfferApp />), transparent: true },
  '#pill': { load: () => import('./floating/pill-app').then(({ PillApp }) => <PillApp />), transparent: true },
  '#notch': { load: () => loadNotch(false), transparent: true },
  '#notch-capsule': { load: () => loadNotch(true), transparent: true },
  '#meeting-card': {
    load: () => import('./meetings/meeting-card-app').then(({ MeetingCardApp }) => <MeetingCardApp />),
    transparent: true,
  },
  '#clip-panel': {
    load: () => import('./clips/panel/clip-panel-app').then(({ ClipPanelApp }) => <ClipPanelApp />),
    transparent: true,
  },
  '#clip-area': {
    load: () => import('./clips/overlays/clip-area-app').then(({ ClipAreaApp }) => <ClipAreaApp />),
    transparent: true,
  },
  '#clip-bubble': {
    load: (id) =>
      import('./clips/overlays/clip-bubble-app').then(({ ClipBubbleApp }) => <ClipBubbleApp cameraId={id} />),
    transparent: true,
  },
  '#clip-capture': {
    load: () =>
      import('./clips/capture/run-capture-page').then(({ runCapturePage }) => void runCapturePage(vemraCapture)),
  },
  ...(!import.meta.env.VEMRA_PACKAGED && {
    '#gallery': { load: (filter) => import('./gallery/gallery').then(({ Gallery }) => <Gallery filter={filter} />) },
  }),
}

async function loadNotch(capsule: boolean) {
  const { NotchApp } = await import('./floating/notch/notch-app')
  return <NotchApp capsule={capsule} />
}

/** The root of the window with this location hash. Any unknown hash is the main window. */
export async function pageFor(hash: string): Promise<ReactNode> {
  const [name = '', ...rest] = hash.split('/')
  const root = WINDOW_ROOTS[name]
  if (!root) {
    // The styles use it to leave room for the system's window buttons and to mark the drag regions.
    document.documentElement.dataset.frame = frameKind()
    preloadScreen()
    return <App />
  }
  if (name !== '#gallery') document.addEventListener('mouseup', leaveButton)
  if (root.transparent) document.body.classList.add('bg-transparent', 'overflow-hidden')
  return root.load(decodeURIComponent(rest.join('/')))
}

/**
 * Whoever clicks "Pause" in a small window and types on would otherwise press "Resume" with the next space. A screen
 * reader's own press, which counts no clicks, leaves the focus where it is.
 */
function leaveButton({ detail }: MouseEvent) {
  const focused = document.activeElement
  if (detail > 0 && focused instanceof HTMLButtonElement && focused.role !== 'radio') focused.blur()
}
