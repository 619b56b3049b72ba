/*
 * Puts the share dialog together: it reads who has access, shows the sections and sends the
 * changes a lead makes. Each change goes through the same runner, which sets the shared busy flag
 * and message and then has everything read again. The search text, the picks and the chosen role
 * live here, because the sections and the footer both depend on them. A space gets an e-mail form,
 * while folders and lists get a search field and a list to pick from.
 */
import { type MouseEvent, useId, useState } from 'react'
import type { PlaceTarget, TaskRole } from '../../../bridge/tasks/space-tree'
import { Button } from '../../shared/controls/button'
import { RetryButton } from '../../shared/controls/retry-button'
import { useSteady } from '../../shared/controls/use-steady'
import { cx } from '../../shared/cx'
import { FormError } from '../../shared/fields/form-error'
import { SearchField } from '../../shared/fields/search-field'
import { ModalDialog } from '../../shared/overlays/modal-dialog'
import { toggled } from '../../shared/toggled'
import { SHARE_COPY, selectedCount, shareTitle } from './share-copy'
import { EmailForm, RoleSelect } from './share-fields'
import { AddableRows, GuestsSection, MemberRows, rowsOf } from './share-sections'
import { useShareChange, useShareData } from './use-sharing'

type ShareDialogProps = {
  readonly scope: PlaceTarget
  /** For a failure that comes once the dialog has closed. */
  readonly name?: string
  /** Without it, the dialog only shows who has access. */
  readonly isLead: boolean
  readonly onClose: () => void
}

/** Who has access to a space, folder or list. A space adds people by e-mail, the others from a list. */
export function ShareDialog({ scope, name, isLead, onClose }: ShareDialogProps) {
  const titleId = useId()
  const { members, addable, guests, showRole, reload } = useShareData(scope)
  // Passing reload on is what ties changes to reads: once a change has its answer, the rows are
  // fetched anew, so the code below never edits the lists itself except for a role shown early.
  const { busy, message, setMessage, run } = useShareChange(reload, name)
  // Done here and not in the member section, because the list of people to add must leave out the
  // same departed members for as long as their gaps are open.
  const steadyMembers = useSteady(rowsOf(members), ({ userId }) => userId)
  const [search, setSearch] = useState('')
  /** In the order in which they were picked. */
  const [picked, setPicked] = useState<readonly string[]>([])
  // One state serves both the e-mail form and the button for the picks, as a given place shows
  // just one of them.
  const [role, setRole] = useState<TaskRole>('member')
  const isSpace = scope.kind === 'space'
  // Somebody who isn't a lead doesn't see the people to add, so a failure of that read must not
  // bring up a retry button. A read that doesn't apply to the place is null and counts as not
  // failed.
  const hasFailedRead = [members, isLead ? addable : null, guests].some((read) => read?.status === 'failed')
  const addLabel = busy ? SHARE_COPY.adding : SHARE_COPY.add

  function retry({ currentTarget }: MouseEvent) {
    currentTarget.closest('dialog')?.focus() // The button goes once the reads have worked.
    reload()
  }

  function togglePick(userId: string) {
    // The loop in addPicked works on the picks it started with and clears them all at the end, so
    // a pick made meanwhile would be lost without being added.
    if (busy) return
    setPicked(toggled(picked, userId))
  }

  async function changeRole(userId: string, next: TaskRole, before: string) {
    // Shown before the request goes out, or the select would jump back to the old role while the
    // change is being saved.
    showRole(userId, next)
    const isDone = await run(() => vemra.tasks.setMemberRole(scope, userId, next), SHARE_COPY.roleUpdated)
    showRole(userId, isDone ? next : before) // A read from before the change may have come meanwhile.
  }

  async function addByEmail(email: string) {
    const isDone = await run(() => vemra.tasks.addMember(scope, { email }, role))
    // The runner leaves a message even on success, and for an existing member it is advice meant
    // for guest invitations. Clearing it has to wait until the run is over, as the run sets it
    // last.
    if (isDone) setMessage(null)
    // The form needs this result: on false it puts the address back into the field.
    return isDone
  }

  /** Unless all were added, the picks stay. On the next try, those who are members by then count as added. */
  async function addPicked() {
    let notAdded = 0
    // Awaited one by one, since the runner has a single busy flag and a single message. A refused
    // person doesn't stop the loop, so those after them still get their turn.
    for (const userId of picked) {
      if (!(await run(() => vemra.tasks.addMember(scope, { userId }, role)))) notAdded += 1
    }
    // With 3 picks and 1 refusal the summary says that 1 of 3 couldn't be added. If all 3 fail,
    // neither branch applies and the last failure's own message stays, which also gives the cause.
    if (notAdded === 0) {
      setPicked([])
      setMessage(null)
    } else if (notAdded < picked.length) {
      // Replaces the message of the last run, which may well have been a success and would hide
      // the earlier failure.
      setMessage({ text: SHARE_COPY.partlyAdded(notAdded, picked.length), failed: true })
    }
  }

  // Failures and successes use separate elements. The status paragraph stays in place even without
  // text, because screen readers may miss a live region that is inserted together with its
  // content. The initial focus goes to the search field, or to the close button for a space, which
  // has no search.
  return (
    <ModalDialog open labelledBy={titleId} onRequestClose={onClose}>
      {/* With a search it has one height, so that the field stays where it is while the rows come and go. */}
      <div className={cx('flex max-h-[calc(100dvh-2.25rem)] flex-col', !isSpace && 'h-160')}>
        <div className="grid gap-4 p-5 pb-4">
          <h2 id={titleId} className="type-title">
            {shareTitle(scope.kind)}
          </h2>
          {!isSpace && (
            <SearchField
              data-autofocus
              label={SHARE_COPY.searchLabel}
              placeholder={SHARE_COPY.searchPlaceholder}
              value={search}
              onChange={setSearch}
            />
          )}
        </div>

        <div
          tabIndex={isLead ? undefined : 0} // Without controls in it, the keyboard couldn't scroll it.
          className="grid min-h-24 flex-1 content-start gap-5 overflow-y-auto px-5 pb-5 -outline-offset-2"
        >
          {hasFailedRead && <RetryButton size="small" className="justify-self-start" onClick={retry} />}
          {members && (
            <MemberRows
              read={members}
              steady={steadyMembers}
              search={search}
              isLead={isLead}
              busy={busy}
              onRole={changeRole}
              onRemove={(userId) => run(() => vemra.tasks.removeMember(scope, userId))}
            />
          )}
          {addable && isLead && (
            <AddableRows read={addable} members={steadyMembers} search={search} picked={picked} onToggle={togglePick} />
          )}
          {guests && (
            <GuestsSection
              read={guests}
              isLead={isLead}
              busy={busy}
              onInvite={(email) => run(() => vemra.tasks.inviteGuest(scope.id, email), SHARE_COPY.guestInvited)}
              onRemove={(guest) => run(() => vemra.tasks.removeGuest(scope.id, guest))}
            />
          )}
        </div>

        <div className="flex flex-col gap-4 border-border border-t px-5 py-4">
          {message?.failed && <FormError>{message.text}</FormError>}
          <p role="status" className="text-secondary empty:sr-only">
            {message?.failed === false ? message.text : ''}
          </p>
          {isSpace && isLead && (
            <EmailForm label={SHARE_COPY.addPeople} submitLabel={addLabel} variant="primary" onSubmit={addByEmail}>
              <RoleSelect tall label={SHARE_COPY.role} role={role} disabled={busy} onChange={setRole} />
            </EmailForm>
          )}
          <div className="flex flex-wrap items-center justify-end gap-2">
            {!isSpace && isLead && (
              <>
                <span aria-hidden className="text-secondary">
                  {SHARE_COPY.roleLabel}
                </span>
                <RoleSelect label={SHARE_COPY.roleLabel} role={role} disabled={busy} onChange={setRole} />
                <span aria-live="polite" className="mr-auto pl-1 text-muted tabular-nums">
                  {selectedCount(picked.length)}
                </span>
                <Button size="bar" disabled={busy || picked.length === 0} onClick={addPicked}>
                  {addLabel}
                </Button>
              </>
            )}
            <Button data-autofocus={isSpace || undefined} variant="secondary" size="bar" onClick={onClose}>
              {SHARE_COPY.close}
            </Button>
          </div>
        </div>
      </div>
    </ModalDialog>
  )
}
