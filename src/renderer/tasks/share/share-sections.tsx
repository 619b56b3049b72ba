/*
 * Renders the three sections of the share dialog: those with access, those who can be added, and
 * guests. Each takes a read in whatever state it is and shows its rows, with a note in their place
 * when there are none. Member and guest rows are drawn from a steadied list that still holds those
 * just removed, and are compared with the latest read to tell which are now gaps. Changes are
 * passed up through callbacks, so nothing here calls the bridge.
 */
import { type ReactNode, useId } from 'react'
import {
  initialOf,
  type ShareGuest,
  type ShareMember,
  type SharePerson,
  type TaskRole,
} from '../../../bridge/tasks/space-tree'
import { AimedRows } from '../../shared/controls/aimed-rows'
import { Button } from '../../shared/controls/button'
import { Pill } from '../../shared/controls/pill'
import { useSteady } from '../../shared/controls/use-steady'
import { cx } from '../../shared/cx'
import { avatarToneClass } from '../../shared/faces/avatar-tone-class'
import { FACE_SIZES, INITIALS_CLASS } from '../../shared/faces/face-sizes'
import { FormError } from '../../shared/fields/form-error'
import { matches, searchKey } from '../../shared/search-text'
import { TaskIcon } from '../common/task-icon'
import { ROLE_LABEL, SHARE_COPY } from './share-copy'
import { asRole, EmailForm, RoleSelect } from './share-fields'
import type { ShareRead } from './use-sharing'

/**
 * Shared by all three kinds of row, so that they have the same minimum height.
 */
const ROW_CLASS = 'flex min-h-11 items-center gap-2'
/**
 * One constant keeps the same identity from render to render, where a fresh array would look like
 * a change to code that compares by reference. As never[] it fits any row type.
 */
const NO_ROWS: readonly never[] = []

type MemberRowsProps = {
  readonly read: ShareRead<ShareMember>
  /** In the places where they stood, with those that have gone. */
  readonly steady: readonly ShareMember[]
  readonly search: string
  readonly isLead: boolean
  readonly busy: boolean
  /**
   * Gets the old role as well, so that the caller can put it back if the change fails.
   */
  readonly onRole: (userId: string, role: TaskRole, before: string) => void
  readonly onRemove: (userId: string) => void
}

export function MemberRows({ read, steady, search, isLead, busy, onRole, onRemove }: MemberRowsProps) {
  // The latest read, used to tell gaps from people. With Bo and Cy here and Ada, Bo and Cy in the
  // steadied list, Ada's row is made invisible: it keeps its space but can be neither pressed nor
  // focused.
  const members = rowsOf(read)
  // Gaps are searched and counted like other rows, so the note about an empty list waits until the
  // last gap has closed. A member whose role is null has access without a role here, and gets
  // neither a select nor a role label.
  const shown = found(steady, search)
  return (
    <Section heading={SHARE_COPY.accessHeading}>
      <ReadNote
        read={read}
        shownCount={shown.length}
        loading={SHARE_COPY.loadingMembers}
        empty={SHARE_COPY.noAccessYet}
      />
      <ul>
        {shown.map(({ userId, name, email, role }) => (
          <li key={userId} className={cx(ROW_CLASS, !members.some((one) => one.userId === userId) && 'invisible')}>
            <Identity name={name} email={email} />
            {role !== null && isLead && (
              <RoleSelect
                label={`${SHARE_COPY.role}: ${name}`}
                role={role}
                disabled={busy}
                onChange={(picked) => picked !== role && onRole(userId, picked, role)}
              />
            )}
            {role !== null && !isLead && <span className="text-secondary">{ROLE_LABEL[asRole(role)]}</span>}
            {isLead && (
              <RowButton label={SHARE_COPY.remove} of={name} disabled={busy} onClick={() => onRemove(userId)} />
            )}
          </li>
        ))}
      </ul>
    </Section>
  )
}

type AddableRowsProps = {
  readonly read: ShareRead<SharePerson>
  /** With those that have gone. They can be added again once their gaps close, or the guests below would move twice. */
  readonly members: readonly ShareMember[]
  readonly search: string
  readonly picked: readonly string[]
  readonly onToggle: (userId: string) => void
}

export function AddableRows({ read, members, search, picked, onToggle }: AddableRowsProps) {
  // Having access isn't enough to be left out; it takes a role. If Ada is a lead and Bo's role is
  // null, Bo is still offered and Ada isn't.
  const addable = rowsOf(read).filter((one) => !members.some(({ userId, role }) => role && userId === one.userId))
  // The note picks its wording by the number of rows in the read. If it got the unfiltered read
  // when all in it have a role already, it would blame the search instead of saying that everyone
  // has been added.
  const offered = read.status === 'ready' ? { ...read, rows: addable } : read
  const shown = found(addable, search)
  // Matters when nobody is left to offer: with members on the list they have all been added,
  // without any there is nobody else.
  const empty = members.length > 0 ? SHARE_COPY.allAdded : SHARE_COPY.emptyWorkspace
  return (
    <Section heading={SHARE_COPY.addHeading}>
      <ReadNote read={offered} shownCount={shown.length} loading={SHARE_COPY.loadingAddable} empty={empty} />
      {shown.length > 0 && (
        <div role="listbox" aria-multiselectable aria-label={SHARE_COPY.addHeading} className="-mx-2">
          {shown.map(({ userId, name, email }) => {
            // Picks are ids held by the dialog, so a person whom the search hides stays picked, is
            // still counted in the footer and will be added with the rest.
            const isPicked = picked.includes(userId)
            return (
              <button
                key={userId}
                type="button"
                role="option"
                aria-selected={isPicked}
                onClick={() => onToggle(userId)}
                className={cx(ROW_CLASS, 'list-row w-full rounded-control px-2 text-start -outline-offset-2')}
              >
                <Identity name={name} email={email} />
                <span
                  aria-hidden
                  className={cx(
                    'grid size-4 place-items-center rounded-tick',
                    isPicked ? 'bg-dark text-on-dark' : 'border-2 border-edge bg-surface',
                  )}
                >
                  {isPicked && <TaskIcon name="check" className="size-3 stroke-3" />}
                </span>
              </button>
            )
          })}
        </div>
      )}
    </Section>
  )
}

type GuestsSectionProps = {
  readonly read: ShareRead<ShareGuest>
  readonly isLead: boolean
  readonly busy: boolean
  readonly onInvite: (email: string) => Promise<boolean>
  /**
   * An open invitation is withdrawn by its own id, while a guest who has joined is removed by user
   * id. The row decides by its pending flag, and shows no button for a joined guest without a user
   * id, as there would be nothing to send.
   */
  readonly onRemove: (guest: { readonly invitationId: string } | { readonly userId: string }) => void
}

export function GuestsSection({ read, isLead, busy, onInvite, onRemove }: GuestsSectionProps) {
  const guests = rowsOf(read)
  // Keyed by the row's id, because userId can be null. The steadying can stay inside this section,
  // since no other one looks at the guests.
  const steady = useSteady(guests, ({ id }) => id)
  return (
    <Section heading={SHARE_COPY.guestsHeading}>
      <p className="pb-1 text-muted type-caption">{SHARE_COPY.guestSubline}</p>
      <ReadNote
        read={read}
        shownCount={steady.length}
        loading={SHARE_COPY.loadingMembers}
        empty={SHARE_COPY.noGuests}
      />
      <ul>
        {steady.map(({ id, userId, name, email, pending }) => (
          <li key={id} className={cx(ROW_CLASS, !guests.some((one) => one.id === id) && 'invisible')}>
            <Identity name={name ?? email} email={email} />
            <Pill tone={pending ? 'amber' : 'gray'}>{pending ? SHARE_COPY.pending : SHARE_COPY.guestTag}</Pill>
            {isLead && pending && (
              <RowButton
                label={SHARE_COPY.cancelInvite}
                of={email}
                disabled={busy}
                onClick={() => onRemove({ invitationId: id })}
              />
            )}
            {isLead && !pending && userId !== null && (
              <RowButton label={SHARE_COPY.remove} of={email} disabled={busy} onClick={() => onRemove({ userId })} />
            )}
          </li>
        ))}
      </ul>
      {isLead && (
        <div className="pt-3">
          <EmailForm
            label={SHARE_COPY.guestEmailLabel}
            submitLabel={busy ? SHARE_COPY.inviting : SHARE_COPY.invite}
            variant="secondary"
            onSubmit={onInvite}
          />
        </div>
      )}
    </Section>
  )
}

/**
 * Null, loading and failed reads all count as no rows. Callers that must tell them apart look at
 * the status, as the note does.
 */
export const rowsOf = <Row,>(read: ShareRead<Row> | null): readonly Row[] =>
  read?.status === 'ready' ? read.rows : NO_ROWS

/**
 * Keeps the order of the rows and their full type, so members still have their role after the
 * search. A person stays if either the name or the e-mail matches.
 */
function found<Person extends SharePerson>(rows: readonly Person[], search: string): readonly Person[] {
  const key = searchKey(search)
  return rows.filter(({ name, email }) => matches(key, name) || matches(key, email ?? ''))
}

/**
 * The generated id ties the heading to its section as an accessible name, without clashing between
 * the sections of one dialog.
 */
function Section({ heading, children }: { heading: string; children: ReactNode }) {
  const id = useId()
  return (
    <section aria-labelledby={id}>
      <h3 id={id} className="pb-1 text-secondary type-label">
        {heading}
      </h3>
      <AimedRows>{children}</AimedRows>
    </section>
  )
}

type ReadNoteProps = {
  readonly read: ShareRead<unknown>
  /**
   * What is on screen after the search, gaps included, as opposed to the number of rows in the
   * read.
   */
  readonly shownCount: number
  readonly loading: string
  readonly empty: string
}

/** Why a section shows no rows. */
function ReadNote({ read, shownCount, loading, empty }: ReadNoteProps) {
  // Comes before the count, so that an error shows even while gaps from the previous answer are
  // still standing.
  if (read.status === 'failed') return <FormError>{read.message}</FormError>
  if (shownCount > 0) return null
  // False until the read is ready, which lets the loading text through. Ready with 5 rows and none
  // shown means that the search found nothing; ready with 0 rows means that the section is empty.
  const whenReady = read.status === 'ready' && (read.rows.length === 0 ? empty : SHARE_COPY.noResults)
  return <p className="py-1 text-muted">{whenReady || loading}</p>
}

/**
 * A guest without a name is passed in with the e-mail as the name, so the second line is dropped
 * when the two are equal. The initial is hidden from screen readers, which get the name anyway.
 */
function Identity({ name, email }: { name: string; email: string | null }) {
  return (
    <span className="flex min-w-0 flex-1 items-center gap-3">
      <span aria-hidden className={cx(INITIALS_CLASS, FACE_SIZES[28], 'rounded-full', avatarToneClass(name))}>
        {initialOf(name, '?')}
      </span>
      <span className="grid min-w-0">
        <span dir="auto" data-tip-cut className="truncate text-left">
          {name}
        </span>
        {email && email !== name && (
          <span data-tip-cut className="truncate text-muted type-caption">
            {email}
          </span>
        )}
      </span>
    </span>
  )
}

type RowButtonProps = {
  readonly label: string
  /** Whose row it is in, for its accessible name. */
  readonly of: string
  readonly disabled: boolean
  readonly onClick: () => void
}

/**
 * The accessible name adds the person, as in “Remove Ada”, because a column of buttons that all
 * say “Remove” can't be told apart by ear.
 */
function RowButton({ label, of, ...button }: RowButtonProps) {
  return (
    <Button variant="quiet" size="bar" aria-label={`${label} ${of}`} className="-mr-2" {...button}>
      {label}
    </Button>
  )
}
