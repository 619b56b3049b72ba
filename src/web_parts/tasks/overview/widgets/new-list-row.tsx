/*
 * Shows a button that opens into a small form and creates a list in a space or folder. One
 * nullable name holds both the text and the open state: null is closed, an empty string is open
 * and blank. A submit checks the name, posts it, reads the new id from the answer and hands the
 * parent a row built here. After a failure the form keeps its text and shows a message, and the
 * parent is still told to expect a change if the write may have gone through.
 */
import { Plus } from 'lucide-react'
import { type FormEvent, useId, useLayoutEffect, useRef, useState } from 'react'
import { z } from 'zod'
import { STRUCTURE_NAME_MAX } from '../../../../bridge/tasks/space-tree'
import { restoreFocus } from '../../../../renderer/shared/focus/restore-focus'
import { StripIcon } from '../../../../renderer/shared/icons/strip-icon'
import { beginWork } from '../../../../renderer/shared/unsent/begin-work'
import { FoundationButton } from '../../../kit/controls/foundation-button'
import { FoundationTextInput } from '../../../kit/controls/foundation-fields'
import { useToast } from '../../../kit/overlays/toasts'
import { describeWriteOutcome, mayBeDone } from '../../../runtime/failures/describe-write-outcome'
import { RequestFailure } from '../../../runtime/failures/request-failure'
import { changeOk } from '../../../runtime/relay/request-ok'
import { OVERVIEW_COPY } from '../overview-copy'
import type { OverviewListRow } from '../overview-read'
import type { OverviewPlace } from '../use-overview-cards'

const CREATE_COPY = {
  required: 'List name is required.',
  tooLong: `A List's name has at most ${STRUCTURE_NAME_MAX} characters.`,
  failed: "Couldn't create the List.",
  maybe:
    "We couldn't reach Vemra, so the List may or may not have been created. Check the sidebar before trying again.",
  unconfirmed: "The List was probably created, but we couldn't confirm it. Check the sidebar before trying again.",
  taken: 'A List with this name already exists.',
}

type NewListRowProps = {
  readonly scope: OverviewPlace
  readonly folderId?: string
  readonly folderName?: string
  readonly canCreateList: boolean
  readonly onCreated: (row: OverviewListRow) => void
  /** A list was created, or may have been. */
  readonly onListsChanged?: () => void
}

export function NewListRow(props: NewListRowProps) {
  const { scope, folderId, folderName, canCreateList, onCreated, onListsChanged } = props
  const { showToast } = useToast()
  const inputId = useId()
  const [name, setName] = useState<string | null>(null)
  const [isBusy, setBusy] = useState(false)
  const [error, setError] = useState<string | null>(null)
  const openerRef = useRef<HTMLButtonElement>(null)
  const isOpen = name !== null
  // The cleanup runs when the form closes, or when the component goes away with the form open, and
  // hands focus back to the opener. The button is passed as a getter because it isn't rendered
  // while the form is: a ref read when the effect starts would be null.
  useLayoutEffect(() => (isOpen ? () => restoreFocus(() => openerRef.current) : undefined), [isOpen])

  async function submit(event: FormEvent) {
    event.preventDefault()
    const trimmed = (name ?? '').trim()
    // Enter can submit the form again while a request is running. Stopping here keeps one name
    // from being posted twice.
    if (isBusy || !canCreateList) return
    if (trimmed === '') return setError(CREATE_COPY.required)
    // Measured after trimming, so spaces at either end don't count, and a name of exactly the
    // maximum length passes.
    if (trimmed.length > STRUCTURE_NAME_MAX) return setError(CREATE_COPY.tooLong)
    // Taken before the await, so that the request uses the workspace held at the moment of
    // submitting. The catch asks the same handle whether the work is over, and shows a toast only
    // if it isn't.
    const begun = beginWork()
    setError(null)
    setBusy(true)
    try {
      // The body names one parent, never both: a folder scope sends `agencyClientId`, preferring
      // the `folderId` prop to the scope's own, and a space scope sends `spaceId`.
      const parent =
        scope.kind === 'folder' ? { agencyClientId: folderId ?? scope.folderId } : { spaceId: scope.spaceId }
      const created = await createList({ name: trimmed, ...parent }, begun.workspaceId)
      onCreated(newListRow(created, trimmed, folderName ?? null))
      onListsChanged?.()
      // The next name may have been begun.
      setName((now) => (now?.trim() === trimmed ? null : now))
    } catch (failure) {
      const message = describeWriteOutcome(
        CREATE_COPY.failed,
        CREATE_COPY.maybe,
        CREATE_COPY.unconfirmed,
        failure,
        // The platform's routes for places say it in their own way.
        {
          context: 'spaces.create_list',
          byCode: { name_already_exists: CREATE_COPY.taken, name_taken: CREATE_COPY.taken },
        },
      )
      setError(message)
      if (!begun.isOver()) showToast({ message, tone: 'error' })
      // An error doesn't prove that nothing was saved. The connection can drop after the server
      // has written the list, for example.
      if (mayBeDone(failure)) onListsChanged?.()
    } finally {
      // Runs after success and failure alike. Left set, the flag would turn away later submits.
      setBusy(false)
    }
  }

  // Below this branch `name` is a string, which the text field needs. An empty string must not
  // land here, hence the test for null and not for falsiness.
  if (name === null) {
    return (
      <div className="px-2 py-2">
        <FoundationButton
          ref={openerRef}
          size="sm"
          disabledReason={canCreateList ? undefined : OVERVIEW_COPY.newListDenied}
          onClick={() => setName('')}
        >
          <StripIcon icon={Plus} size={14} />
          {OVERVIEW_COPY.newList}
        </FoundationButton>
      </div>
    )
  }
  return (
    <form noValidate data-keeps-page onSubmit={submit} className="flex flex-wrap items-center gap-2 px-3 py-2">
      <label htmlFor={inputId} className="sr-only">
        {OVERVIEW_COPY.newListPrompt}
      </label>
      <FoundationTextInput
        id={inputId}
        name="listName"
        autoFocus
        autoComplete="off"
        dir="auto"
        placeholder={OVERVIEW_COPY.newListPlaceholder}
        value={name}
        aria-invalid={error ? true : undefined}
        aria-describedby={error ? `${inputId}-error` : undefined}
        onChange={({ target }) => setName(target.value)}
        field={{ size: 'h-8 w-64' }}
      />
      <FoundationButton type="submit" size="default" busy={isBusy}>
        {OVERVIEW_COPY.confirm}
      </FoundationButton>
      {error && (
        <p id={`${inputId}-error`} role="alert" className="w-full text-destructive">
          {error}
        </p>
      )}
    </form>
  )
}

type NewList = { readonly name: string; readonly agencyClientId?: string; readonly spaceId?: string }
/**
 * The id is required because the lists table identifies its rows by it. A missing or malformed
 * `agencyClientId` becomes null and doesn't fail the whole answer.
 */
const createdSchema = z.object({ id: z.string(), agencyClientId: z.string().nullable().catch(null) })
type CreatedList = z.infer<typeof createdSchema>

/** Throws a `RequestFailure` for a refusal, and for an answer without an id. */
async function createList(list: NewList, workspaceId: string): Promise<CreatedList> {
  const response = await changeOk('POST', '/api/projects', workspaceId, list)
  // A body that isn't JSON becomes null, which fails the schema and leaves `data` undefined. It
  // then ends in the same throw as an answer without an id.
  const created = createdSchema.safeParse(await response.json().catch(() => null)).data
  if (!created) throw new RequestFailure(response.status, null)
  return created
}

/**
 * Fills the row with what is known of a list just made: no tasks, dates, priority or owner. The
 * name is the trimmed one that was sent, since the schema reads none from the answer.
 */
const newListRow = ({ id, agencyClientId }: CreatedList, name: string, folderName: string | null): OverviewListRow => ({
  ...{ id, name, folderId: agencyClientId, folderName },
  ...{ color: null, folderColor: null, startedAt: null, endsAt: null, priority: null, owner: null },
  ...{ totalTaskCount: 0, doneTaskCount: 0, activeTaskCount: 0, overdueTaskCount: 0 },
})
