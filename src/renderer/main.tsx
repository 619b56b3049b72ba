import { lazy, StrictMode, Suspense } from 'react'
import { createRoot } from 'react-dom/client'
import './app.css'
import { App } from './app'
import { frameKind } from './frame/frame-kind'
import { WindowOverlays } from './shared/overlays/window-overlays'

// The styles keep room for the system's window buttons and say where the window can be moved.
document.documentElement.dataset.frame = frameKind()

// Every build but a packaged one has the gallery, in a file of its own.
const Gallery = import.meta.env.VEMRA_PACKAGED
  ? App
  : lazy(async () => ({ default: (await import('./gallery/gallery')).Gallery }))

// Words drawn before their letters have come would change shape before everybody's eyes.
const fontsLoaded = document.fonts.load('1em "Inter Variable"')

const root = document.getElementById('root')
if (root) fontsLoaded.finally(() => createRoot(root).render(page()))

function page() {
  const Page = location.hash === '#gallery' ? Gallery : App
  return (
    <StrictMode>
      <Suspense>
        <Page />
      </Suspense>
      <WindowOverlays />
    </StrictMode>
  )
}
