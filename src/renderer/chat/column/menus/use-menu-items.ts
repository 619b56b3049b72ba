/*
 * Builds the menu items of a chat row and of an agent as data: labels, icons and the actions
 * behind them. useChatRowItems and useAgentItems combine the same parts, pinItem, useMoveItem and
 * useThreadItems, with their own delete item. Placement, read marks and a thread's pin change
 * through change from useChatReads, while an agent's pin goes through pins of the column. Actions
 * that can shift an entry to another group also call setRefocus, so that the entry gets the focus
 * back where it is drawn next.
 */
import type { ChatAgent } from '../../../../bridge/chat/chat-agent'
import type { ChatThreadRow } from '../../../../bridge/chat/chat-thread'
import { errorName } from '../../../../bridge/error-name'
import { writeToClipboard } from '../../../shared/write-to-clipboard'
import { CHAT_COPY } from '../../chat-copy'
import type { ChatIconName } from '../../faces/chat-icon'
import { chatName } from '../../faces/chat-names'
import {
  agentPlacedKey,
  canMakeSection,
  isPinned,
  moveTo,
  moveToNewSection,
  tidySectionName,
  togglePin,
} from '../../preferences/chat-column-prefs'
import { useChatReads } from '../../preferences/chat-reads'
import { markRead, markUnread } from '../../preferences/read-marks'
import { useChatStore } from '../../store/use-chat-store'
import { CHAT_COLUMN_COPY as COPY } from '../chat-column-copy'
import { agentHome, agentMoveTargets, homeOf, type MoveTarget } from '../column-model'
import type { AgentPlace } from '../use-agent-place'
import { type EntryPart, useChatColumn } from '../use-chat-column'

/** The submenu of the move item. Like `run`, its actions are told where the menu was opened from. */
export type Sections = {
  readonly targets: readonly MoveTarget[]
  /**
   * The key of the group the entry belongs to now. The submenu checks the target with this key.
   */
  readonly current: string
  readonly pick: (target: MoveTarget, from: EntryPart) => void
  readonly canCreate: (name: string) => boolean
  readonly create: (name: string, from: EntryPart) => void
}

export type EntryMenuItem = {
  readonly label: string
  readonly icon: ChatIconName
  readonly run?: (from: EntryPart) => void
  /**
   * Set on the move item, which has no run of its own: its actions are in the submenu.
   */
  readonly sections?: Sections
  readonly ruleAbove?: boolean
  readonly tone?: 'danger'
  readonly note?: string
  /**
   * A text is the reason why the item can't be used; null or nothing leaves it enabled.
   */
  readonly disabledReason?: string | null
}

export function useChatRowItems(thread: ChatThreadRow, onRename: () => void): EntryMenuItem[] {
  const { deleteChat } = useChatStore()
  const { prefs, change } = useChatReads()
  const { targets, notify, setRefocus, headingRef } = useChatColumn()
  const { threadId } = thread
  const title = chatName(thread)
  // Worked out for a pinned thread too, as the group it has apart from its pin.
  const home = homeOf(thread, prefs, targets)
  const pinned = isPinned(prefs, threadId)
  const moving = (on: EntryPart) => setRefocus({ id: threadId, on })

  return [
    pinItem(pinned, title, notify, (from) => {
      // The focus is asked for along with the change, because the row may be mounted anew in
      // another group.
      moving(from)
      change((current) => togglePin(current, threadId, home))
    }),
    useMoveItem({ placedKey: threadId, title, targets, home, moving }),
    ...useThreadItems(thread, onRename),
    {
      label: COPY.delete,
      icon: 'delete',
      ruleAbove: true,
      tone: 'danger',
      run() {
        deleteChat(threadId, title)
        // A deleted chat has no row left to take the focus, so the column's heading gets it.
        headingRef.current?.focus()
      },
    },
  ]
}

export function useAgentItems({ id, agent, face, own, named }: AgentPlace, onRename: () => void): EntryMenuItem[] {
  const { deleteChat } = useChatStore()
  const { prefs } = useChatReads()
  const { targets, pins, notify, setRefocus } = useChatColumn()
  // The strict test for false leaves out the manager and also a place without an agent record.
  // Neither gets the pin, shift and move items.
  const pinnable = agent?.isManager === false ? agent : null
  const pinIndex = pins.pinned.findIndex((pinned) => pinned.id === id)
  // Null once there is a thread. Otherwise the text disables the thread items below.
  const noChatYet = own ? null : CHAT_COPY.noChatYet(face.name)
  // Asks for the entry itself, whichever part opened the menu.
  const comeBack = () => setRefocus({ id, on: 'entry' })

  // Called for the manager as well, though its menu doesn't show the item: a hook must run on
  // every render.
  const moveItem = useMoveItem({
    placedKey: agentPlacedKey(id),
    title: face.name,
    targets: agentMoveTargets(targets),
    home: agentHome(id, prefs, targets),
    moving() {
      comeBack()
      if (pinnable && pinIndex >= 0) pins.toggle(pinnable) // It leaves the tiles for its group.
    },
  })

  function arrangingItems(movable: ChatAgent): EntryMenuItem[] {
    // Offered only with a neighbour on that side. Of three tiles, index 0 finds nothing at -1 and
    // index 2 nothing at 3. The test for pinIndex >= 0 is needed because an agent without a tile
    // has -1, and a step right would find the first tile at 0.
    const shift = (direction: 'moveLeft' | 'moveRight', step: -1 | 1): EntryMenuItem[] =>
      pinIndex >= 0 && pins.pinned[pinIndex + step]
        ? [{ label: CHAT_COPY[direction], icon: direction, run: () => pins.move(movable, step) }]
        : []
    const pin = pinItem(pinIndex >= 0, face.name, notify, () => {
      comeBack()
      pins.toggle(movable)
    })
    return [pin, ...shift('moveLeft', -1), ...shift('moveRight', 1), moveItem]
  }

  // For the manager the reason is the same with or without a chat. For other agents it is null
  // once a thread exists, which enables the item and gives it the danger tone.
  const deleteDisabled = pinnable ? noChatYet : CHAT_COPY.managerNotDeleted
  return [
    ...(pinnable ? arrangingItems(pinnable) : []),
    ...useThreadItems(own, onRename).map((item) => ({ ...item, disabledReason: noChatYet })),
    {
      label: COPY.delete,
      icon: 'delete',
      ruleAbove: true,
      tone: deleteDisabled ? undefined : 'danger',
      note: CHAT_COPY.deleteChatWith(face.name),
      disabledReason: deleteDisabled,
      run: () => own && deleteChat(own.threadId, named ?? CHAT_COPY.theChatWith(face.name)),
    },
  ]
}

function pinItem(
  pinned: boolean,
  title: string,
  notify: (text: string) => void,
  toggle: (from: EntryPart) => void,
): EntryMenuItem {
  return {
    label: pinned ? COPY.unpin : COPY.pin,
    icon: pinned ? 'unpin' : 'pin',
    // Here pinned is still the state from before the toggle, so true means that the entry has just
    // been unpinned.
    run(from) {
      toggle(from)
      notify(pinned ? COPY.unpinned(title) : COPY.pinned(title))
    },
  }
}

type Movable = {
  /**
   * A thread's id as it is, or an agent's id passed through agentPlacedKey.
   */
  readonly placedKey: string
  readonly title: string
  readonly targets: readonly MoveTarget[]
  readonly home: string
  /** Called just before the move. */
  readonly moving: (from: EntryPart) => void
}

function useMoveItem({ placedKey, title, targets, home, moving }: Movable): EntryMenuItem {
  const { prefs, change } = useChatReads()
  const { notify } = useChatColumn()
  // Goes to canMakeSection along with the prefs. The field reports a refusal as a name that is
  // taken.
  const labels = targets.map(({ label }) => label)
  return {
    label: COPY.moveToSection,
    icon: 'folder',
    sections: {
      targets,
      current: home,
      pick({ key, label }, from) {
        // Comes first because for an agent it can also take the tile away, so that the agent shows
        // in the group picked here.
        moving(from)
        change((current) => moveTo(current, placedKey, key))
        notify(COPY.moved(title, label))
      },
      canCreate: (name) => canMakeSection(prefs, name, labels),
      create(name, from) {
        moving(from)
        change((current) => moveToNewSection(current, placedKey, name))
        // The notice names the section by its tidied name, not by the raw text from the field.
        notify(COPY.moved(title, tidySectionName(name)))
      },
    },
  }
}

/** What both menus offer for a thread. An agent may have none yet. */
function useThreadItems(thread: ChatThreadRow | undefined, onRename: () => void): EntryMenuItem[] {
  const { change, isUnread } = useChatReads()
  const { notify } = useChatColumn()
  // An agent without a thread counts as read, so its disabled item reads "mark unread".
  const unread = thread !== undefined && isUnread(thread)
  const mark = unread ? 'markRead' : 'markUnread'
  return [
    {
      label: COPY[mark],
      icon: mark,
      run() {
        // Works on the latest prefs, but the direction is the one the label showed when the menu
        // was drawn.
        if (thread) change((prefs) => (unread ? markRead(prefs, thread) : markUnread(prefs, thread.threadId)))
        notify(unread ? COPY.markedRead : COPY.markedUnread)
      },
    },
    { label: COPY.rename, icon: 'rename', ruleAbove: true, run: onRename },
    { label: COPY.copyId, icon: 'copy', run: () => thread && copyConversationId(thread.threadId, notify) },
  ]
}

async function copyConversationId(threadId: string, notify: (text: string) => void) {
  // The caller doesn't wait for the result, so a failure is caught here and told to the person
  // instead of ending as an unhandled rejection.
  try {
    await writeToClipboard(threadId)
    notify(COPY.copied)
  } catch (error) {
    // Logs the error's name alone, without the conversation id.
    console.warn('chat.copy_id_failed', errorName(error))
    notify(COPY.copyFailed)
  }
}
