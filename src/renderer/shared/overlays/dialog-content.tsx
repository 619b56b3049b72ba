import type { ReactNode } from 'react'

interface DialogContentProps {
  readonly titleId: string
  readonly title: ReactNode
  readonly textId?: string
  readonly text?: ReactNode
  /** Cancel, then the confirming button, both of `size="bar"`. */
  readonly actions: ReactNode
  /** Makes the dialog wide enough for fields. Otherwise it is a narrow confirmation. */
  readonly isForm?: boolean
  readonly children?: ReactNode
}

/** The standard layout of a dialog: title, text, content and buttons. It can be wrapped in a `form`. */
export function DialogContent({ titleId, title, textId, text, actions, isForm, children }: DialogContentProps) {
  return (
    <div data-question={isForm ? undefined : ''} className="flex flex-col gap-5 p-5">
      <div className="flex flex-col gap-2">
        <h2 id={titleId} className="wrap-anywhere type-title">
          {title}
        </h2>
        {text && (
          <p id={textId} className="text-secondary">
            {text}
          </p>
        )}
      </div>
      {children}
      <div className="flex flex-wrap justify-end gap-2">{actions}</div>
    </div>
  )
}
