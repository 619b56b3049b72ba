/*
 * Shows a document's department as a button that turns into a text field, and saves what was typed
 * there. The value on show is kept locally, so a save appears at once, and gives way when a read
 * brings a different category. The field closes after a save whether or not it worked; a failure
 * then stands beside the button until the field is opened again.
 */
import { useEffect, useRef, useState } from 'react'
import { CORTEX_CATEGORY_MAX_LENGTH } from '../../../../bridge/cortex/cortex-limits'
import { cx } from '../../../shared/cx'
import { FormError } from '../../../shared/fields/form-error'
import { InlineField } from '../../../shared/fields/inline-field'
import { restoreFocus } from '../../../shared/focus/restore-focus'
import { CortexIcon } from '../../../shared/icons/cortex-icon'
import { failureOf, useCortexChange } from '../../use-cortex-change'
import { DOCUMENT_COPY as COPY } from '../document-copy'

const WORDS = { refused: COPY.departmentRefused, failed: COPY.departmentFailed, maybe: COPY.departmentMaybe }

type Props = {
  slug: string
  documentId: string
  title: string
  /** As last read. The chip's own saves show before the next read has them. */
  category: string | null
  onSaved: (category: string) => void
}

export function DepartmentChip({ slug, documentId, title, category, onSaved }: Props) {
  const buttonRef = useRef<HTMLButtonElement>(null)
  // An empty string stands for no department, so null and '' count as the same value in the
  // comparisons below.
  const [saved, setSaved] = useState(category ?? '')
  const [isOpen, setOpen] = useState(false)
  const { state, run, reset } = useCortexChange('department', title)
  const failure = failureOf(state)

  // Compares the prop with its own last value, not with `saved`. After saving "Legal" over "Sales"
  // the prop is still "Sales", equal to `lastRead`, so the chip keeps "Legal". `lastRead` must be
  // set in this branch, or rendering would repeat without end.
  const [lastRead, setLastRead] = useState(category)
  if (category !== lastRead) {
    setLastRead(category)
    setSaved(category ?? '')
  }

  // A frame later: a field that was left by Tab or a click has passed the focus on by then.
  useEffect(() => {
    // The work sits in the cleanup, so it runs when the field closes. The ref is read inside the
    // later frame, when the button has been mounted again.
    if (!isOpen) return undefined
    return () => void requestAnimationFrame(() => restoreFocus(() => buttonRef.current))
  }, [isOpen])

  const close = () => setOpen(false)
  async function save(value: string) {
    const send = () => vemra.cortex.setCategory({ slug, documentId, category: value })
    // An unchanged value sends nothing and just closes the field.
    if (value !== saved) {
      await run(
        send,
        WORDS,
        () => {
          setSaved(value)
          onSaved(value)
        },
        async () => {
          // Checks by reading back whether the value was stored. A cleared department may come
          // back as null, hence the `?? ''`; a failed read or another value gives null, which
          // confirms nothing.
          const read = await vemra.cortex.document(slug)
          if (read.status !== 'ok' || (read.document.category ?? '') !== value) return null
          return { status: 'ok', updatedAt: read.document.updatedAt } as const
        },
      )
    }
    close()
  }

  return (
    <div className="flex min-h-7 min-w-0 items-center gap-2 ps-2 text-muted">
      <CortexIcon name="tag" size={14} />
      {isOpen ? (
        <InlineField
          aria-label={COPY.department}
          placeholder={COPY.departmentEmpty}
          defaultValue={saved}
          maxLength={CORTEX_CATEGORY_MAX_LENGTH}
          readOnly={state.status === 'busy'}
          onSave={(value) => void save(value)}
          onCancel={close}
          className="ms-2.5 h-7 w-56 px-1!"
        />
      ) : (
        <button
          ref={buttonRef}
          type="button"
          aria-label={saved ? COPY.departmentEdit(saved) : COPY.departmentEmpty}
          data-tip={COPY.departmentTitle}
          onClick={() => {
            // Clears the failure of the last attempt, which would otherwise stay beside the new
            // field.
            reset()
            setOpen(true)
          }}
          className={cx(
            'ms-2 min-h-7 truncate rounded-control px-1.5 transition-colors duration-80 hover:bg-hover hover:text-primary any-pointer-coarse:min-h-11',
            saved && 'text-secondary',
          )}
        >
          {saved || COPY.departmentEmpty}
        </button>
      )}
      {failure && <FormError>{failure}</FormError>}
    </div>
  )
}
