/*
 * Holds the form for a new or an existing tag, from the first draft to the answer of the save.
 * `submit` checks the draft, sends it and, if the answer is lost, reads the tags to see whether
 * the save arrived; `afterSave` then turns the result into either an end, which goes to `onDone`,
 * or problems, which keep the form open with the draft intact. Draft and problems are set up at
 * mount only, so the form has to be mounted afresh for each target.
 */
import { type ChangeEvent, type FormEvent, useId, useRef, useState } from 'react'
import { TAG_DESCRIPTION_MAX, TAG_NAME_MAX } from '../../../bridge/calls/call-limits'
import type { CallTag } from '../../../bridge/calls/call-tags'
import { Button } from '../../shared/controls/button'
import { cx } from '../../shared/cx'
import { FIELD_CLASS } from '../../shared/fields/field-class'
import { FormError } from '../../shared/fields/form-error'
import { TickBox } from '../../shared/fields/tick-box'
import { useSayAfterLeaving, withSubject } from '../../shared/navigation/late-notes'
import { DialogContent } from '../../shared/overlays/dialog-content'
import { ModalDialog } from '../../shared/overlays/modal-dialog'
import { type Rejected, settle, unanswered } from '../../shared/writes/settle'
import { TAG_FORM_COPY, TAGS_COPY, tagFormCount, tagFormTooLong } from './tags-copy'

/**
 * A new tag may start with a name, such as one asked for in the filter panel; an empty string
 * starts a blank form.
 */
export type TagFormTarget =
  { readonly kind: 'new'; readonly name: string } | { readonly kind: 'edit'; readonly tag: CallTag }
/**
 * 'gone' comes only from an edit whose tag no longer exists, and 'workspace-lost' from a forbidden
 * answer. Each end except 'cancelled' makes the tab read again.
 */
export type TagFormEnd = 'cancelled' | 'created' | 'created-older' | 'edited' | 'gone' | 'workspace-lost'

type Draft = { readonly name: string; readonly description: string; readonly alsoLookAtOlderCalls: boolean }
/**
 * `name` and `description` show under their fields, `message` at the foot of the form. An object
 * without any of them means that nothing is wrong.
 */
type Problems = { readonly name?: string; readonly description?: string; readonly message?: string }
type TagFormDialogProps = {
  readonly target: TagFormTarget
  readonly onDone: (end: TagFormEnd) => void
  readonly returnFocus: (opener: HTMLElement | null) => void
}

/** The counter shows from this share of the limit on. */
const COUNT_SHOWS_FROM = 0.8
/**
 * With a limit of 50, the counter appears at 40 characters.
 */
const tagCountShows = (length: number, max: number) => length >= max * COUNT_SHOWS_FROM
/**
 * Counts code points of the trimmed text, not UTF-16 units: "ab" followed by a simple emoji and a
 * space counts as 3, where `length` would give 5.
 */
const tagLength = (text: string) => [...text.trim()].length

/** Creates or edits a tag. Render it only while it is open. */
export function TagFormDialog({ target, onDone, returnFocus }: TagFormDialogProps) {
  const id = useId()
  const isNew = target.kind === 'new'
  const [draft, setDraft] = useState<Draft>({
    name: isNew ? target.name : target.tag.name,
    description: isNew ? '' : (target.tag.description ?? ''),
    alsoLookAtOlderCalls: false,
  })
  const [problems, setProblems] = useState<Problems>({})
  const [busy, setBusy] = useState(false)
  // A ref changes at once, while `busy` waits for a render, so a second submit in between is still
  // stopped.
  const isSending = useRef(false)
  /** The tag may have been saved, which the list shows once it is read again. */
  const mayBeSaved = useRef(false)
  const sayAfterLeaving = useSayAfterLeaving()
  const saved = isNew ? 'created' : 'edited'
  // After a lost answer, closing counts as saved even if the person gives up, because only then
  // does the tab read again and show what the server really holds.
  const cancel = () => onDone(mayBeSaved.current ? saved : 'cancelled')

  async function submit(event: FormEvent) {
    event.preventDefault()
    if (isSending.current) return
    // Setting the result also clears the problems of the previous attempt, including a message
    // from the server.
    const found = validateTagDraft(draft)
    setProblems(found)
    if (found.name || found.description) return
    isSending.current = true
    setBusy(true)
    // From here on `draft` is the one that was submitted. Typing during the wait changes the state
    // but not this closure, so the check and the outcome match what was sent.
    const answer = await settle('call_tags.save_failed', send(target, draft))
    // Runs only after a lost answer. A stored tag with the same texts turns it into a success,
    // which spares the person a second try that would end in a duplicate name.
    const isThere = unanswered(answer) && (await isStored(target, draft))
    const outcome = afterSave(isThere ? { status: 'ok' } : answer, target, draft)
    // Stays true once set. If the first try is lost and the second is refused, cancelling still
    // leads to a new read.
    mayBeSaved.current ||= unanswered(answer)
    isSending.current = false
    setBusy(false)
    // A string is an end, an object is a set of problems.
    if (typeof outcome === 'string') return onDone(outcome)
    setProblems(outcome)
    const problem = outcome.message ?? outcome.name ?? outcome.description
    // Only one problem is passed on, the general message before those of the fields, with the
    // tag's name as its subject.
    if (problem) sayAfterLeaving(withSubject(problem, draft.name.trim()))
  }

  return (
    <ModalDialog open busy={busy} labelledBy={id} onRequestClose={cancel} returnFocus={returnFocus}>
      <form onSubmit={submit}>
        <DialogContent
          isForm
          titleId={id}
          title={isNew ? TAG_FORM_COPY.newTitle : TAG_FORM_COPY.editTitle}
          actions={
            <>
              <Button variant="secondary" size="bar" disabled={busy} onClick={cancel}>
                {TAG_FORM_COPY.cancel}
              </Button>
              <Button type="submit" size="bar" busy={busy}>
                {isNew ? TAG_FORM_COPY.create : TAG_FORM_COPY.save}
              </Button>
            </>
          }
        >
          <TagTextField
            label={TAG_FORM_COPY.nameLabel}
            value={draft.name}
            onChange={(name) => setDraft({ ...draft, name })}
            max={TAG_NAME_MAX}
            error={problems.name}
          />
          <TagTextField
            multiline
            label={TAG_FORM_COPY.descriptionLabel}
            help={TAG_FORM_COPY.descriptionHelp}
            value={draft.description}
            onChange={(description) => setDraft({ ...draft, description })}
            max={TAG_DESCRIPTION_MAX}
            error={problems.description}
          />
          {isNew && (
            <div>
              <TickBox
                aria-describedby={`${id}-older`}
                checked={draft.alsoLookAtOlderCalls}
                onChange={(alsoLookAtOlderCalls) => setDraft({ ...draft, alsoLookAtOlderCalls })}
              >
                {TAG_FORM_COPY.olderLabel}
              </TickBox>
              <p id={`${id}-older`} className="pl-6 text-muted type-caption">
                {TAG_FORM_COPY.olderHelp}
              </p>
            </div>
          )}
          {problems.message && <FormError>{problems.message}</FormError>}
        </DialogContent>
      </form>
    </ModalDialog>
  )
}

/**
 * Both texts are required. Spaces alone count as empty, and a text of exactly the maximum length
 * passes.
 */
function validateTagDraft({ name, description }: Draft): Problems {
  function problemOf(text: string, max: number, required: string) {
    if (tagLength(text) === 0) return required
    return tagLength(text) > max ? tagFormTooLong(max) : undefined
  }
  return {
    name: problemOf(name, TAG_NAME_MAX, TAG_FORM_COPY.nameRequired),
    description: problemOf(description, TAG_DESCRIPTION_MAX, TAG_FORM_COPY.descriptionRequired),
  }
}

/**
 * Sends trimmed texts, matching how the lengths were counted. In `create` they are spread after
 * the draft to replace its untrimmed ones, while the tick for older calls goes along; an update
 * leaves that tick out.
 */
function send(target: TagFormTarget, draft: Draft) {
  const texts = { name: draft.name.trim(), description: draft.description.trim() }
  return target.kind === 'edit'
    ? vemra.callTags.update({ ...texts, tagId: target.tag.id })
    : vemra.callTags.create({ ...draft, ...texts })
}

/** After a save whose answer was lost. */
async function isStored(target: TagFormTarget, { name, description }: Draft): Promise<boolean> {
  // A failed read counts as not stored, so the form stays open and says that the tag may have been
  // saved.
  const read = await settle('call_tags.not_read_again', vemra.callTags.list())
  const tags = read.status === 'ok' ? read.tags : []
  // An edit must match by id as well as by texts, or another tag could pass for it. A new tag has
  // no known id, so its texts decide. A missing description compares as an empty one.
  return tags.some(
    (tag) =>
      (target.kind === 'new' || tag.id === target.tag.id) &&
      tag.name === name.trim() &&
      (tag.description ?? '') === description.trim(),
  )
}

/** Either ends the form, or keeps it open with problems. */
function afterSave(
  answer: Awaited<ReturnType<typeof send>> | Rejected,
  target: TagFormTarget,
  draft: Draft,
): TagFormEnd | Problems {
  const isEdit = target.kind === 'edit'
  if (answer.status === 'ok' && isEdit) return 'edited'
  // The tick only changes which end is reported; the wish itself already went out with the create
  // request.
  if (answer.status === 'ok') return draft.alsoLookAtOlderCalls ? 'created-older' : 'created'
  if (answer.status === 'forbidden') return 'workspace-lost'
  // Only an edit can lose its tag. For a new one this status falls through to the general failure.
  if (answer.status === 'not-found' && isEdit) return 'gone'
  if (answer.status === 'duplicate-name') return { name: TAG_FORM_COPY.nameTaken }
  // Both fields may be marked at once. An 'invalid' answer that names neither field falls through
  // to the general message, so the form never stays open without a reason.
  if (answer.status === 'invalid' && (answer.name || answer.description)) {
    return {
      name: answer.name ? tagFormTooLong(TAG_NAME_MAX) : undefined,
      description: answer.description ? tagFormTooLong(TAG_DESCRIPTION_MAX) : undefined,
    }
  }
  // Has to come before the last line, which would claim that the save failed although its result
  // is unknown.
  if (unanswered(answer)) return { message: TAGS_COPY.mayHaveSaved }
  return { message: answer.status === 'refused' ? TAGS_COPY.forbidden : TAGS_COPY.saveFailed }
}

type TagTextFieldProps = {
  readonly label: string
  readonly value: string
  readonly onChange: (value: string) => void
  readonly max: number
  readonly error: string | undefined
  readonly help?: string
  readonly multiline?: boolean
}

/** Takes text of any length: the counter and the check report the excess. */
function TagTextField({ label, value, onChange, max, error, help, multiline }: TagTextFieldProps) {
  const id = useId()
  // The same measure as in `validateTagDraft`, so the counter turns red exactly when a submit
  // would be refused for length.
  const length = tagLength(value)
  const showsCount = tagCountShows(length, max)
  // Shared by the input and the textarea. `aria-describedby` names only the parts that are
  // rendered: a short text with help and an error refers to those two and not to the counter, and
  // with none of them the attribute is dropped.
  const field = {
    id,
    value,
    onChange: (event: ChangeEvent<HTMLInputElement | HTMLTextAreaElement>) => onChange(event.target.value),
    'aria-invalid': error !== undefined,
    'aria-describedby': cx(help && `${id}-help`, showsCount && `${id}-count`, error && `${id}-error`) || undefined,
    className: cx(FIELD_CLASS, 'min-h-9 w-full resize-none'),
  }
  return (
    <div className="grid gap-1.5">
      <div className="flex items-baseline justify-between">
        <label htmlFor={id} className="type-strong">
          {label}
        </label>
        {showsCount && (
          <span
            id={`${id}-count`}
            className={cx('tabular-nums type-caption', length > max ? 'text-destructive' : 'text-muted')}
          >
            {tagFormCount(length, max)}
          </span>
        )}
      </div>
      {multiline ? (
        <textarea rows={4} {...field} />
      ) : (
        <input data-autofocus type="text" autoComplete="off" {...field} />
      )}
      {help && (
        <p id={`${id}-help`} className="text-muted type-caption">
          {help}
        </p>
      )}
      {error && (
        <p id={`${id}-error`} role="alert" className="text-destructive type-caption">
          {error}
        </p>
      )}
    </div>
  )
}
