/*
 * Mounts the inbox for the chosen workspace and joins its data, its actions and the focus. The
 * outer component finds the scope and keeps what must outlive a change of workspace; the body is
 * keyed by that scope, so its state is thrown away with the old one. The body gathers its handles
 * into one `work` object, which the lists and the side panel share. Pending rows pass through the
 * actions and then the answers before either shows them. A rise of the pill's count makes the
 * pending list reload.
 */
import { type FocusEvent, type RefObject, useEffect, useRef, useState, useSyncExternalStore } from 'react'
import type { AuthUser } from '../../bridge/account/auth-state'
import { ScreenHeader } from '../shared/controls/screen-header'
import { useToday } from '../shared/dates/local-day'
import { useNow } from '../shared/dates/use-now'
import { keyboardStillIn } from '../shared/focus/restore-focus'
import { useAreaColumn } from '../shared/layout/area-column'
import { useInboxScope } from '../shared/workspace/use-inbox-scope'
import { useWorkspaceSwitch, type WorkspaceSwitch } from '../shared/workspace/use-workspace-switch'
import { useInboxAnswers } from './answers/use-inbox-answers'
import type { InboxPillHandle } from './count/use-inbox-pill'
import type { InboxBox } from './data/inbox-data'
import { NO_FILTERS } from './data/inbox-filters'
import { type KnownScope, useGuardedInbox, useInbox } from './data/use-inbox'
import { useInboxActions } from './data/use-inbox-actions'
import { EmailWritesProvider, useEmailWritesStore } from './email/data/email-writes-provider'
import { InboxBody } from './inbox-body'
import { INBOX_COPY } from './inbox-copy'
import { type InboxWork, type OpenedEntry, viewShowsTasks } from './inbox-work-view'
import { useMyWork } from './my-work/use-my-work'
import { OpenedPanel } from './panels/opened-panel'
import { focusTaskRow } from './panels/use-task-panel-dismiss'
import { OPEN_ATTRIBUTE } from './rows/row-parts'
import { useInboxTasks } from './tasks/use-inbox-tasks'
import { InboxBoxes } from './views/inbox-box-switch'
import type { ViewsLayout } from './views/inbox-heading'

/** A narrower window shows the views in a sheet. */
const WIDE_FROM_PX = 768
const BOXES: readonly InboxBox[] = ['inbox', 'email', 'my-work']
/**
 * Filtered from the full list, so the order of the tabs stays the same.
 */
const BOXES_WITHOUT_MY_WORK = BOXES.filter((box) => box !== 'my-work')

type Props = {
  readonly user: Pick<AuthUser, 'id' | 'name' | 'email'>
  readonly pill: InboxPillHandle
  readonly recording: boolean
}

/** The inbox area. Another workspace starts afresh, and drops the answers that were on their way. */
export function InboxPage({ user, pill, recording }: Props) {
  const { key, workspace, canPickWorkspace } = useInboxScope(user.id)
  const change = useWorkspaceSwitch(recording)
  const layout = useViewsLayout()
  const headingRef = useRef<HTMLElement>(null)
  // Kept outside the keyed body, so that a focus lost to a change of workspace can still be
  // noticed.
  const lastFocused = useRef<Element | null>(null)
  const hasEmailWrites = useEmailWritesStore() !== null
  // biome-ignore lint/correctness/useExhaustiveDependencies: once per visit.
  useEffect(() => {
    // What was decided in a chat or a call would otherwise be gone from the list, but still be counted.
    if (pill.counts) pill.reread()
  }, [])
  // Stands below the hooks, which have to run in the same order on every render.
  if (key === null || workspace === null) return <ScreenHeader title={INBOX_COPY.title} />

  // React's focus event bubbles, so one handler on the wrapper hears of anything focused inside
  // it.
  const noteFocus = ({ target }: FocusEvent) => {
    lastFocused.current = target
  }
  const page = (
    // biome-ignore lint/a11y/noStaticElementInteractions: it only notes where the focus is.
    <div className="contents" onFocus={noteFocus}>
      <InboxPageBody
        key={key}
        scope={{ key, workspace, canPickWorkspace }}
        userId={user.id}
        personName={user.name || user.email || ''}
        {...{ pill, change, layout, headingRef, lastFocused }}
      />
    </div>
  )
  // Email writes that are already provided further up are used as they are. Otherwise the page
  // brings a provider of its own, which ends with the visit.
  if (hasEmailWrites) return page
  return (
    <EmailWritesProvider userId={user.id} pill={pill}>
      {page}
    </EmailWritesProvider>
  )
}

type BodyProps = {
  readonly scope: KnownScope
  readonly userId: string
  readonly personName: string
  readonly pill: InboxPillHandle
  readonly change: WorkspaceSwitch
  readonly layout: ViewsLayout
  readonly headingRef: RefObject<HTMLElement | null>
  readonly lastFocused: RefObject<Element | null>
}

function InboxPageBody({ scope, userId, personName, pill, change, layout, headingRef, lastFocused }: BodyProps) {
  const inbox = useGuardedInbox(useInbox(scope), headingRef)
  const actions = useInboxActions(inbox, pill)
  const answers = useInboxAnswers(inbox)
  // Email, my work and views without tasks all give false here.
  const showsTasks = inbox.box === 'inbox' && viewShowsTasks(inbox.view)
  const tasks = useInboxTasks(scope, showsTasks)
  const [chosenFilters, setFilters] = useState(NO_FILTERS)
  const [opened, setOpened] = useState<OpenedEntry | null>(null)
  // Set while rendering, so React renders again before the screen is updated and the panel never
  // shows in another box. The check for `opened` keeps this from looping.
  if (opened && inbox.box !== 'inbox') setOpened(null)
  const today = useToday()
  const now = useNow()
  const showsMyWork = inbox.box === 'my-work'
  const myWork = useMyWork(scope, showsMyWork, today)
  // Only an explicit false takes the tab away; any other value keeps it.
  const offersMyWork = myWork.available !== false

  // Taken out of their handles so that the effect depends on these two functions alone.
  const { outdate: outdateTasks } = tasks
  const { chooseBox } = inbox.lists
  useEffect(() => {
    if (!showsMyWork) return
    outdateTasks() // My work changes the same tasks that the inbox lists.
    if (!offersMyWork) chooseBox('inbox')
  }, [showsMyWork, offersMyWork, outdateTasks, chooseBox])

  // After every render: rows and buttons come and go with the data, and may take the focus with them.
  useEffect(() => {
    // An element that was removed is no longer connected. One that is still in the page keeps the
    // focus it has.
    const lost = lastFocused.current
    if (!lost || lost.isConnected || !keyboardStillIn()) return
    // "Load more" goes away with the last page, so the focus moves to the last item. Anything else
    // that vanished hands it to the heading.
    const lastItem = lost.matches('[data-load-more]') ? itemOpeners().at(-1) : null
    if (lastItem) lastItem.focus()
    else headingRef.current?.focus({ preventScroll: true })
  })

  /** The focus goes to the row that was open last, which needn't be the one that first opened the panel. */
  function closePanel() {
    // Moves the focus only if it is still in the panel. After a click elsewhere it must stay where
    // the person put it.
    if (keyboardStillIn(document.activeElement?.closest('[role="complementary"]'))) {
      if (opened?.kind === 'task') focusTaskRow(opened.id)
      // The open row is known by its `aria-expanded`, which holds only until the state is cleared
      // below.
      const opener = itemOpeners().find((one) => one.ariaExpanded === 'true')
      opener?.focus({ preventScroll: true })
    }
    setOpened(null)
  }

  // Something new is waiting, which the list doesn't show yet.
  const total = pill.counts?.total ?? null
  // Starts at the total found on mounting. A rise from 5 to 6 reloads; a fall from 6 to 4 does
  // not, nor does the first count after null.
  const totalBefore = useRef(total)
  useEffect(() => {
    if (total !== null && totalBefore.current !== null && total > totalBefore.current) inbox.lists.reloadPending()
    totalBefore.current = total
  }, [total, inbox.lists])

  // Stays empty until there is data. The answers are laid over rows that already carry their
  // actions.
  const pending = inbox.pendingData && answers.withAnswers(actions.withActions(inbox.pendingData))
  // A view without tasks has no segment for them.
  const filters =
    chosenFilters.segment === 'mine' && !showsTasks ? { ...chosenFilters, segment: 'all' as const } : chosenFilters
  // `onOpen` is the state setter itself, which React keeps the same between renders, so callbacks
  // built on it stay the same too.
  const work: InboxWork = {
    inbox,
    actions,
    answers,
    tasks,
    filters,
    change,
    personName,
    today,
    now,
    opened,
    onOpen: setOpened,
  }
  return (
    <InboxBoxes value={offersMyWork ? BOXES : BOXES_WITHOUT_MY_WORK}>
      <InboxBody
        {...{ work, myWork, userId, pending, layout, headingRef }}
        counts={pill.counts}
        onFilters={setFilters}
      />
      <OpenedPanel work={work} data={pending} onClose={closePanel} />
    </InboxBoxes>
  )
}

/**
 * In the order of the document, so the last one is the lowest on screen. The prefix leaves out
 * openers of other kinds.
 */
const itemOpeners = () => [...document.querySelectorAll<HTMLElement>(`[${OPEN_ATTRIBUTE}^="item:"]`)]

/**
 * Called by the outer component, so a docked list stays docked when the workspace changes, until
 * the page is left.
 */
function useViewsLayout(): ViewsLayout {
  const [docked, setDocked] = useState(false)
  const wide = useWindowAtLeast(WIDE_FROM_PX)
  return { wide, docked, inColumn: useAreaColumn()?.place === 'column', onToggleDock: () => setDocked(!docked) }
}

function useWindowAtLeast(widthPx: number): boolean {
  // The snapshot is a boolean, so a resize renders again only when it crosses the limit: 800 to
  // 900 does nothing, 768 to 767 does.
  return useSyncExternalStore(subscribeResize, () => window.innerWidth >= widthPx)
}

/**
 * Defined outside the component: a new function on each render would make React subscribe again
 * each time.
 */
function subscribeResize(listener: () => void) {
  window.addEventListener('resize', listener)
  return () => window.removeEventListener('resize', listener)
}
