/*
 * Sends one link to the platform and shows what came of it. A submit passes the local checks and
 * then calls addLink, whose answer leads to onAdded, to an error above the field, or to a question
 * that takes the field's place. Confirming the question runs the same submit on the same text, now
 * with the acknowledgement set. The parent hears through onBusy while a request runs, and can put
 * a link into the field through fillRef.
 */
import { type FormEvent, type Ref, useId, useImperativeHandle, useRef, useState } from 'react'
import { CORTEX_LINK_MAX_LENGTH } from '../../../bridge/cortex/cortex-limits'
import type { CortexPlace } from '../../../bridge/cortex/cortex-tree'
import { errorName } from '../../../bridge/error-name'
import { isRefusedRequest } from '../../../bridge/refused-request'
import { Button } from '../../shared/controls/button'
import { cx } from '../../shared/cx'
import { FIELD_CLASS } from '../../shared/fields/field-class'
import { restoreFocus } from '../../shared/focus/restore-focus'
import { CortexIcon } from '../../shared/icons/cortex-icon'
import { useSayAfterLeaving, withSubject } from '../../shared/navigation/late-notes'
import { CORTEX_COPY } from '../cortex-copy'
import { refusalWords } from '../use-cortex-change'
import { AddError } from './add-steps'

const LINK_WORDS = {
  refused: CORTEX_COPY.addRefused,
  failed: CORTEX_COPY.linkNetworkError,
  maybe: CORTEX_COPY.linkMayHaveLanded,
  notFound: CORTEX_COPY.destinationGone,
}

/** Puts a link into the field without sending it. */
export type LinkFiller = { readonly fill: (text: string) => void }

type AddLinkRowProps = {
  place: CortexPlace
  /**
   * Blocks typing, sending and both answers to the question.
   */
  disabled: boolean
  fillRef: Ref<LinkFiller>
  onBusy: (busy: boolean) => void
  onAdded: (slug: string | null) => void
  onChanged: () => void
}

/** The link field, and in its place the question that the platform asks before it imports a private link. */
export function AddLinkRow({ place, disabled, fillRef, onBusy, onAdded, onChanged }: AddLinkRowProps) {
  const id = useId()
  const fieldRef = useRef<HTMLInputElement>(null)
  const [text, setText] = useState('')
  const [sending, setSending] = useState(false)
  const [error, setError] = useState<string | null>(null)
  // Null while the field is shown. It doubles as the acknowledgement: submit sends
  // privateImportAcknowledged as true only when a question is set.
  const [question, setQuestion] = useState<string | null>(null)
  const sayAfterLeaving = useSayAfterLeaving()

  // The error was about the old text, so it goes with the first change.
  function edit(next: string) {
    setText(next)
    setError(null)
  }
  useImperativeHandle(fillRef, () => ({
    fill(link) {
      // The question is about the link that was sent. Its answer must not go out with another one.
      if (question !== null) return
      // The field's maxLength limits typing, not a value set by code, so the cut is made here.
      edit(link.slice(0, CORTEX_LINK_MAX_LENGTH))
      fieldRef.current?.focus()
    },
  }))

  // The error in the row is gone once the row unmounts, so the message is also handed on as a
  // note, with the link as its subject.
  function fail(message: string, url: string) {
    setError(message)
    sayAfterLeaving(withSubject(message, url))
  }
  async function submit(event: FormEvent) {
    event.preventDefault()
    // Enter in a read-only field can still submit a form, so the button's busy state alone
    // wouldn't stop a second request.
    if (sending || disabled) return
    const url = text.trim()
    if (url === '') return setError(CORTEX_COPY.linkRequired)
    // The comparison is case-sensitive and runs on the trimmed text, so a scheme in capitals is
    // turned down like any other scheme.
    if (!url.startsWith('https://')) return setError(CORTEX_COPY.linkHttps)
    setError(null)
    setSending(true)
    onBusy(true)
    try {
      const answer = await vemra.cortex.addLink({ place, url, privateImportAcknowledged: question !== null })
      // The tree is not reported as changed at this point. The finally block still runs on this
      // return and ends the busy state, so the question can be answered.
      if (answer.status === 'confirm') return setQuestion(answer.message)
      onChanged()
      if (answer.status === 'ok') onAdded(answer.slug)
      else fail(refusalWords(answer, LINK_WORDS), url)
    } catch (reason) {
      console.error('cortex.link_failed', { error: errorName(reason) })
      // After a thrown error the link may have landed all the same, so the change is reported here
      // too.
      onChanged()
      fail(isRefusedRequest(reason) ? LINK_WORDS.failed : LINK_WORDS.maybe, url)
    } finally {
      setSending(false)
      onBusy(false)
    }
  }

  // The text is left alone, so the field comes back with the link in it. The field isn't mounted
  // yet at this moment, which is why the focus target is passed as a function and not as an
  // element.
  function dismissQuestion() {
    setQuestion(null)
    setError(null)
    restoreFocus(() => fieldRef.current)
  }

  if (question !== null) {
    return (
      <form
        key="question"
        aria-labelledby={id}
        onSubmit={submit}
        className="grid w-full gap-2 rounded-card border border-border bg-surface p-4"
      >
        <h3 id={id} className="type-strong">
          {CORTEX_COPY.privateTitle}
        </h3>
        <p role="alert" className="text-secondary wrap-anywhere">
          {question}
        </p>
        <AddError message={error} />
        <div className="mt-1 flex justify-end gap-2">
          <Button variant="secondary" size="bar" disabled={disabled || sending} onClick={dismissQuestion}>
            {CORTEX_COPY.cancel}
          </Button>
          <Button autoFocus type="submit" size="bar" disabled={disabled} busy={sending}>
            {sending ? CORTEX_COPY.importing : CORTEX_COPY.importFile}
          </Button>
        </div>
      </form>
    )
  }
  // The form keeps the browser's own validation, so text that isn't an absolute URL is stopped
  // before submit runs. An empty field passes it, and submit answers that case.
  return (
    <form onSubmit={submit} className="grid w-full gap-2">
      <AddError message={error} />
      <div className="flex gap-2">
        <label className="relative flex min-w-0 flex-1 items-center">
          <span className="sr-only">{CORTEX_COPY.pasteLink}</span>
          <span className="pointer-events-none absolute left-3 text-secondary">
            <CortexIcon name="link" />
          </span>
          <input
            ref={fieldRef}
            type="url"
            placeholder={CORTEX_COPY.pasteLink}
            autoComplete="off"
            maxLength={CORTEX_LINK_MAX_LENGTH}
            disabled={disabled}
            readOnly={sending} // A disabled field would lose the focus.
            value={text}
            onChange={({ target }) => edit(target.value)}
            className={cx(FIELD_CLASS, 'min-h-9 w-full pl-9')}
          />
        </label>
        <Button type="submit" size="form" disabled={disabled} busy={sending}>
          {sending ? CORTEX_COPY.adding : CORTEX_COPY.add}
        </Button>
      </div>
    </form>
  )
}
