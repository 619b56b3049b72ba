/*
 * Renders the step where files are dropped or browsed for, and links are pasted, to add them to
 * one place. Files from the chooser and from a drop both pass through take into the upload batch,
 * while a dropped link is only filled into the link row and waits there to be submitted. The two
 * ways exclude each other through blocked, which joins the batch's busy flag with the link row's
 * and is also reported to the parent. A single file shows its failure at the top; from two files
 * on, a list shows the outcome of each.
 */
import { type DragEvent, useEffect, useRef, useState } from 'react'
import type { CortexPlace } from '../../../bridge/cortex/cortex-tree'
import { CORTEX_UPLOAD_ACCEPT } from '../../../bridge/cortex/cortex-upload'
import { Button } from '../../shared/controls/button'
import { cx } from '../../shared/cx'
import { FileInput } from '../../shared/fields/file-input'
import { CortexIcon } from '../../shared/icons/cortex-icon'
import { CORTEX_COPY } from '../cortex-copy'
import { AddLinkRow, type LinkFiller } from './add-link-row'
import { AddError, AddFoot } from './add-steps'
import { type UploadRow, useUploadBatch } from './use-upload-batch'

const LOGOS = ['document', 'sheet', 'image', 'video', 'slides', 'link'] as const
/**
 * An error has no short word here, because UploadRows prints that row's own message below its
 * name.
 */
const ROW_STATUS = {
  queued: CORTEX_COPY.uploadWaiting,
  uploading: CORTEX_COPY.uploading,
  done: CORTEX_COPY.uploadDone,
  error: null,
}

type AddIntakeProps = {
  place: CortexPlace
  /**
   * Called when a whole batch has landed, when a link was added, and when the person opens a
   * finished row. The slug is null when the answer gave none.
   */
  onAdded: (slug: string | null) => void
  onChanged: () => void
  onBusy: (busy: boolean) => void
  onBack: () => void
}

/** The add dialog's step for files and links. A batch and a link never run at the same time. */
export function AddIntake({ place, onAdded, onChanged, onBusy, onBack }: AddIntakeProps) {
  const batch = useUploadBatch({ place, onLanded: onAdded, onChanged })
  const [linkBusy, setLinkBusy] = useState(false)
  const [refusal, setRefusal] = useState<string | null>(null)
  const [isOver, setIsOver] = useState(false)
  const chooserRef = useRef<HTMLInputElement>(null)
  const linkRef = useRef<LinkFiller>(null)
  const blocked = batch.busy || linkBusy
  // A batch of one gets no row list, so its failure has to be shown above the drop area. With more
  // rows this is undefined and each row shows its own error.
  const onlyRow = batch.rows.length === 1 ? batch.rows[0] : undefined

  // The parent hears the first value after mounting and then each change. An onBusy with a new
  // identity on every render would be called again after every render.
  useEffect(() => onBusy(blocked), [blocked, onBusy])

  // While a link is being sent, batch.start isn't even called. A batch that starts clears an
  // earlier refusal, and an empty list leaves the message as it is.
  function take(files: readonly File[]) {
    if (files.length > 0) setRefusal(!linkBusy && batch.start(files) ? null : CORTEX_COPY.uploadBusy)
  }

  function onDragOver(event: DragEvent) {
    // Without this the browser wouldn't accept files here, and no drop event would follow.
    event.preventDefault()
    setIsOver(true)
  }
  function onDragLeave({ currentTarget, relatedTarget }: DragEvent) {
    // The event also fires when the pointer moves from the fieldset onto something inside it. The
    // related target is then still within, so the highlight stays.
    if (!(relatedTarget instanceof Node && currentTarget.contains(relatedTarget))) setIsOver(false)
  }
  function onDrop(event: DragEvent) {
    setIsOver(false)
    const files = [...event.dataTransfer.files]
    // Text dropped on the link field is left to the browser, which inserts it there. This has to
    // be settled before preventDefault, which would stop the insertion.
    const isTextForField = files.length === 0 && event.target instanceof HTMLInputElement && !blocked
    if (isTextForField) return
    event.preventDefault()
    // Files win over a link in the same drop. They go to take even while blocked, so that the
    // person sees the busy message.
    if (files.length > 0) return take(files)
    const link = droppedLink(event.dataTransfer)
    if (link !== '' && !blocked) linkRef.current?.fill(link)
  }

  return (
    <>
      <AddError message={onlyRow?.status === 'error' ? onlyRow.message : null} />
      <AddError message={refusal} />
      <fieldset
        aria-label={CORTEX_COPY.dropLabel}
        aria-disabled={blocked}
        {...{ onDragOver, onDragLeave, onDrop }}
        className={cx(
          'flex min-w-0 flex-col items-center gap-4 rounded-card border border-dashed p-6 transition-colors duration-80',
          isOver && !blocked ? 'border-accent bg-selected' : 'border-edge bg-subtle',
        )}
      >
        <div className="grid justify-items-center gap-2 text-secondary">
          <CortexIcon name="upload" size={28} />
          <p className="text-primary type-strong">{CORTEX_COPY.dropHeading}</p>
        </div>
        <Button
          autoFocus
          variant="secondary"
          size="bar"
          busy={batch.busy}
          disabled={linkBusy}
          onClick={() => chooserRef.current?.click()}
        >
          {batch.busy ? CORTEX_COPY.uploading : CORTEX_COPY.browse}
        </Button>
        <FileInput
          ref={chooserRef}
          hidden
          multiple
          accept={CORTEX_UPLOAD_ACCEPT}
          aria-label={CORTEX_COPY.chooseFiles}
          disabled={blocked}
          onFiles={take}
        />
        <AddLinkRow
          place={place}
          disabled={batch.busy}
          fillRef={linkRef}
          onBusy={setLinkBusy}
          onAdded={onAdded}
          onChanged={onChanged}
        />
        <AcceptedTypes />
      </fieldset>
      {batch.rows.length > 1 && <UploadRows rows={batch.rows} onOpen={onAdded} />}
      {batch.notice && <p className="text-center text-muted type-caption">{batch.notice}</p>}
      <AddFoot busy={blocked} onBack={onBack} />
    </>
  )
}

/** The first entry of the drop's URI list that isn't a comment, else its plain text. */
function droppedLink(data: DataTransfer): string {
  // Lines of a URI list end in CR LF, so the trim also removes the carriage return that split
  // leaves behind. A comment, a blank line and two addresses give the first address. A format that
  // the drop lacks reads as an empty string.
  const lines = data.getData('text/uri-list').split('\n')
  const entry = lines.map((line) => line.trim()).find((line) => line !== '' && !line.startsWith('#'))
  return entry ?? data.getData('text/plain').trim()
}

function AcceptedTypes() {
  return (
    <div
      role="img"
      // biome-ignore lint/a11y/noNoninteractiveTabindex: the keyboard must reach its tooltip.
      tabIndex={0}
      aria-label={CORTEX_COPY.acceptedTypesLabel}
      aria-description={CORTEX_COPY.acceptedTypes}
      data-tip={CORTEX_COPY.acceptedTypes}
      className="flex gap-3 rounded-control text-muted"
    >
      {LOGOS.map((name) => (
        <CortexIcon key={name} name={name} size={18} />
      ))}
    </div>
  )
}

/**
 * A failed row stays in the total but doesn't count as done: one done, one failed and one
 * uploading give 1 and 3. The atomic status makes a screen reader speak the whole summary when the
 * count changes.
 */
function UploadRows({ rows, onOpen }: { rows: readonly UploadRow[]; onOpen: (slug: string) => void }) {
  const doneCount = rows.filter(({ status }) => status === 'done').length
  return (
    <div>
      <p role="status" aria-atomic className="mb-1 text-secondary tabular-nums type-caption">
        {CORTEX_COPY.uploadSummary(doneCount, rows.length)}
      </p>
      <ul className="divide-y divide-border">
        {rows.map((row) => {
          // A finished upload can have a null slug, and its row then gets no button.
          const slug = row.status === 'done' ? row.slug : null
          return (
            <li key={row.id} className="py-1.5">
              <div className="flex min-h-6 items-center gap-3">
                <span dir="auto" data-tip-cut className="flex-1 truncate text-left">
                  {row.name}
                </span>
                <span className="text-muted type-caption">{ROW_STATUS[row.status]}</span>
                {slug && (
                  <Button variant="link" aria-label={CORTEX_COPY.viewFile(row.name)} onClick={() => onOpen(slug)}>
                    {CORTEX_COPY.viewDocument}
                  </Button>
                )}
              </div>
              {row.status === 'error' && <p className="text-destructive type-caption">{row.message}</p>}
            </li>
          )
        })}
      </ul>
    </div>
  )
}
