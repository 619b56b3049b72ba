/*
 * Shows the forms that collect into one list and starts new ones from there. The forms are read as
 * a whole, narrowed to the list by id, and drawn as rows that open a form or copy its public link.
 * Picking a template closes the dialog first and then posts the form. A success moves on to the
 * new form or offers it in a toast, and a failure ends in a toast worded by whether the form may
 * already exist.
 */
import { ExternalLink, Link as LinkGlyph, Plus } from 'lucide-react'
import { type ReactNode, useRef, useState } from 'react'
import { z } from 'zod'
import { counted } from '../../../bridge/counted'
import { readableList } from '../../../bridge/readable-list'
import { IconButton } from '../../../renderer/shared/controls/icon-button'
import { cx } from '../../../renderer/shared/cx'
import { watchPerson } from '../../../renderer/shared/navigation/watch-person'
import { beginWork } from '../../../renderer/shared/unsent/begin-work'
import { webOrigin } from '../../../renderer/shared/web-origin'
import { writeToClipboard } from '../../../renderer/shared/write-to-clipboard'
import { FoundationButton } from '../../kit/controls/foundation-button'
import { useToast } from '../../kit/overlays/toasts'
import { mayHaveLanded, reportFailure } from '../../runtime/failures/describe-failure'
import { mayBeDone } from '../../runtime/failures/describe-write-outcome'
import { RequestFailure } from '../../runtime/failures/request-failure'
import { Link } from '../../runtime/navigation/link'
import { useRouter } from '../../runtime/navigation/use-router'
import { useAsync } from '../../runtime/query/use-async'
import { changeOk, requestOk } from '../../runtime/relay/request-ok'
import { newFormOf } from './form-templates'
import { NewFormModal } from './new-form-modal'

const CREATED = 'Form created'
const OPEN = 'Open'
/**
 * Shown only when the write can't have been done, because it invites a plain retry.
 */
const CREATE_FAILED = 'Could not create the form — try again'
const CREATE_UNCONFIRMED =
  "We couldn't reach Vemra, so the form may or may not have been created. Check the list before trying again."
const CREATE_UNREADABLE =
  "The form was probably created, but we couldn't confirm it. Check the list before trying again."

/**
 * A missing or malformed count reads as 0 and a malformed token as null, so neither spoils the
 * entry. The id, name, status and location have no such fallback.
 */
const formSummary = z.object({
  id: z.string(),
  name: z.string(),
  /** "published" while it takes responses. Anything else is a draft. */
  status: z.string(),
  responsesCount: z.number().catch(0),
  /** Of its public link. */
  publicToken: z.string().nullable().catch(null),
  location: z.object({ listId: z.string() }),
})
const formsSchema = z.object({ forms: readableList(formSummary) })
/**
 * Only the id matters here, since it makes the address of the new form.
 */
const createdSchema = z.object({ form: z.object({ id: z.string() }) })

type FormSummary = Readonly<z.infer<typeof formSummary>>
type ListProps = { readonly listId: string; readonly listName: string }

/** The forms whose submissions become tasks of one list. */
export function ListFormsView({ listId, listName }: ListProps) {
  const [isPicking, setPicking] = useState(false)
  const { data: forms, error } = useAsync(() => readForms(listId))
  const createForm = useCreateForm(listId)
  const openDialog = () => setPicking(true)

  return (
    <div className="mx-auto grid max-w-240 gap-6 px-4 py-6 sm:px-8">
      <div className="flex flex-wrap items-start gap-4">
        <div className="min-w-60 flex-1">
          <h2 className="type-heading">Forms</h2>
          <p className="text-secondary wrap-anywhere">Forms that collect submissions into {listName}.</p>
        </div>
        <FoundationButton tone="primary" aria-haspopup="dialog" onClick={openDialog}>
          <Plus aria-hidden strokeWidth={1.5} className="size-4" />
          New form
        </FoundationButton>
      </div>
      <Forms forms={forms} failed={error !== null} onCreate={openDialog} />
      {isPicking && (
        <NewFormModal
          preselectedList={{ id: listId, name: listName }}
          onClose={() => setPicking(false)}
          onCreate={(templateKey) => {
            // The dialog goes before the request is sent, so the outcome is told by navigation or
            // a toast and never inside the dialog. The list is already fixed by the hook, which is
            // why only the template key is passed on.
            setPicking(false)
            void createForm(templateKey)
          }}
        />
      )}
    </div>
  )
}

type FormsProps = { readonly forms: readonly FormSummary[] | null; readonly failed: boolean; onCreate: () => void }

function Forms({ forms, failed, onCreate }: FormsProps) {
  const copyLink = useCopyPublicLink()
  // The order of these checks matters. A failure takes over only when there are no forms to show,
  // so forms that are already here stay on screen. Null without a failure means loading, while an
  // empty array means the read worked and this list has no forms.
  if (!forms && failed) return <p role="alert">Couldn't load forms for this list.</p>
  if (!forms) {
    return (
      <p role="status" className="text-muted">
        Loading forms…
      </p>
    )
  }
  if (forms.length === 0) return <EmptyForms onCreate={onCreate} />
  return (
    <ul className="grid divide-y divide-divider rounded-card border border-border">
      {forms.map((form) => (
        <FormRow key={form.id} form={form} onCopyLink={copyLink} />
      ))}
    </ul>
  )
}

function EmptyForms({ onCreate }: { readonly onCreate: () => void }) {
  return (
    <div className="grid justify-items-center gap-5 rounded-card border border-border px-5 py-16 text-center">
      <p className="max-w-96 text-balance text-secondary">
        No forms yet for this list. Create one to collect submissions as tasks here.
      </p>
      <FoundationButton aria-haspopup="dialog" onClick={onCreate}>
        <Plus aria-hidden strokeWidth={1.5} className="size-4" />
        New form for this list
      </FoundationButton>
    </div>
  )
}

type FormRowProps = { readonly form: FormSummary; readonly onCopyLink: (token: string) => void }

function FormRow({ form, onCopyLink }: FormRowProps) {
  const { id, name, status, responsesCount, publicToken } = form
  // The comparison is exact. A draft that already has 3 responses shows the draft text and not the
  // count.
  const isPublished = status === 'published'
  // The wide link and the icon link of a row both lead here.
  const href = `/forms/${id}`
  return (
    <li className="flex items-center gap-1 px-2 py-1.5 hover:bg-hover">
      <Link
        href={href}
        className="flex min-h-11 min-w-0 flex-1 items-center gap-3 rounded-control px-2 -outline-offset-2"
      >
        <span aria-hidden className={cx('size-2 shrink-0 rounded-full', isPublished ? 'bg-success' : 'bg-edge')} />
        <span className="grid min-w-0">
          <span dir="auto" data-tip-cut className="truncate type-strong">
            {name}
          </span>
          <span className="text-secondary type-caption">
            {isPublished ? counted(responsesCount, 'response') : 'Draft — not accepting responses'}
          </span>
        </span>
      </Link>
      <Link
        href={href}
        aria-label={`Open ${name}`}
        data-tip={`Open ${name}`}
        className="grid size-8 shrink-0 place-items-center rounded-control text-secondary hover:bg-hover hover:text-primary any-pointer-coarse:size-11"
      >
        <ExternalLink aria-hidden strokeWidth={1.5} className="size-4" />
      </Link>
      <RowButton
        label={publicToken ? `Copy public link for ${name}` : `${name} has no public link yet`}
        onClick={publicToken ? () => onCopyLink(publicToken) : null}
      >
        <LinkGlyph aria-hidden strokeWidth={1.5} className="size-4" />
      </RowButton>
    </li>
  )
}

type RowButtonProps = { readonly label: string; readonly onClick: (() => void) | null; readonly children: ReactNode }

/** Disabled without an action. Its name says why. */
function RowButton({ label, onClick, children }: RowButtonProps) {
  // The label doubles as the reason for being disabled, so a row without a token explains itself.
  // Null becomes undefined, which leaves the button without a handler.
  return (
    <IconButton label={label} disabledReason={onClick ? null : label} onClick={onClick ?? undefined}>
      {children}
    </IconButton>
  )
}

async function readForms(listId: string): Promise<readonly FormSummary[]> {
  // The request doesn't name the list, so the answer is narrowed here by location. A body without
  // the expected outer shape throws, and the rejected read then reaches the view as its error.
  const response = await requestOk('GET', '/api/forms')
  return formsSchema.parse(await response.json()).forms.filter(({ location }) => location.listId === listId)
}

/** One at a time: a second choice while the first form is on its way makes no second form. */
function useCreateForm(listId: string) {
  const router = useRouter()
  const { showToast } = useToast()
  // A ref changes at once, without waiting for a render, so a second call in the same tick already
  // sees it. State would still hold the old value there.
  const isCreating = useRef(false)

  return async (templateKey: string) => {
    // The second choice is dropped silently. It is neither queued nor reported.
    if (isCreating.current) return
    isCreating.current = true
    // Started before the request, so that the whole wait for the answer is covered when the result
    // is read below.
    const hasGoneOn = watchPerson()
    try {
      const response = await changeOk('POST', '/api/forms', beginWork().workspaceId, newFormOf(templateKey, listId))
      // A body that isn't JSON becomes null, and null doesn't fit the schema. Broken JSON and a
      // wrong shape therefore both arrive here as undefined, without a parse error of their own.
      const created = createdSchema.safeParse(await response.json().catch(() => null)).data
      // The request was accepted but its answer names no form to open. Throwing with the status of
      // the answer leads into the catch below, where the wording is chosen.
      if (!created) throw new RequestFailure(response.status, null)
      const open = () => router.push(`/forms/${created.form.id}`)
      // It opens in the browser, in front of whatever the person is typing.
      if (hasGoneOn()) showToast({ message: CREATED, tone: 'success', action: { label: OPEN, onClick: open } })
      else open()
    } catch (error) {
      // The failure is both reported and shown, because the dialog is closed by now and nothing
      // else would tell the person.
      reportFailure(error, { context: 'forms.create' })
      showToast({ message: createFailure(error), tone: 'error' })
    } finally {
      // Runs after success and failure alike. Without it, one failed attempt would block every
      // later one for as long as this component stays mounted.
      isCreating.current = false
    }
  }
}

function createFailure(error: unknown): string {
  // Only a write that can't have been done gets the message to try again. Otherwise a blind retry
  // could make a second form, so both other messages send the person to the list first: one for an
  // answer that never came, one for an answer that couldn't be used.
  if (!mayBeDone(error)) return CREATE_FAILED
  return mayHaveLanded(error) ? CREATE_UNCONFIRMED : CREATE_UNREADABLE
}

function useCopyPublicLink() {
  const { showToast } = useToast()
  return async (token: string) => {
    try {
      // The public address uses the token and not the form's id: token "abc" gives the path
      // /f/abc, while the rows link to /forms/ and the id. The success toast waits for the
      // clipboard, so a refused write shows only the error.
      await writeToClipboard(`${webOrigin()}/f/${token}`)
      showToast({ message: 'Public link copied', tone: 'success' })
    } catch {
      showToast({ message: "Couldn't copy link", tone: 'error' })
    }
  }
}
