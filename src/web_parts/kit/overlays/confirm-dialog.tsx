/*
 * Lets any component below the provider ask a yes-or-no question and await the answer as a
 * boolean. `confirm` stores the question in state, which shows the dialog, and keeps the promise's
 * `resolve` in a ref; a button, Enter in the text field or a request to close then settles it.
 * There is one question at a time: a new one first answers the old one with false. Every promise
 * handed out is settled at the latest when the provider unmounts, so callers don't wait forever.
 */
import { createContext, type ReactNode, useCallback, useContext, useEffect, useId, useRef, useState } from 'react'
import { Button } from '../../../renderer/shared/controls/button'
import { cx } from '../../../renderer/shared/cx'
import { FIELD_CLASS } from '../../../renderer/shared/fields/field-class'
import { DialogContent } from '../../../renderer/shared/overlays/dialog-content'
import { ModalDialog } from '../../../renderer/shared/overlays/modal-dialog'
import { OverlayLayer } from '../../../renderer/shared/overlays/overlay-layer'
import { WebPortalFrame } from './web-portal-frame'

const CONFIRM_COPY = { confirm: 'Confirm', cancel: 'Cancel', type: 'Type', toConfirm: 'to confirm' }

export interface ConfirmOptions {
  readonly title: ReactNode
  readonly description?: ReactNode
  readonly confirmLabel?: string
  readonly cancelLabel?: string
  readonly tone?: 'danger'
  /** What the person must type before they can confirm. */
  readonly requireTypedText?: string
  /**
   * Replaces only the visible prompt. The field's `aria-label` is still built from
   * `requireTypedText`.
   */
  readonly requireTypedLabel?: ReactNode
}

/** Resolves false when the question is cancelled, replaced by another or unmounted. It never rejects. */
export type Confirm = (options: ConfirmOptions) => Promise<boolean>

// Where nobody can be asked, nothing is confirmed.
const ConfirmContext = createContext<Confirm>(async () => false)

/**
 * The returned function keeps its identity while the provider is mounted, so it can stand in
 * effect dependencies.
 */
export function useConfirm(): Confirm {
  return useContext(ConfirmContext)
}

export function ConfirmDialogProvider({ children }: { readonly children: ReactNode }) {
  const [pending, setPending] = useState<{ id: number; options: ConfirmOptions } | null>(null)
  // Resolves the newest promise. It isn't cleared after an answer, because resolving a settled
  // promise again does nothing.
  const settle = useRef<(confirmed: boolean) => void>(undefined)
  const isUnmounted = useRef(false)

  const confirm = useCallback<Confirm>(async (options) => {
    // After the unmount no dialog could appear and no cleanup would run again, so a new promise
    // would stay open.
    if (isUnmounted.current) return false
    // Must come before the new `resolve` is stored, or the replaced question's caller would never
    // get an answer.
    settle.current?.(false)
    // A question that replaces number 1 gets number 2. After an answer the state is null and
    // counting starts at 1 again, which is fine because the dialog has been unmounted in between.
    setPending((replaced) => ({ id: (replaced?.id ?? 0) + 1, options }))
    return new Promise((resolve) => {
      settle.current = resolve
    })
  }, [])
  useEffect(() => {
    // Strict Mode runs the cleanup and then the effect again on mount. Without this reset every
    // later question would be refused.
    isUnmounted.current = false
    return () => {
      isUnmounted.current = true
      settle.current?.(false)
    }
  }, [])

  // The caller's code after `await` runs in a later microtask, so the dialog's removal has already
  // been requested by then.
  const answer = (confirmed: boolean) => {
    settle.current?.(confirmed)
    setPending(null)
  }
  return (
    <ConfirmContext value={confirm}>
      {children}
      {pending && <ConfirmDialogView questionId={pending.id} options={pending.options} onAnswer={answer} />}
    </ConfirmContext>
  )
}

interface QuestionProps {
  readonly options: ConfirmOptions
  readonly onAnswer: (confirmed: boolean) => void
}

/** A replaced question keeps the dialog, which remembers where the focus came from. */
function ConfirmDialogView({ questionId, options, onAnswer }: QuestionProps & { readonly questionId: number }) {
  const id = useId()
  // The id is the key of `Question` alone. A replacing question therefore starts with an empty
  // field, while the modal around it stays mounted.
  return (
    <OverlayLayer>
      <WebPortalFrame>
        <ModalDialog
          open
          closeOnBackdrop
          labelledBy={`${id}-title`}
          describedBy={options.description ? `${id}-text` : undefined}
          onRequestClose={() => onAnswer(false)}
        >
          <Question key={questionId} id={id} options={options} onAnswer={onAnswer} />
        </ModalDialog>
      </WebPortalFrame>
    </OverlayLayer>
  )
}

/**
 * The title and text ids must match those that `ConfirmDialogView` gives the modal, or the dialog
 * loses its accessible name and description.
 */
function Question({ id, options, onAnswer }: QuestionProps & { readonly id: string }) {
  const { confirmLabel = CONFIRM_COPY.confirm, cancelLabel = CONFIRM_COPY.cancel, requireTypedText } = options
  const [typed, setTyped] = useState('')
  // Only the typed text is trimmed, and case counts: for `DELETE`, ` DELETE ` is enough but
  // `delete` isn't. The required text must therefore have no spaces around it.
  const isMet = !requireTypedText || typed.trim() === requireTypedText
  // The first is for a dialog that opens, the second for a question that replaces another.
  const initialFocus = { 'data-autofocus': '', autoFocus: true }
  // The initial focus goes to the text field if something must be typed, otherwise to the confirm
  // button, so that Enter confirms at once. Exactly one of the two gets it.
  return (
    <DialogContent
      titleId={`${id}-title`}
      title={options.title}
      textId={`${id}-text`}
      text={options.description}
      actions={
        <>
          <Button variant="secondary" size="bar" onClick={() => onAnswer(false)}>
            {cancelLabel}
          </Button>
          <Button
            data-confirm-primary
            {...(!requireTypedText && initialFocus)}
            variant={options.tone === 'danger' ? 'confirm-delete' : 'primary'}
            size="bar"
            disabled={!isMet}
            aria-disabled={!isMet}
            onClick={() => onAnswer(true)}
          >
            {confirmLabel}
          </Button>
        </>
      }
    >
      {requireTypedText && (
        <label className="grid gap-1.5">
          <span className="wrap-anywhere text-secondary">
            {options.requireTypedLabel ?? (
              <>
                {CONFIRM_COPY.type} <span className="text-primary type-strong">{requireTypedText}</span>{' '}
                {CONFIRM_COPY.toConfirm}
              </>
            )}
          </span>
          <input
            data-confirm-typed-input
            {...initialFocus}
            name="confirm-typed-text"
            aria-label={`${CONFIRM_COPY.type} ${requireTypedText} ${CONFIRM_COPY.toConfirm}`}
            autoComplete="off"
            autoCorrect="off"
            autoCapitalize="off"
            spellCheck={false}
            value={typed}
            onChange={(event) => setTyped(event.target.value)}
            onKeyDown={(event) => {
              // While an input method is composing, Enter accepts its suggestion and must not
              // confirm. Without a match the key keeps its usual effect.
              if (event.key !== 'Enter' || event.nativeEvent.isComposing || !isMet) return
              event.preventDefault()
              onAnswer(true)
            }}
            className={cx(FIELD_CLASS, 'min-h-9 w-full')}
          />
        </label>
      )}
    </DialogContent>
  )
}
