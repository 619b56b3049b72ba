/*
 * Shows the dashboards area: a column beside either the home cards or one open dashboard, with
 * dialogs to rename and delete. The list comes from useDashboards, and the open dashboard is held
 * only as an id that is looked up in that list on each render. A dialog hands its outcome to one
 * handler, which announces it, changes the kept list and goes home when the dashboard is gone.
 * Calls that open the web app go through one hook, so a failure shows in whichever view is open.
 */
import { useRef, useState } from 'react'
import type { DashboardSummary } from '../../bridge/dashboards/dashboards'
import { ScreenHeader } from '../shared/controls/screen-header'
import { FormError } from '../shared/fields/form-error'
import { passFocusOn } from '../shared/focus/pass-focus-on'
import { canTakeKeyboard } from '../shared/focus/restore-focus'
import { InAreaColumn } from '../shared/layout/area-column'
import { useSayAfterLeaving } from '../shared/navigation/late-notes'
import { useKeptPages } from '../shared/reads/kept-pages'
import type { Loading } from '../shared/reads/use-read'
import { PageNotes } from '../shared/states/page-notes'
import { RefreshFailedNote } from '../shared/states/refresh-failed-note'
import { InboxWorkspaceChoice, InboxWorkspaceNote } from '../shared/workspace/inbox-workspace-choice'
import { useWorkspaceSwitch, type WorkspaceSwitch } from '../shared/workspace/use-workspace-switch'
import { workspaceToRead } from '../shared/workspace/use-workspaces'
import type { ChangeOutcome } from './changes/change-problem'
import { DashboardDeleteDialog } from './changes/dashboard-delete-dialog'
import { DashboardMenu, dashboardHasMenu } from './changes/dashboard-menu'
import { DASHBOARD_MENU_COPY } from './changes/dashboard-menu-copy'
import { DashboardRenameDialog } from './changes/dashboard-rename-dialog'
import { DashboardView, focusIfLost } from './dashboard-view'
import { DashboardsColumn } from './dashboards-column'
import { DASHBOARDS_COPY } from './dashboards-copy'
import { HomeBody } from './home-body'
import { type DashboardsState, useDashboards } from './use-dashboards'

/** The dashboards area. Another workspace starts afresh. */
export function DashboardsPage({ recording }: { recording: boolean }) {
  const kept = useKeptPages()
  const change = useWorkspaceSwitch(recording)
  // The key is the workspace to read. When it changes, React mounts a new component, which drops
  // the open id, the dialog and the announcement together, so no id from one workspace is looked
  // up in another.
  return <Dashboards key={kept && workspaceToRead(kept.workspaces)} change={change} />
}

function Dashboards({ change }: { change: WorkspaceSwitch }) {
  const { state, refreshFailed, retry, change: applyChange } = useDashboards()
  const [openId, setOpenId] = useState<string | null>(null)
  const [dialog, setDialog] = useState<{ kind: 'rename' | 'delete'; dashboard: DashboardSummary } | null>(null)
  // Text for the status line, which stays mounted even while it is empty: screen readers announce
  // a change inside a live region more reliably than a region that appears together with its text.
  const [spoken, setSpoken] = useState('')
  const homeRef = useRef<HTMLButtonElement>(null)
  const web = useOpenOnWeb()

  const dashboards = state.status === 'ready' ? state.dashboards : []
  // Found anew on each render, so a new name shows as soon as the list has it. If the list no
  // longer holds the id, this is null and the home view appears, even while openId still has the
  // old value.
  const open = dashboards.find(({ id }) => id === openId) ?? null
  const webOff = webOffReason(state)
  const webFailed = web.failure && <FormError>{web.failure}</FormError>

  // Every move between views goes through here, so that an announcement or a web failure from the
  // last view doesn't follow the person to the next.
  function show(dashboardId: string | null) {
    setOpenId(dashboardId)
    setSpoken('')
    web.clear()
  }

  // Builds the same menu for the column and for the open view. Shared dashboards don't count
  // towards the only one: with one own and two shared, the filter leaves 1 and only is true.
  const menuOf = (dashboard: DashboardSummary) =>
    dashboardHasMenu(dashboard) ? (
      <DashboardMenu
        dashboard={dashboard}
        only={dashboards.filter(({ sharedByName }) => sharedByName === null).length <= 1}
        webAvailable={webOff === null}
        onRename={() => setDialog({ kind: 'rename', dashboard })}
        onDelete={() => setDialog({ kind: 'delete', dashboard })}
        onOpenOnWeb={({ id }) => web.open(id)}
      />
    ) : null

  // Takes the end of either dialog. A closed one changes nothing, and reread just asks for the
  // list again. A rename stays where the person is, while the outcomes after it go home and take
  // the dashboard off the list. Of those, only a deletion is announced.
  function onDone(outcome: ChangeOutcome, { id, name }: DashboardSummary) {
    setDialog(null)
    if (outcome.kind === 'closed') return
    if (outcome.kind === 'reread') return retry()
    if (outcome.kind === 'renamed') {
      setSpoken(DASHBOARD_MENU_COPY.renamed(outcome.name))
      // The outcome already has the new name and time, so just the id of the dashboard is added to
      // make it a change of the list.
      return void applyChange({ ...outcome, id })
    }
    // Has to come before the announcement is set, because show empties the same text. The other
    // way round, a deletion would go unannounced.
    show(null)
    if (outcome.kind === 'deleted') setSpoken(DASHBOARD_MENU_COPY.deleted(name))
    void applyChange({ kind: 'removed', id })
  }

  /** After a dialog, whose menu may have gone with its dashboard. Without a column, the home heading takes the focus. */
  function returnFocus(opener: HTMLElement | null) {
    // Tried in order, and the first that can take the keyboard wins. The opener fails this when it
    // was removed with its dashboard; the ref is null when no home button is mounted. If both
    // fail, nothing is focused here.
    const targets: readonly (HTMLElement | null)[] = [opener, homeRef.current]
    targets.find(canTakeKeyboard)?.focus()
  }
  // With no dialog open this falls to the delete one, which has no effect, as nothing is rendered
  // then. Both must accept the same props, since a single element below serves either.
  const Dialog = dialog?.kind === 'rename' ? DashboardRenameDialog : DashboardDeleteDialog

  return (
    <>
      <p role="status" className="sr-only">
        {spoken}
      </p>
      <InAreaColumn>
        <DashboardsColumn
          state={state}
          openId={open?.id ?? null}
          homeRef={homeRef}
          webOff={webOff}
          menuOf={menuOf}
          onHome={() => show(null)}
          onOpen={show}
          onNew={() => web.open(null)}
        />
      </InAreaColumn>
      {open ? (
        <DashboardView
          key={open.id}
          summary={open}
          menu={menuOf(open)}
          webOff={webOff}
          webFailed={webFailed}
          onShare={() => web.open(open.id)}
        />
      ) : (
        <>
          <ScreenHeader title={DASHBOARDS_COPY.home} headingRef={focusIfLost} />
          <div className="@container min-h-0 flex-1 overflow-y-auto [scrollbar-gutter:stable]">
            <div className="grid grid-cols-1 gap-4 px-4 pb-8 sm:px-8">
              <HomeBody
                state={state}
                onRetry={retry}
                onOpen={show}
                workspace={<InboxWorkspaceChoice change={change} title={DASHBOARDS_COPY.chooseWorkspace} />}
              />
            </div>
          </div>
          <PageNotes>
            {webFailed}
            <InboxWorkspaceNote change={change} />
            {refreshFailed && (
              <div ref={passFocusOn}>
                <RefreshFailedNote text={DASHBOARDS_COPY.refreshFailed} onRetry={retry} />
              </div>
            )}
          </PageNotes>
        </>
      )}
      {dialog && (
        <Dialog
          dashboard={dialog.dashboard}
          onDone={onDone}
          onOpenOnWeb={({ id }) => web.open(id)}
          returnFocus={returnFocus}
        />
      )}
    </>
  )
}

/** Why the web app can't be opened: the list says when the app has no address for it. */
function webOffReason(state: DashboardsState | Loading): string | null {
  // Only a webLink that is present and null turns the web off. While the list loads, or in a state
  // without that field, the answer is null and the web stays on offer.
  return 'webLink' in state && state.webLink === null ? DASHBOARDS_COPY.noWebAddress : null
}

/** Opens the web app in the browser. The newest answer says whether that failed. */
function useOpenOnWeb() {
  const [failure, setFailure] = useState<string | null>(null)
  const sayAfterLeaving = useSayAfterLeaving()

  function fail(message: string) {
    setFailure(message)
    sayAfterLeaving(message)
  }
  // Clears the old failure first, so it doesn't stand beside a new attempt. A failed answer brings
  // its own message; a call that throws is logged and gets a general one. As both are handled
  // here, callers can drop the promise. When two attempts overlap, the one that is answered last
  // decides what is shown.
  async function open(dashboardId: string | null) {
    setFailure(null)
    try {
      const answer = await vemra.dashboards.openOnWeb({ dashboardId })
      if (answer.status === 'failed') fail(answer.message)
      else setFailure(null)
    } catch (error) {
      console.error('dashboards.open_on_web_failed', error)
      fail(DASHBOARDS_COPY.webFailed)
    }
  }
  return { failure, clear: () => setFailure(null), open: (dashboardId: string | null) => void open(dashboardId) }
}
