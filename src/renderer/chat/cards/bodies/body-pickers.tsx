// The two choices inside a body. Each pick is saved at once, as an edit of the proposal.
import type { ReactNode } from 'react'
import type { OwnerChoice, StatusFieldChoice } from '../../../../bridge/chat/proposal-body'
import { RetryButton } from '../../../shared/controls/retry-button'
import { FormError } from '../../../shared/fields/form-error'
import { useRead } from '../../../shared/reads/use-read'
import { useChatCards } from '../chat-cards'
import { EDIT_COPY } from '../proposals/proposal-copy'
import { CardButton, CardField, FORM_FIELD_CLASS, type ProposalEditing } from '../proposals/proposal-editing'
import { EditProblemLine, OpenChatInVemra } from '../proposals/proposal-frame'
import { BodyNote } from './body-pieces'

/**
 * An option's value is a string, so these two markers stand for choices that have no id of their
 * own. They must never equal a real member id or gid. This one is turned back into null before it
 * reaches the proposal.
 */
const NONE = '__none__'
/**
 * Resolved to the viewer's own member id in pick, so the marker itself is never saved.
 */
const ME = '__me__'

/**
 * The outcomes that a finished read can have. The loading state isn't among them, because useRead
 * adds it. Members exist only on "ready", which is why the picker falls back to an empty list
 * otherwise.
 */
type Roster =
  | { readonly status: 'ready'; readonly members: readonly { readonly id: string; readonly name: string }[] }
  | { readonly status: 'failed' | 'unsupported' }

type AssigneeProps = ProposalEditing & { readonly choice: OwnerChoice }

/**
 * Puts the picker together with what can follow a pick: a problem line, and a reload button while
 * a revision is unconfirmed. The button calls reloadAssignee on the same proposal that the picker
 * edits.
 */
export function AssigneeChoice(props: AssigneeProps) {
  const { proposal, state } = props
  return (
    <div className="flex flex-col gap-2">
      <AssigneePicker {...props} />
      <EditProblemLine problem={state.notice} />
      {state.unconfirmedRevision !== null && (
        <CardButton state={state} onClick={proposal.reloadAssignee} className="self-start">
          {EDIT_COPY.reloadProposal}
        </CardButton>
      )}
    </div>
  )
}

/**
 * Without roster support the picker gives way to a link out. After a failed read it stays, with
 * the choices that need no roster, and offers a retry below.
 */
function AssigneePicker({ choice, proposal, state }: AssigneeProps) {
  const { threadId, viewerId } = useChatCards()
  const { state: roster, retry } = useAssignees(threadId)
  if (roster.status === 'unsupported') {
    return (
      <>
        <BodyNote>{EDIT_COPY.rosterInVemra}</BodyNote>
        <OpenChatInVemra />
      </>
    )
  }

  const isLoading = roster.status === 'loading'
  const members = roster.status === 'ready' ? roster.members : []
  // Undefined while the roster loads, after it failed, or when the viewer isn't in it. "Assign to
  // me" is disabled in each of these cases.
  const viewer = members.find(({ id }) => id === viewerId)
  // Must be null, not undefined, when nobody is assigned. A missing viewer gives undefined for
  // viewer?.id, and if both were undefined the select would show "me" for a task without an owner.
  const chosenId = choice.assigneeUserId?.toLowerCase() ?? null

  function pick(value: string) {
    // The "none" marker matches no member, so it ends up as a null id and a null name, which
    // clears the assignee.
    const member = value === ME ? viewer : members.find(({ id }) => id === value)
    const userId = member?.id ?? null
    // Skips an edit that changes nothing. If the viewer is already assigned and picks their own
    // name from the list instead of "me", both ids are equal and nothing is sent.
    if (userId !== chosenId) void proposal.chooseAssignee(userId, member?.name ?? null)
  }

  // A chosen person who isn't among the members gets a disabled option of their own. Without it
  // the select's value would match no option, and the current assignee couldn't be shown.
  return (
    <>
      <CardSelect
        label={EDIT_COPY.assignTasksTo}
        value={viewer?.id === chosenId ? ME : (chosenId ?? NONE)}
        disabled={isLoading}
        busy={state.running !== null}
        onPick={pick}
      >
        <option value={NONE}>{EDIT_COPY.leaveUnassigned}</option>
        <option value={ME} disabled={!viewer} title={viewer ? undefined : EDIT_COPY.meUnconfirmed}>
          {EDIT_COPY.assignToMe}
        </option>
        {chosenId && !members.some(({ id }) => id === chosenId) && (
          <option value={chosenId} disabled>
            {isLoading ? EDIT_COPY.loadingName : EDIT_COPY.unknownPerson}
          </option>
        )}
        {members.map(({ id, name }) => (
          <option key={id} value={id}>
            {name}
          </option>
        ))}
      </CardSelect>
      {isLoading && (
        <p role="status" className="text-muted type-caption">
          {EDIT_COPY.loadingMembers}
        </p>
      )}
      {roster.status === 'failed' && (
        <div className="flex flex-wrap items-center gap-2">
          <FormError>{EDIT_COPY.rosterFailed}</FormError>
          <RetryButton size="small" onClick={retry} />
        </div>
      )}
    </>
  )
}

/**
 * The thread id is the key of the read, so another thread has a roster of its own.
 */
function useAssignees(threadId: string | null) {
  return useRead<Roster>({
    key: threadId ?? '',
    async read() {
      // Without a thread there is nobody to ask, so no call is made and the null answer counts as
      // a failure below.
      const answer = threadId ? await vemra.chat.listAssignees(threadId) : null
      if (answer?.status === 'ok') return { status: 'ready', members: answer.members }
      // "Unsupported" is kept apart from other failures because a retry wouldn't help there: the
      // picker shows the link instead of the retry button.
      return { status: answer?.status === 'unsupported' ? 'unsupported' : 'failed' }
    },
    rejected: { status: 'failed' },
    logName: 'chat.list_assignees_failed',
  })
}

/**
 * Shows the choice as plain text when editing is null, and as a select otherwise. The test for an
 * empty list comes first, so both forms show the same note when there is nothing to choose from.
 */
export function StatusFieldPicker({ field, editing }: { field: StatusFieldChoice; editing: ProposalEditing | null }) {
  const { candidates, selected } = field
  // A selected gid that is no longer among the candidates counts as no choice, in the text and in
  // the select alike.
  const chosen = candidates.find(({ gid }) => gid === selected)
  if (candidates.length === 0) return <BodyNote>{EDIT_COPY.statusFieldEmpty}</BodyNote>
  if (!editing) {
    return (
      <BodyNote>
        {EDIT_COPY.statusFieldLabel} <span className="text-primary">{chosen?.name ?? EDIT_COPY.statusFieldNone}</span>
      </BodyNote>
    )
  }
  return (
    <div className="flex flex-col gap-2">
      <CardSelect
        label={EDIT_COPY.statusFieldLabel}
        hint={EDIT_COPY.statusFieldHint}
        value={chosen?.gid ?? NONE}
        busy={editing.state.running !== null}
        onPick={(gid) => editing.proposal.chooseStatusField(gid === NONE ? null : gid)}
      >
        <option value={NONE}>{EDIT_COPY.statusFieldNone}</option>
        {candidates.map(({ gid, name }) => (
          <option key={gid} value={gid}>
            {name}
          </option>
        ))}
      </CardSelect>
      <EditProblemLine problem={editing.state.notice} />
    </div>
  )
}

type SelectProps = {
  readonly label: string
  readonly hint?: string
  readonly value: string
  /**
   * Truly disables the select, as while the roster loads. Unlike busy, this takes it out of the
   * tab order.
   */
  readonly disabled?: boolean
  /** It looks disabled but keeps the focus. The proposal ignores a pick meanwhile. */
  readonly busy: boolean
  readonly onPick: (value: string) => void
  readonly children: ReactNode
}

/**
 * The caller's value, disabled and children travel in the rest props, after those of the field.
 * onPick gets the raw option value, so each caller must translate the markers itself.
 */
function CardSelect({ label, hint, busy, onPick, ...select }: SelectProps) {
  return (
    <CardField label={label} hint={hint}>
      {(control) => (
        <select
          {...control}
          {...select}
          aria-disabled={busy}
          onChange={({ target }) => onPick(target.value)}
          className={FORM_FIELD_CLASS}
        />
      )}
    </CardField>
  )
}
