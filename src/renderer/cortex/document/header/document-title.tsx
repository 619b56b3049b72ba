/*
 * Shows a document's title as a heading, or as a field while it is being renamed. The caller
 * decides which through `renaming` and owns the write; this component tells it through `onDone`
 * when the field can close. A failed rename keeps the field open with its message.
 */
import { useId } from 'react'
import { CORTEX_TITLE_MAX_LENGTH } from '../../../../bridge/cortex/cortex-limits'
import { InlineField } from '../../../shared/fields/inline-field'
import { PageTitle } from '../../library/page-head'
import { failureOf } from '../../use-cortex-change'
import { DOCUMENT_COPY } from '../document-copy'
import type { useRenameDocument } from '../use-document-writes'

type Props = {
  title: string
  renaming: boolean
  rename: ReturnType<typeof useRenameDocument>
  onDone: () => void
}

export function DocumentTitle({ title, renaming, rename, onDone }: Props) {
  // Called before the early return, because hooks must run in the same order on each render.
  const failureId = useId()
  if (!renaming) return <PageTitle>{title}</PageTitle>
  const busy = rename.state.status === 'busy'
  const failure = failureOf(rename.state)

  // The reset keeps an old failure from showing up when the field is next opened.
  function cancel() {
    rename.reset()
    onDone()
  }
  async function save(name: string) {
    // An empty or unchanged name counts as giving up: with the title "Plan", both "" and "Plan"
    // close the field without a write. Otherwise a falsy result from `rename` leaves it open.
    if (name === '' || name === title) cancel()
    else if (await rename.rename(name)) onDone()
  }

  return (
    <>
      <h1 className="min-w-48 flex-1">
        <InlineField
          aria-label={DOCUMENT_COPY.nameLabel}
          {...(failure && { 'aria-invalid': true, 'aria-describedby': failureId })}
          defaultValue={title}
          maxLength={CORTEX_TITLE_MAX_LENGTH}
          readOnly={busy}
          onSave={(name) => void save(name)}
          onCancel={cancel}
          className="type-page! h-8 w-full px-1!"
        />
      </h1>
      <p role="status" className="text-muted type-caption empty:sr-only">
        {busy && DOCUMENT_COPY.renameSaving}
      </p>
      {failure && (
        <p id={failureId} role="alert" className="order-last w-full ps-11 text-destructive">
          {failure}
        </p>
      )}
    </>
  )
}
