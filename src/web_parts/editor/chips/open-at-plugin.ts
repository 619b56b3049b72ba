import { isNodeEmpty } from '@tiptap/core'
import { Plugin, type PluginKey, type PluginView } from '@tiptap/pm/state'
import type { EditorView } from '@tiptap/pm/view'

const MAX_FRAMES_UNTIL_ON_PAGE = 60
const MENTION_HIGHLIGHT_MS = 2_000
const MENTION_HIGHLIGHT_CLASSES = ['ring-2', 'ring-accent']
/** Keeps the editor from adding its closing paragraph, which would count as an edit. */
const SKIP_TRAILING_NODE_META = 'skipTrailingNode'

export type OpenAtState = { readonly answeredHash: string | null }

type OpenAtTarget = {
  readonly key: PluginKey<OpenAtState>
  /** Null for a hash that names nothing of this kind. */
  readonly idFromHash: (hash: string) => string | null
  readonly idAttribute: string
}

/** Scrolls to the chip that the address's hash names, and highlights it for a moment. Each hash is answered once. */
export function openAtPlugin(target: OpenAtTarget) {
  return new Plugin<OpenAtState>({
    key: target.key,
    state: {
      init: () => ({ answeredHash: null }),
      apply(tr, state) {
        const answeredHash: unknown = tr.getMeta(target.key)
        return typeof answeredHash === 'string' ? { answeredHash } : state
      },
    },
    view: (view) => followHash(view, target),
  })
}

function followHash(view: EditorView, { key, idFromHash, idAttribute }: OpenAtTarget): PluginView {
  let frame: number | null = null
  let waitedFrames = 0
  let removeHighlight = () => {}

  const wantedId = () => (location.hash === key.getState(view.state)?.answeredHash ? null : idFromHash(location.hash))

  // Never during an update: an element found then may be replaced a moment later.
  function schedule() {
    if (frame === null && wantedId()) frame = requestAnimationFrame(look)
  }

  function look() {
    frame = null
    const id = view.isDestroyed ? null : wantedId()
    if (!id) return
    if (!view.dom.isConnected) {
      if (waitedFrames++ < MAX_FRAMES_UNTIL_ON_PAGE) schedule()
      return
    }

    const chip = [...view.dom.querySelectorAll(`[${idAttribute}]`)].find(
      (element) => element.getAttribute(idAttribute)?.toLowerCase() === id.toLowerCase(),
    )
    if (chip) highlight(chip)
    else if (isNodeEmpty(view.state.doc)) return // Its text may still come.
    const answer = view.state.tr.setMeta(key, location.hash)
    view.dispatch(answer.setMeta('addToHistory', false).setMeta(SKIP_TRAILING_NODE_META, true))
  }

  function highlight(chip: Element) {
    chip.scrollIntoView({ block: 'center' })
    removeHighlight()
    chip.classList.add(...MENTION_HIGHLIGHT_CLASSES)
    const timer = setTimeout(() => removeHighlight(), MENTION_HIGHLIGHT_MS)
    removeHighlight = () => {
      clearTimeout(timer)
      chip.classList.remove(...MENTION_HIGHLIGHT_CLASSES)
    }
  }

  function onHashChange() {
    waitedFrames = 0
    schedule()
  }

  window.addEventListener('hashchange', onHashChange)
  schedule()
  return {
    update: schedule,
    destroy() {
      window.removeEventListener('hashchange', onHashChange)
      if (frame !== null) cancelAnimationFrame(frame)
      // Plugin views are also made anew whenever a plugin is added, and then the highlight stays.
      queueMicrotask(() => {
        if (view.isDestroyed || !view.dom.isConnected) removeHighlight()
      })
    },
  }
}
