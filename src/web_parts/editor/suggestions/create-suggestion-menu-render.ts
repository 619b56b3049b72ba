import type { PluginKey } from '@tiptap/pm/state'
import { exitSuggestion, type SuggestionOptions, type SuggestionProps } from '@tiptap/suggestion'
import { createRef, type ReactNode, type RefObject } from 'react'
import { flushSync } from 'react-dom'
import { createFloatingRoot, type FloatingRoot } from './create-floating-root'
import {
  computeSlashMenuPosition,
  computeSlashMenuRedesignMaxHeight,
  SLASH_MENU_REDESIGN_MAX_HEIGHT_PX,
} from './menu-position'
import type { SuggestionKeyHandle } from './suggestion-row'

/** The look of a typed trigger and its query. */
export const SLASH_MENU_QUERY_CLASS = 'suggestion-query'

export type MenuDrawing = {
  /** Work the rows out from `query`: `items` is empty at every key, and filled only later. */
  readonly props: SuggestionProps
  readonly handleRef: RefObject<SuggestionKeyHandle | null>
  readonly maxHeight: number | undefined
  readonly close: () => void
  /** Makes the plugin ask again whether the menu should show. */
  readonly recheck: () => void
}

type Options = {
  readonly pluginKey: PluginKey
  readonly redesign: boolean
  readonly boxMaxHeightPx?: number
  readonly onOpen?: () => void
  readonly draw: (drawing: MenuDrawing) => ReactNode
}

/** The `render` of a suggestion plugin: shows a menu at the caret and hands it the keys. The editor keeps the focus. */
export function createSuggestionMenuRender(options: Options): NonNullable<SuggestionOptions['render']> {
  const { pluginKey, redesign, boxMaxHeightPx = SLASH_MENU_REDESIGN_MAX_HEIGHT_PX, onOpen, draw } = options

  return () => {
    const handleRef = createRef<SuggestionKeyHandle>()
    let open: { floating: FloatingRoot; props: SuggestionProps; listeners: AbortController } | null = null

    function show() {
      if (!open) return
      const { floating, props } = open
      const caret = props.clientRect?.()
      const maxHeight =
        redesign && caret ? computeSlashMenuRedesignMaxHeight(caret, viewport(), boxMaxHeightPx) : undefined
      const recheck = () => props.editor.view.dispatch(props.editor.state.tr)
      if (redesign) place() // The popover measures its anchor as it renders.
      // At once, so that the very next key meets the rows of this query.
      flushSync(() => floating.root.render(draw({ props, handleRef, maxHeight, close, recheck })))
      if (redesign) return
      place()
      requestAnimationFrame(place)
    }

    function place() {
      const caret = open?.props.clientRect?.()
      if (!open || !caret) return
      if (redesign) placeAnchor(open.floating.container, caret)
      else placeClassicMenu(open.floating.container, caret)
    }

    function exit() {
      if (open) exitSuggestion(open.props.editor.view, pluginKey)
    }

    function close() {
      open?.props.editor.view.focus()
      exit()
    }

    return {
      onStart(props) {
        onOpen?.()
        const { dom } = props.editor.view
        open = { floating: createFloatingRoot(dom), props, listeners: new AbortController() }
        const { signal } = open.listeners
        window.addEventListener('resize', show, { signal })
        window.addEventListener('scroll', place, { signal, capture: true })
        // While another window has the focus, the editor is still the active element, and the typing may go on.
        dom.addEventListener('blur', () => document.activeElement !== dom && exit(), { signal })
        show()
      },

      onUpdate(props) {
        if (!open) return
        const isNew = props.query !== open.props.query || props.range.from !== open.props.range.from
        open.props = props
        // The library reports each key twice, and for every commit React walks the whole of the focused editor.
        if (isNew) show()
      },

      onKeyDown({ event }) {
        if (event.key !== 'Escape') return handleRef.current?.onKeyDown(event) ?? false
        event.stopPropagation() // Or a panel around the editor would close too.
        return true
      },

      onExit() {
        open?.listeners.abort()
        open?.floating.remove()
        open = null
      },
    }
  }
}

const viewport = () => ({ width: window.innerWidth, height: window.innerHeight })

/** As tall as the line, so that a menu that opens upwards leaves the typed text visible. */
function placeAnchor(container: HTMLElement, { top, left, height }: DOMRect) {
  container.className = 'pointer-events-none fixed z-0 w-px'
  Object.assign(container.style, { top: `${top}px`, left: `${left}px`, height: `${height}px` })
}

function placeClassicMenu(container: HTMLElement, caret: DOMRect) {
  const menu = container.firstElementChild
  if (!(menu instanceof HTMLElement)) return
  container.className = 'fixed z-1000 [app-region:no-drag]'
  const { scrollTop } = menu
  menu.style.maxHeight = ''
  const { top, left, maxHeight } = computeSlashMenuPosition({
    caret,
    menu: menu.getBoundingClientRect(),
    viewport: viewport(),
  })
  menu.style.maxHeight = `${maxHeight}px`
  menu.scrollTop = scrollTop
  Object.assign(container.style, { top: `${top}px`, left: `${left}px` })
}
