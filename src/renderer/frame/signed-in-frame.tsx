/*
 * Composes the main window and holds the state that its parts share: the current area, the
 * recorder, the inbox counts and the chosen settings page. Menu clicks, the search palette and
 * requests from outside the page all go through the one navigate function from useFrameNavigation.
 * Settings and the other areas are two exclusive branches, and the chat windows and chat bar are
 * rendered only in the second. Each branch has its own error boundary inside the shell, so a page
 * that throws leaves the strip usable.
 */
import { useEffect, useState } from 'react'
import type { AuthUser } from '../../bridge/account/auth-state'
import { busyRecording } from '../../bridge/recorder/recorder-state'
import { SendNotetakerProvider } from '../calls/notetaker/send-notetaker-provider'
import { useNoticeClosing } from '../calls/recorder/use-notice-closing'
import { ChatBar } from '../chat/bar/chat-bar'
import { ChatWindows } from '../chat/bar/chat-windows'
import { hasWaitingDraft } from '../chat/store/chat-desk'
import { useChatState } from '../chat/store/use-chat-store'
import { useClipLinkNotes } from '../clips/use-clip-link-notes'
import { InboxAnswersProvider } from '../inbox/answers/inbox-answers-provider'
import { useInboxPill } from '../inbox/count/use-inbox-pill'
import { EmailWritesProvider } from '../inbox/email/data/email-writes-provider'
import { PageContent } from '../settings/page-content'
import { SettingsNav } from '../settings/settings-nav'
import { SettingsPage } from '../settings/settings-page'
import type { SettingsPageKey } from '../settings/settings-pages'
import { ScreenHeader } from '../shared/controls/screen-header'
import { tellTextLimits } from '../shared/fields/tell-text-limits'
import { ErrorBoundary } from '../shared/layout/error-boundary'
import { type AreaId, areaOf } from '../shared/navigation/areas'
import { useNotePlace } from '../shared/navigation/late-notes'
import { LeaveGuardProvider, useLeaveGuardOf } from '../shared/navigation/leave-guard'
import { NavigationProvider } from '../shared/navigation/navigation'
import { useRecorderState } from '../shared/reads/use-remote-state'
import { FailedState } from '../shared/states/failed-state'
import { keepUndoInItsField } from '../shared/undo-key'
import { SignOutProvider } from './account-menu/sign-out'
import { AppShell } from './app-shell'
import { AreaPage, useAreaReach } from './area-pages'
import { KeptBriefsNotice } from './kept-briefs-notice'
import { ReminderRefusedNotice } from './reminder-refused-notice'
import { useSaveWhenAsked } from './save-page'
import { SearchButton } from './search/search-button'
import { SearchPalette } from './search/search-palette'
import { SearchPaletteProvider } from './search/search-palette-provider'
import { useCalendarConnected } from './use-calendar-connected'
import { useClosedWorkspaceNote } from './use-closed-workspace-note'
import { useFrameNavigation } from './use-frame-navigation'
import { useClipToShow, useLiveCallAsked, useSettingsAsked } from './window-report/use-window-request'
import { WindowReport } from './window-report/window-report'

const FRAME_COPY = { pageFailed: 'Something on this page went wrong. Everything else still works.' }

/**
 * Used by both error boundaries. The settings one passes it as it stands, while the area one puts
 * a header with the area's label above it.
 */
const pageFailed = (retry: () => void) => <FailedState onRetry={retry}>{FRAME_COPY.pageFailed}</FailedState>

/** The main window of a signed-in person. */
export function SignedInFrame({ user }: { user: AuthUser }) {
  // One guard serves navigation, saving on request and LeaveGuardProvider. It is obtained here
  // because this component renders that provider and so couldn't read it from the provider's
  // context.
  const guard = useLeaveGuardOf()
  const recorder = useRecorderState()
  const noticeClosing = useNoticeClosing(recorder)
  // The settings menu's back button leads to cameFrom and shows its area's label. pendingTarget
  // isn't used here but handed to the pages through NavigationProvider.
  const { area, cameFrom, navigate, pendingTarget } = useFrameNavigation(guard)
  // Lives in the frame rather than in the settings page, so the chosen page is still selected when
  // the person leaves settings and returns.
  const [settingsPage, setSettingsPage] = useState<SettingsPageKey>('profile')
  // Read once and passed on, so that the strip's count, the inbox answers, the email writes and
  // the area page all work from the same object.
  const pill = useInboxPill(user.id)
  useNotePlace(user.id)
  // Both functions are the effects themselves: with empty dependencies they run once on mount, and
  // React takes a function they return as the cleanup.
  useEffect(tellTextLimits, [])
  useEffect(keepUndoInItsField, [])
  const reach = useAreaReach(user.id)

  useSaveWhenAsked(guard)
  useClosedWorkspaceNote()
  useCalendarConnected()
  useClipLinkNotes()
  // A plain area id opens the area, while an object also says what to show in it: the clip id 'x1'
  // becomes { area: 'clips', kind: 'clip', clipId: 'x1' }.
  useSettingsAsked(() => navigate('settings'))
  useLiveCallAsked(() => navigate({ area: 'calls', kind: 'live-call' }))
  useClipToShow((clipId) => navigate({ area: 'clips', kind: 'clip', clipId }))

  // Stays true during a pause, because paused is read below only while the status is 'recording'.
  // It drives what the strip shows.
  const recording = recorder.status === 'recording'
  // A separate answer from the line above. Sign-out, the settings pages and the area pages receive
  // this one, under the prop name recording, so the two can't be swapped by name.
  const isBusy = busyRecording(recorder)
  // Is false outside settings, which leaves the shell without a page menu.
  const settingsMenu = area === 'settings' && (
    <SettingsNav
      current={settingsPage}
      onChoose={setSettingsPage}
      backTo={areaOf(cameFrom).label}
      onBack={() => navigate(cameFrom)}
      search={<SearchButton look="row" />}
    />
  )
  // The search palette sits beside the shell but inside SearchPaletteProvider, so it shares that
  // context with the search button in the settings menu. The keys on the error boundaries matter:
  // changing the area or the settings page mounts a new boundary, so a failure on one page doesn't
  // linger on the next.
  return (
    <LeaveGuardProvider guard={guard}>
      <NavigationProvider navigate={navigate} pendingTarget={pendingTarget}>
        <SignOutProvider recording={isBusy}>
          <SearchPaletteProvider>
            <AppShell
              user={user}
              area={area}
              onNavigate={navigate}
              recording={recording}
              paused={recording && recorder.paused}
              inboxCount={pill.counts?.total}
              pageMenu={settingsMenu}
              onReachArea={reach}
            >
              <FrameReport area={area} />
              <ReminderRefusedNotice />
              <KeptBriefsNotice userId={user.id} />
              <InboxAnswersProvider userId={user.id} pill={pill}>
                <SendNotetakerProvider>
                  <EmailWritesProvider userId={user.id} pill={pill}>
                    {area === 'settings' ? (
                      <SettingsPage page={settingsPage}>
                        <ErrorBoundary key={settingsPage} fallback={pageFailed}>
                          <PageContent page={settingsPage} user={user} recording={isBusy} />
                        </ErrorBoundary>
                      </SettingsPage>
                    ) : (
                      <>
                        <div className="relative flex min-h-0 flex-1 flex-col ps-[var(--chats-over-column-beside,0px)] pe-[calc(var(--chats-beside,0px)+var(--update-beside,0px))]">
                          <ErrorBoundary
                            key={area}
                            fallback={(retry) => (
                              <>
                                <ScreenHeader title={areaOf(area).label} />
                                {pageFailed(retry)}
                              </>
                            )}
                          >
                            <AreaPage
                              area={area}
                              user={user}
                              recorder={recorder}
                              noticeClosing={noticeClosing}
                              pill={pill}
                              recording={isBusy}
                            />
                          </ErrorBoundary>
                        </div>
                        <ChatWindows user={user} />
                        <ChatBar viewerId={user.id} />
                      </>
                    )}
                  </EmailWritesProvider>
                </SendNotetakerProvider>
              </InboxAnswersProvider>
            </AppShell>
            <SearchPalette
              onGoTo={navigate}
              onOpenChat={(thread) => navigate({ area: 'chat', kind: 'thread', thread })}
            />
          </SearchPaletteProvider>
        </SignOutProvider>
      </NavigationProvider>
    </LeaveGuardProvider>
  )
}

/** A component of its own, so that the first letter of a draft doesn't render the whole frame. */
function FrameReport({ area }: { area: AreaId }) {
  // The selector returns the answer of hasWaitingDraft, not the desk, so a draft growing from "H"
  // to "Hello" needn't change the selected value.
  return <WindowReport area={area} draftWaiting={useChatState(({ desk }) => hasWaitingDraft(desk))} />
}
