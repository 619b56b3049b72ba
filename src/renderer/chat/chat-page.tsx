/*
 * Lays out the chat area as a list beside a conversation, or as one of the two at a time when the
 * page is narrow and has to hold the list itself. The store says which chat is shown and which
 * pane is in front; the page combines that with its measured width and the place of the area's
 * column. Navigation targets go into the store first and come back as a changed `shown`. With no
 * chat in view, the conversation's side asks for a workspace or hints at picking a chat.
 */
import { type RefObject, useLayoutEffect, useRef, useState } from 'react'
import type { AuthUser } from '../../bridge/account/auth-state'
import { cx } from '../shared/cx'
import { typeAhead } from '../shared/focus/type-ahead'
import { useAreaColumn } from '../shared/layout/area-column'
import { lateNoteFromHere } from '../shared/navigation/late-notes'
import { useNavigationTarget } from '../shared/navigation/navigation'
import { watchPerson } from '../shared/navigation/watch-person'
import { OutOfSight } from '../shared/overlays/out-of-sight'
import { useAction } from '../shared/reads/use-action'
import { EmptyState } from '../shared/states/empty-state'
import { useInboxScope } from '../shared/workspace/use-inbox-scope'
import { WorkspaceQuestion } from '../shared/workspace/workspace-question'
import { CHAT_COPY } from './chat-copy'
import { ChatList } from './column/chat-list'
import { ChatConversation } from './conversation/chat-conversation'
import { ChatIcon } from './faces/chat-icon'
import { useViewer } from './members/use-viewer'
import { useChatState, useChatStore, useNeedsWorkspace } from './store/use-chat-store'

/** From this width on, the page's own list stands beside the conversation. */
const SIDE_BY_SIDE_REM = 42

/** The chat area. Its list goes into the area's column; while that is hidden, the page holds the list itself. */
export function ChatPage({ user }: { readonly user: AuthUser }) {
  const store = useChatStore()
  const viewer = useViewer(user)
  const { workspace } = useInboxScope(user.id)
  // Null in the first render: the chat shown last may be about to give way to a navigation target, unseen.
  const shown = useChatState(({ desk }) => (desk.onScreen ? desk.shown : null))
  const pane = useChatState(({ desk }) => desk.pane)
  const { start, starting } = useStartChat()
  const pageRef = useRef<HTMLDivElement>(null)
  const listRef = useRef<HTMLDivElement>(null)

  // A thread has to be picked first to get its chat key; other targets bring the key along. The
  // focus is asked for last, once the chat has been shown.
  useNavigationTarget('chat', (target) => {
    const key = target.kind === 'thread' ? store.pick(target.thread, 'screen') : target.key
    store.show(key, 'screen')
    store.focusChat(key)
  })
  // A layout effect runs before the browser paints, so the first render without a chat isn't seen.
  // Leaving the page takes the report back.
  useLayoutEffect(() => {
    store.screenShows(true)
    store.reloadList()
    return () => store.screenShows(false)
  }, [store])

  const holdsList = (useAreaColumn()?.place ?? 'bar') === 'bar'
  // Width alone doesn't decide: while the list stands in the area's column, even a narrow page has
  // just the conversation to show.
  const isOnePane = useIsNarrow(pageRef) && holdsList
  const inView = isOnePane && pane === 'list' ? null : shown
  const needsWorkspace = useNeedsWorkspace()
  // In one pane with no chat in view this is false and the list shows, unless a workspace is
  // needed: then the question takes the pane.
  const showsConversation = !isOnePane || inView !== null || needsWorkspace

  function goBack() {
    store.back()
    // A hidden element can't take the focus, so this waits a frame for the list to be shown again.
    // The current chat's entry gets it, or the heading if no entry is marked.
    requestAnimationFrame(() => {
      const list = listRef.current
      const next = list?.querySelector<HTMLElement>('[aria-current]') ?? list?.querySelector('h2')
      next?.focus()
    })
  }

  // As the key of `ChatList` this remounts it when the person or the workspace changes, so its
  // state starts afresh.
  const pinScope = `${viewer.id}.${workspace}`
  return (
    <div ref={pageRef} className="flex min-h-0 flex-1">
      <h1 className="sr-only">{CHAT_COPY.heading}</h1>
      <div
        ref={listRef}
        hidden={!holdsList || (isOnePane && showsConversation)}
        className={cx('flex min-w-0 flex-col', isOnePane ? 'flex-1' : 'w-72 shrink-0 border-border border-e')}
      >
        <OutOfSight value={isOnePane && showsConversation}>
          {workspace !== null && (
            <ChatList key={pinScope} pinScope={pinScope} isStarting={starting} onNewChat={start} />
          )}
        </OutOfSight>
      </div>
      {showsConversation && (
        <section
          aria-label={CHAT_COPY.conversation}
          className={cx('flex min-w-0 flex-1 flex-col', !inView && 'justify-center')}
        >
          {inView ? (
            <ChatConversation
              key={inView}
              chatKey={inView}
              viewer={viewer}
              header={{ onBack: isOnePane ? goBack : undefined }}
            />
          ) : needsWorkspace ? (
            <WorkspaceQuestion icon={<ChatIcon name="bubble" />} shows={CHAT_COPY.needsWorkspace} />
          ) : (
            <EmptyState icon={<ChatIcon name="bubble" />} title={CHAT_COPY.pick} description={CHAT_COPY.pickHint} />
          )}
        </section>
      )}
    </div>
  )
}

/** Shows a new chat with the manager. Where no thread can be made now, the chat's first message makes it. */
function useStartChat() {
  const store = useChatStore()
  const create = useAction(
    async () => {
      typeAhead() // A chat opens in any case.
      const hasGoneOn = watchPerson()
      const say = lateNoteFromHere()
      // A rejection is turned into a refusal, so both take the same way below instead of ending
      // the action as failed.
      const refusal = await store.startWith(null, hasGoneOn).catch((error) => {
        console.error('chat.new_chat_failed', error)
        return { status: 'failed' }
      })
      if (!refusal) return
      console.warn('chat.new_chat_not_made', refusal.status)
      // Somebody who has gone on gets a note instead of being pulled into a chat. Otherwise a new
      // chat opens, provided the page is still on screen.
      if (hasGoneOn()) say(CHAT_COPY.startFailed)
      else if (store.getState().desk.onScreen) store.focusChat(store.newChat('screen'))
    },
    { failed: CHAT_COPY.startFailed, logName: 'chat.new_chat_failed' },
  )

  return { start: create.run, starting: create.busy }
}

function useIsNarrow(ref: RefObject<HTMLElement | null>): boolean {
  const [isNarrow, setNarrow] = useState(false)
  useLayoutEffect(() => {
    const element = ref.current
    if (!element) return
    const remPx = Number.parseFloat(getComputedStyle(document.documentElement).fontSize)
    // At a root font size of 16 px the limit is 42 × 16 = 672 px: 671 is narrow, 672 isn't. The
    // observer also reports once when it starts, which gives the first measurement.
    const observer = new ResizeObserver(() => setNarrow(element.offsetWidth < SIDE_BY_SIDE_REM * remPx))
    observer.observe(element)
    return () => observer.disconnect()
  }, [ref])
  return isNarrow
}
