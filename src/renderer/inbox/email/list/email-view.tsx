/*
 * Decides what fills the list's place: a skeleton, an error, a choice of workspace, a mailbox
 * problem, an empty state or the rows under their tabs. `EmailView` goes by the status of the
 * list, and once that is ready, `EmailReady` goes by what the pane holds. The pane also supplies
 * the state of each row's write and the function that opens a draft, so that the rows and the open
 * draft work from the same state.
 */
import { useId, useState } from 'react'
import { useNow } from '../../../shared/dates/use-now'
import { InboxWorkspaceChoice } from '../../../shared/workspace/inbox-workspace-choice'
import type { WorkspaceSwitch } from '../../../shared/workspace/use-workspace-switch'
import { InboxEmpty, InboxFailed, InboxLines, InboxSkeleton } from '../../rows/list-states'
import type { EmailList } from '../data/use-email-list'
import type { EmailPane } from '../data/use-email-pane'
import { EMAIL_COPY } from '../email-copy'
import { EmailRow } from './email-row'
import { EMAIL_TAB_LABELS, type EmailTab, EmailTabs, emailTabRows } from './email-tabs'
import { MailboxGate } from './mailbox-gate'

type Props = { readonly email: EmailList; readonly pane: EmailPane; readonly change: WorkspaceSwitch }

/** The list of drafts, or what stands in its place. */
export function EmailView({ email, pane, change }: Props) {
  const { list } = email
  // Shared by the failed state and the note about a failed refresh, so both start the same reload.
  const retry = { retrying: email.reloading, onRetry: email.reload }
  switch (list.status) {
    case 'hidden':
      return null
    case 'loading':
      return <InboxSkeleton />
    case 'failed':
      return <InboxFailed title={EMAIL_COPY.failed} reason={list.reason} {...retry} />
    case 'needs-workspace':
      return <InboxWorkspaceChoice change={change} />
    // A failed refresh is a flag on a ready list and not the 'failed' status, so rows that are
    // already there stay in view below the note.
    case 'ready':
      return (
        <>
          <InboxLines refreshFailedText={list.refreshFailed ? EMAIL_COPY.refreshFailed : null} {...retry} />
          <EmailReady pane={pane} refreshFailed={list.refreshFailed} />
        </>
      )
  }
}

function EmailReady({ pane, refreshFailed }: { readonly pane: EmailPane; readonly refreshFailed: boolean }) {
  // Lives as long as this component, so the tab is back at 'all' once the list has left the ready
  // state and returned.
  const [tab, setTab] = useState<EmailTab>('all')
  const panelId = useId()
  // Read once for the whole list, so that two rows can't disagree about which day is today.
  const now = useNow()
  const { mailbox, rows } = pane
  // Comes before the look at the rows, so a mailbox problem hides even drafts that are there. The
  // hooks stand above it because this return is conditional.
  if (mailbox) return <MailboxGate mailbox={mailbox.state} link={mailbox.link} onOpen={mailbox.onOpen} />

  const empty = <InboxEmpty title={EMAIL_COPY.emptyTitle} sentence={EMAIL_COPY.empty} />
  // After a failed refresh, no rows doesn't prove that there are no drafts. The note above the
  // list then stands alone, without a claim that it is empty.
  if (rows.length === 0) return refreshFailed ? null : empty

  // A tab can be empty while others have rows. The same empty state is then shown inside the
  // panel, and the tabs stay, so that the person can go back.
  const tabRows = emailTabRows(tab, rows)
  return (
    <>
      <EmailTabs {...{ tab, rows, panelId }} onChoose={setTab} />
      <div id={panelId} role="tabpanel" aria-label={EMAIL_TAB_LABELS[tab]}>
        {tabRows.length === 0 ? (
          empty
        ) : (
          <ul aria-label={EMAIL_COPY.email} className="-mx-2 grid grid-cols-1 gap-px">
            {tabRows.map((draft) => (
              <EmailRow
                key={draft.id}
                {...{ draft, now }}
                write={pane.rowWrite(draft.id)}
                current={draft.id === pane.open?.id}
                onOpen={pane.openDraft}
              />
            ))}
          </ul>
        )}
      </div>
    </>
  )
}
