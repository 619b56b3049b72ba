/*
 * Puts the page together around the chosen box: the inbox, e-mail or the person's own work.
 * Projects, counts and navigation are derived here from `work` and the pending list, and the
 * heading, the list of views and the project cards share them. Within the inbox, the status of the
 * list is looked at first, and then the view picks between completed items, mentions and work.
 * Notes about a failed refresh are drawn apart from the lists, for the inbox and the person's
 * work; e-mail draws its own.
 */
import { type RefObject, useId } from 'react'
import type { InboxCount, InboxRow } from '../../bridge/inbox/inbox-list'
import { Button } from '../shared/controls/button'
import { ScreenHeader } from '../shared/controls/screen-header'
import { InAreaColumn, useAreaColumn } from '../shared/layout/area-column'
import { PageNotes } from '../shared/states/page-notes'
import { InboxWorkspaceChoice, InboxWorkspaceNote } from '../shared/workspace/inbox-workspace-choice'
import { type InboxData, inboxProjects, inboxViewCounts, projectView, viewProject } from './data/inbox-data'
import type { InboxFilters } from './data/inbox-filters'
import { EmailInboxBox } from './email/email-inbox-box'
import { INBOX_COPY } from './inbox-copy'
import { type InboxWork, InboxWorkView, stillWaits, viewShowsTasks } from './inbox-work-view'
import { MY_WORK_COPY } from './my-work/my-work-copy'
import { MyWorkTabView } from './my-work/my-work-tab-view'
import type { MyWorkHandle } from './my-work/use-my-work'
import { InboxCompletedView } from './rows/inbox-completed-view'
import { avatarOf } from './rows/inbox-faces'
import { InboxEmpty, InboxFailed, InboxLines, InboxSkeleton } from './rows/list-states'
import { MentionList } from './rows/mention-list'
import { InboxBoxSwitch } from './views/inbox-box-switch'
import { InboxHeading, type ViewsLayout } from './views/inbox-heading'
import { InboxSegments } from './views/inbox-segments'
import { type InboxNavigation, InboxViewsList } from './views/inbox-views-list'
import { ProjectCards } from './views/project-cards'
import { VIEW_LABELS, VIEWS_COPY } from './views/views-copy'

type ViewBodyProps = {
  readonly work: InboxWork
  /** The pending list with what the person has just done. Null until it is read. */
  readonly pending: InboxData | null
  /**
   * Gets the focus when the completed view sends the person back to the open decisions.
   */
  readonly headingRef: RefObject<HTMLElement | null>
}
type Props = ViewBodyProps & {
  readonly userId: string
  readonly myWork: MyWorkHandle
  readonly counts: InboxCount | null
  /**
   * Says whether the views go into the area column or are docked beside the content. When neither
   * holds, the heading still gets the navigation.
   */
  readonly layout: ViewsLayout
  readonly onFilters: (filters: InboxFilters) => void
}

/** The page without its side panel: title, views, filters and the chosen view's list. */
export function InboxBody({ work, myWork, userId, pending, counts, layout, headingRef, onFilters }: Props) {
  const { inbox, tasks, filters, change, personName, today } = work
  const { box, view, list } = inbox
  // Shared by the sections of the boxes. It stays unique in the page because a box that isn't
  // chosen doesn't render the heading.
  const headingId = useId()
  // Without an area column this is false, and no switch is put into the bar.
  const isInBar = useAreaColumn()?.place === 'bar'
  // The status of this list concerns the inbox alone. With another box chosen the page is drawn in
  // full, since e-mail and the person's work have states of their own.
  if (box === 'inbox' && list.status === 'hidden') return null
  if (box === 'inbox' && list.status === 'needs-workspace') {
    return (
      <>
        <ScreenHeader title={INBOX_COPY.title} />
        <InboxWorkspaceChoice change={change} />
      </>
    )
  }

  // Given to both the projects and the view counts, so the two go by the same rule for which rows
  // still count.
  const waits = (row: InboxRow) => stillWaits(work, row)
  const projects = pending ? inboxProjects(pending, waits) : []
  // `viewCounts` stays null until the pending list is read, so that "not known yet" can be told
  // from a count of zero.
  const navigation: InboxNavigation = {
    ...{ box, view, counts, projects },
    viewCounts: pending && inboxViewCounts(pending, waits),
    onChooseBox: inbox.chooseBox,
    onChoose: inbox.chooseView,
  }
  // Has to agree with `InboxViewBody`: the views other than these two, a single project included,
  // end in `InboxWorkView`, and that is where the filters matter. A further view without filters
  // needs naming in both places.
  const isFiltered = view !== 'completed' && view !== 'mentions'
  const heading = (
    <InboxHeading id={headingId} viewTitle={viewTitleOf(navigation)} {...{ navigation, layout, headingRef }} />
  )
  // One element with two possible places, the area column or the docked side. Their conditions
  // exclude each other, so it is drawn at most once.
  const viewsList = (
    <div className="min-h-0 overflow-y-auto px-2 py-1">
      <InboxViewsList {...navigation} place="area" />
    </div>
  )

  // `EmailInboxBox` is rendered whichever box is chosen and is told whether to show, while the
  // other two sections are mounted on demand. The statuses offered as filters are the distinct
  // labels in the tasks: two tasks with "Doing" give one entry, and a task without a status gives
  // none. `InboxViewBody` has the view as its key, so a change of view mounts it anew and no state
  // leaks from one view into the next.
  return (
    <>
      <InAreaColumn>
        {layout.inColumn && viewsList}
        {isInBar && <InboxBoxSwitch look="bar" box={box} counts={counts} onChoose={inbox.chooseBox} />}
      </InAreaColumn>
      <ScreenHeader title={INBOX_COPY.title}>
        {box === 'inbox' && (
          <Button variant="secondary" size="bar" disabledReason={INBOX_COPY.markAllReadReason}>
            {INBOX_COPY.markAllRead}
          </Button>
        )}
      </ScreenHeader>
      <div className="flex min-h-0 flex-1">
        {!layout.inColumn && layout.wide && layout.docked && (
          <div className="flex w-60 shrink-0 flex-col pl-4">{viewsList}</div>
        )}
        <EmailInboxBox scope={inbox.scope} shown={box === 'email'} {...{ change, heading, headingId }} />
        {box === 'my-work' && (
          <section
            aria-labelledby={headingId}
            className="@container relative min-w-0 flex-1 overflow-y-auto [scrollbar-gutter:stable]"
          >
            <div className="grid grid-cols-1 gap-4 px-4 pt-1 pb-8 sm:px-8">
              {heading}
              <InboxWorkspaceNote change={change} />
              <MyWorkTabView {...{ userId, personName, today, myWork, change }} />
            </div>
          </section>
        )}
        {box === 'inbox' && (
          <section
            aria-labelledby={headingId}
            data-panel-open={work.opened ? '' : undefined}
            className="@container relative min-w-0 flex-1 overflow-y-auto [scrollbar-gutter:stable]"
          >
            <div className="grid grid-cols-1 gap-4 px-4 pt-1 pb-8 sm:px-8">
              <div
                className={
                  layout.inColumn && !isFiltered ? 'contents' : 'flex flex-wrap items-center justify-between gap-2'
                }
              >
                {heading}
                {isFiltered && (
                  <InboxSegments
                    filters={filters}
                    onChange={onFilters}
                    statuses={[...new Set(tasks.rows.flatMap(({ status }) => status?.label ?? []))]}
                    agents={agentsOf(inbox.pendingData)}
                    withMyTasks={viewShowsTasks(view)}
                  />
                )}
              </div>
              <InboxWorkspaceNote change={change} />
              <ProjectCards
                {...{ projects, today }}
                currentId={viewProject(view)}
                // A pressed card is a toggle: pressing it again leaves the project.
                onChoose={(id) => inbox.chooseView(id === viewProject(view) ? 'needs-you' : projectView(id))}
              />
              <InboxViewBody key={view} {...{ work, pending, headingRef }} />
            </div>
          </section>
        )}
      </div>
      <PageNotes>
        {box === 'inbox' && list.status === 'ready' && list.refreshFailed && (
          <InboxLines refreshFailedText={INBOX_COPY.refreshFailed} retrying={inbox.reloading} onRetry={inbox.reload} />
        )}
        {box === 'my-work' && myWork.state.status === 'ready' && myWork.state.refreshFailed && (
          <InboxLines refreshFailedText={MY_WORK_COPY.failed} retrying={myWork.reloading} onRetry={myWork.reload} />
        )}
      </PageNotes>
    </>
  )
}

/**
 * Checks the status before the view, so the views below can count on a list that has been read. A
 * failed refresh is not a failed list: it arrives as a flag on a ready one, and the views keep
 * their rows.
 */
function InboxViewBody({ work, pending, headingRef }: ViewBodyProps) {
  const { inbox, actions, now } = work
  const { list, view } = inbox
  const retry = { retrying: inbox.reloading, onRetry: inbox.reload }
  if (list.status === 'failed') {
    return (
      <InboxFailed
        title={view === 'completed' ? INBOX_COPY.completedFailed : undefined}
        reason={list.reason}
        {...retry}
      />
    )
  }
  // Whatever is neither failed nor ready counts as loading. Project placeholders appear while the
  // pending list is still unread, because after that the real cards already stand above this body.
  if (list.status !== 'ready') return <InboxSkeleton withProjects={pending === null && view === 'needs-you'} />

  const { refreshFailed } = list
  if (view === 'completed') {
    // The focus moves first, because the control that was pressed goes away with the completed
    // view and would take the focus with it.
    const viewOpen = () => {
      headingRef.current?.focus()
      inbox.chooseView('needs-you')
    }
    // Uses the list as it was read, and not `pending`, which is about open items.
    return <InboxCompletedView {...{ inbox, refreshFailed, now }} data={list.data} onViewOpen={viewOpen} />
  }

  // `pending` goes first because it already reflects what the person has just done. The list as
  // read fills in while `pending` is null.
  const data = pending ?? list.data
  if (view !== 'mentions') return <InboxWorkView {...{ work, data, refreshFailed }} />

  const { notices, noticesUnavailable, mentionsHasMore, inboxLink } = data
  // Having no notices isn't enough. If a kind couldn't be loaded or more notes are waiting, the
  // person may well have mentions, and the lines above the list say so instead.
  const isEmpty = notices.length === 0 && noticesUnavailable.length === 0 && !mentionsHasMore
  return (
    <>
      <InboxLines {...{ mentionsHasMore, inboxLink }} unavailable={noticesUnavailable} {...retry} />
      {notices.length > 0 && <MentionList {...{ notices, actions, now }} />}
      {isEmpty && !refreshFailed && <InboxEmpty sentence={INBOX_COPY.emptyMentions} />}
    </>
  )
}

/**
 * Looks among the fixed views first, then among the projects, and ends with a general word. That
 * last step covers a project view whose project isn't in the list, as when `projects` is still
 * empty because nothing has been read.
 */
function viewTitleOf({ view, projects }: InboxNavigation): string {
  const named = Object.entries(VIEW_LABELS).find(([id]) => id === view)?.[1]
  return named ?? projects.find(({ id }) => id === viewProject(view))?.name ?? VIEWS_COPY.project
}

/** The agents that have rows, by name. */
function agentsOf(data: InboxData | null) {
  // Keyed by name, so agents with the same name become one entry, with the picture from the first
  // of their rows. A null picture counts as an entry too, and a later row doesn't replace it.
  const pictures = new Map<string, string | null>()
  for (const { agentName, avatarKey } of data?.rows ?? []) {
    // The loop doesn't run when `data` is null, so testing it here is for the type checker. Rows
    // without an agent name are skipped.
    if (data && agentName && !pictures.has(agentName)) pictures.set(agentName, avatarOf(data.avatars, avatarKey))
  }
  return [...pictures].map(([name, picture]) => ({ name, picture })).sort((a, b) => a.name.localeCompare(b.name))
}
