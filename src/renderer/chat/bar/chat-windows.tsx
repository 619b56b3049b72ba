import { type KeyboardEvent, useEffect, useLayoutEffect, useState } from 'react'
import type { AuthUser } from '../../../bridge/account/auth-state'
import { IconButton } from '../../shared/controls/icon-button'
import { cx } from '../../shared/cx'
import { ErrorBoundary } from '../../shared/layout/error-boundary'
import { lazyComponent } from '../../shared/layout/lazy-component'
import { useRoomBeside } from '../../shared/layout/use-room-beside'
import { useNavigate } from '../../shared/navigation/navigation'
import { FailedState } from '../../shared/states/failed-state'
import { useMediaQuery } from '../../shared/web/use-media-query'
import { CHAT_COPY } from '../chat-copy'
import { ChatFace } from '../faces/chat-faces'
import { ChatIcon } from '../faces/chat-icon'
import { barTitle } from '../faces/chat-names'
import type { Viewer } from '../members/member-rows'
import { useViewer } from '../members/use-viewer'
import type { ChatTab } from '../store/create-chat-state'
import type { ChatStore } from '../store/create-chat-store'
import { useChatState, useChatStore, useThreads } from '../store/use-chat-store'

/** The bar is part of the frame. The conversation, with its markdown, loads when it is first needed. */
export const LazyConversation = lazyComponent(
  async () => (await import('../conversation/chat-conversation')).ChatConversation,
)

/** A window with its gap, in pixels. */
const WINDOW_PX = 312
const NARROWEST_PAGE_PX = 480
/** The section strip, which stays free. */
const STRIP_PX = 80

/** The floating chats, above the bar. The page makes room for them, so that they never lie over its buttons. */
export function ChatWindows({ user }: { readonly user: AuthUser }) {
  const viewer = useViewer(user)
  const floating = useChatState(({ desk }) => desk.floating)
  const tabs = useChatState((state) => state.tabs).filter(({ key }) => floating.includes(key))
  const isOverColumn = useRoomForWindows(tabs.length * WINDOW_PX)
  useFittingWindows(floating)
  if (tabs.length === 0) return null
  return (
    <div
      className={cx(
        'pointer-events-none fixed start-20 end-2 top-13 bottom-13 z-40 flex items-end justify-end gap-2',
        isOverColumn && '*:first:me-auto',
      )}
    >
      {tabs.map((tab) => (
        <ChatWindow key={tab.key} tab={tab} viewer={viewer} />
      ))}
    </div>
  )
}

/**
 * The page gives way at its end. Where it would become too narrow, the first window stands over the area's column, and the
 * page gives only what that lacks. Returns whether it does.
 */
function useRoomForWindows(widthPx: number): boolean {
  const [pageStart, setPageStart] = useState(0)
  useLayoutEffect(() => {
    const page = document.querySelector('main')
    if (!page || widthPx === 0) return
    const observer = new ResizeObserver(() => setPageStart(page.getBoundingClientRect().left))
    observer.observe(page)
    return () => observer.disconnect()
  }, [widthPx])
  const isOverColumn = useMediaQuery(`(width < ${pageStart + widthPx + NARROWEST_PAGE_PX}px)`) && widthPx > 0
  useRoomBeside('chats', isOverColumn ? widthPx - WINDOW_PX : widthPx)
  useRoomBeside('chats-over-column', isOverColumn ? Math.max(0, STRIP_PX + WINDOW_PX - pageStart) : 0)
  return isOverColumn
}

/** Where there isn't room for all, the oldest go back to their tabs. */
function useFittingWindows(floating: readonly string[]) {
  const store = useChatStore()
  useEffect(() => {
    function minimiseOldest() {
      const room = Math.max(1, Math.floor((window.innerWidth - STRIP_PX - NARROWEST_PAGE_PX) / WINDOW_PX))
      for (const key of floating.slice(0, -room)) store.minimise(key)
    }
    minimiseOldest()
    window.addEventListener('resize', minimiseOldest)
    return () => window.removeEventListener('resize', minimiseOldest)
  }, [floating, store])
}

function ChatWindow({ tab, viewer }: { readonly tab: ChatTab; readonly viewer: Viewer }) {
  const { key } = tab
  const store = useChatStore()
  const navigate = useNavigate()
  const title = barTitle(tab, useThreads())

  function minimise() {
    store.minimise(key)
    barButton(key)?.focus()
  }

  /** The chat that the chat page shows stays open there. */
  const close = () => (store.getState().desk.shown === key ? minimise() : closeAndFocusNeighbour(store, key))

  function onKeyDown(event: KeyboardEvent) {
    // React also brings the keys of menus and dialogs that were opened from the window.
    const isInside = event.target instanceof Node && event.currentTarget.contains(event.target)
    if (event.key !== 'Escape' || !isInside || event.defaultPrevented || event.nativeEvent.isComposing) return
    event.preventDefault()
    minimise()
  }

  return (
    <section
      aria-label={title}
      onKeyDown={onKeyDown}
      className="pointer-events-auto flex h-96 max-h-full w-76 min-w-0 flex-col overflow-hidden rounded-dialog border border-border bg-elevated shadow-float [app-region:no-drag]"
    >
      <div className="flex h-10 shrink-0 items-center border-border border-b ps-2.5 pe-1.5">
        <ChatFace chat={tab} size={22} />
        <h2 className="ms-2 flex min-w-0 grow items-baseline gap-1.5">
          <span dir="auto" data-tip-cut className="truncate type-strong">
            {title}
          </span>
          {tab.elsewhere && (
            <span dir="auto" data-tip-cut className="min-w-1/3 truncate text-secondary type-caption">
              {tab.elsewhere}
            </span>
          )}
        </h2>
        <IconButton size="icon-small" label={CHAT_COPY.minimize} onClick={minimise}>
          <ChatIcon name="minimise" />
        </IconButton>
        <IconButton
          size="icon-small"
          label={CHAT_COPY.expand}
          onClick={() => navigate({ area: 'chat', kind: 'open-chat', key })}
        >
          <ChatIcon name="expand" size={14} />
        </IconButton>
        <IconButton size="icon-small" label={CHAT_COPY.close} onClick={close}>
          <ChatIcon name="close" />
        </IconButton>
      </div>
      <ErrorBoundary fallback={(retry) => <FailedState onRetry={retry}>{CHAT_COPY.windowFailed}</FailedState>}>
        <LazyConversation chatKey={key} viewer={viewer} />
      </ErrorBoundary>
    </section>
  )
}

/** A chat's tab in the bar. */
export const barButton = (key: string) => document.querySelector<HTMLElement>(`[data-chat-tab="${key}"]`)

/** The focus goes to the next tab, or the one before, or else to the bar's first button. */
export function closeAndFocusNeighbour(store: ChatStore, key: string) {
  const { tabs } = store.getState()
  const index = tabs.findIndex((tab) => tab.key === key)
  const neighbour = tabs[index + 1] ?? tabs[index - 1]
  const next = neighbour ? barButton(neighbour.key) : document.querySelector<HTMLElement>('[data-chat-bar] button')
  store.close(key)
  next?.focus()
}
