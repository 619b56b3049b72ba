/*
 * Boots a renderer window: it makes the page-wide setup calls, then loads the page that the
 * location hash names and renders it with the window's overlays beside it.
 */
import { StrictMode } from 'react'
import { createRoot } from 'react-dom/client'
import './app.css'
import { pageFor } from './page-for'
import { copyOnPaper } from './shared/controls/copy-on-paper'
import { guardDoubleClicks } from './shared/controls/guard-double-clicks'
import { guardHeldKeys } from './shared/controls/guard-held-keys'
import { guardTypedWords } from './shared/controls/guard-typed-words'
import { nameComposingKeys } from './shared/controls/name-composing-keys'
import { ignoreWindowBlur } from './shared/focus/leave-field'
import { WindowOverlays } from './shared/overlays/window-overlays'

async function start(container: HTMLElement) {
  // Text rendered before the font has loaded would visibly change shape. A font that fails doesn't block the page.
  const fontLoaded = Promise.allSettled([document.fonts.load('1em "Inter Variable"')])
  // The two waits run side by side, so the slower one sets the delay. `allSettled` doesn't reject,
  // which leaves a failed `pageFor` as the one thing that can end this wait early.
  const [page] = await Promise.all([pageFor(location.hash), fontLoaded])
  createRoot(container).render(
    <StrictMode>
      {page}
      <WindowOverlays />
    </StrictMode>,
  )
}

// These calls run before `start`, so they are made before anything is rendered.
nameComposingKeys()
guardDoubleClicks()
guardHeldKeys()
guardTypedWords()
copyOnPaper()
ignoreWindowBlur()
const container = document.getElementById('root')
if (container) start(container).catch((error) => console.error('page.start_failed', error))
