/*
 * Renders the chat column in a narrow form: a scrolling list of face buttons, with the new-chat
 * button held below it. Groups, pins and the chat now shown come from useChatColumn and unread
 * state from useChatReads, so the strip keeps no state of its own. Agents go through StripAgent,
 * which takes its button props from useAgentPlace, while open chats and threads are wired to show
 * and pick directly. All of them end in StripFace, which draws the list item and its button.
 * StripStatus adds loading bones or a retry button under the list.
 */
import { type ComponentProps, Fragment, type ReactNode } from 'react'
import type { ChatAgent } from '../../../bridge/chat/chat-agent'
import { IconButton } from '../../shared/controls/icon-button'
import { AgentFace } from '../../shared/faces/agent-face'
import { Bone, SkeletonStatus } from '../../shared/states/skeleton'
import { CHAT_COPY } from '../chat-copy'
import { CHAT_ROW_FACE, ChatFace, ThreadFaces, UnreadDot } from '../faces/chat-faces'
import { ChatIcon } from '../faces/chat-icon'
import { barTitle, chatName, spokenName } from '../faces/chat-names'
import { useChatReads } from '../preferences/chat-reads'
import { useChatList, useChatStore, useNeedsWorkspace } from '../store/use-chat-store'
import { CHAT_COLUMN_COPY } from './chat-column-copy'
import { useAgentPlace } from './use-agent-place'
import { useChatColumn } from './use-chat-column'

/**
 * Just the count matters: one round bone is drawn for each entry, and the numbers serve as React
 * keys.
 */
const PLACEHOLDER_FACES = [1, 2, 3, 4]

/** The column as one row of faces. It has no menus, and shows collapsed groups whole. */
export function ChatStrip({ newChatButton }: { readonly newChatButton: ReactNode }) {
  // An open chat may have no threadId yet, so it is matched and shown by its tab key. A listed
  // thread is matched by threadId and opened with pick.
  const { manager, pins, groups, shown, pick, show } = useChatColumn()
  const { isUnread } = useChatReads()
  return (
    <>
      <div className="relative flex min-h-0 flex-1 flex-col items-center overflow-y-auto [scrollbar-width:none]!">
        <ul aria-label={CHAT_COPY.chats}>
          <StripAgent agent={manager} />
          {pins.pinned.map((agent) => (
            <StripAgent key={agent.id} agent={agent} />
          ))}
          {groups.map(({ key, agents, openRows, threads }) => (
            <Fragment key={key}>
              {agents.map((agent) => (
                <StripAgent key={agent.id} agent={agent} />
              ))}
              {openRows.map((tab) => (
                <StripFace
                  key={tab.key}
                  name={barTitle(tab, [])}
                  current={shown?.key === tab.key}
                  onClick={() => show(tab.key)}
                >
                  <ChatFace chat={tab} size={CHAT_ROW_FACE} />
                </StripFace>
              ))}
              {threads.map((thread) => (
                <StripFace
                  key={thread.threadId}
                  name={chatName(thread)}
                  unread={isUnread(thread)}
                  current={shown?.threadId === thread.threadId}
                  onClick={() => pick(thread)}
                >
                  <ThreadFaces thread={thread} />
                </StripFace>
              ))}
            </Fragment>
          ))}
        </ul>
        <StripStatus />
      </div>
      <div className="flex justify-center pt-2">{newChatButton}</div>
    </>
  )
}

/**
 * The agent is null when the roster has no record of the manager. The seat is still drawn then,
 * with the face that useAgentPlace gives.
 */
function StripAgent({ agent }: { readonly agent: ChatAgent | null }) {
  const { face, unread, current, buttonProps } = useAgentPlace(agent)
  return (
    <StripFace name={face.name} unread={unread} current={current} {...buttonProps}>
      <AgentFace face={face} size={CHAT_ROW_FACE} />
    </StripFace>
  )
}

type FaceProps = ComponentProps<'button'> & {
  readonly name: string
  /**
   * Open chats that aren't listed yet leave it out, which draws no dot.
   */
  readonly unread?: boolean
  readonly current: boolean
}

function StripFace({ name, unread, current, children, ...button }: FaceProps) {
  // The caller's props are spread before aria-current, data-tip and className, so they can't
  // replace these three. The face carries no text here, so the name goes into data-tip and into
  // the hidden label.
  return (
    <li>
      <button
        type="button"
        {...button}
        aria-current={current ? 'page' : undefined}
        data-tip={name}
        className="list-row relative grid h-12 w-15 place-items-center rounded-card -outline-offset-2 aria-busy:opacity-60"
      >
        <span className="sr-only">{spokenName(name, unread && CHAT_COLUMN_COPY.unread)}</span>
        {children}
        {unread && <UnreadDot className="absolute end-2 top-1 ring-2 ring-side" />}
      </button>
    </li>
  )
}

/**
 * The checks run in order: a needed workspace hides any list state, and loading comes before the
 * test for a problem.
 */
function StripStatus() {
  const list = useChatList()
  const { reloadList } = useChatStore()
  const needsWorkspace = useNeedsWorkspace()
  if (needsWorkspace) return null
  if (list.status === 'loading') {
    return (
      <>
        <SkeletonStatus>{CHAT_COPY.listLoading}</SkeletonStatus>
        {PLACEHOLDER_FACES.map((face) => (
          <Bone key={face} radius="full" className="my-1.25 size-9.5" />
        ))}
      </>
    )
  }
  // A ready list whose last refresh failed falls through to the retry button as well, with
  // listStale as its message. Any other state that gets this far uses listFailed.
  if (list.status === 'ready' && !list.refreshFailed) return null
  const problem = list.status === 'ready' ? CHAT_COPY.listStale : CHAT_COPY.listFailed
  return (
    <>
      <p role="alert" className="sr-only">
        {problem}
      </p>
      <IconButton label={CHAT_COPY.tryAgain} data-tip={problem} onClick={() => reloadList()}>
        <ChatIcon name="retry" className="text-destructive" />
      </IconButton>
    </>
  )
}
