/*
 * Gives the timeline's side panels their common frame: a head with title and close button over a
 * body that scrolls by itself. `PanelNote` is the short text used inside that body.
 */
import type { ReactNode } from 'react'
import { IconButton } from '../../../../shared/controls/icon-button'
import { takesEscape } from '../../../../shared/fields/typing-keys'
import { TaskIcon } from '../../../common/task-icon'
import { focusOnMount } from '../../../pickers/focus-on-mount'

type SidePanelProps = {
  readonly title: string
  readonly closeLabel: string
  readonly onClose: () => void
  /**
   * Replaces what Escape does, for a panel that has something to leave before it closes. The close
   * button calls `onClose` in any case.
   */
  readonly onEscape?: () => void
  readonly children: ReactNode
}

/** A panel beside the lanes. It takes the focus, because every row lies between its button and itself. */
export function SidePanel({ title, closeLabel, onClose, onEscape = onClose, children }: SidePanelProps) {
  return (
    <aside
      ref={focusOnMount}
      tabIndex={-1}
      aria-label={title}
      onKeyDown={(event) => takesEscape(event) && onEscape()}
      className="flex w-72 max-w-2/5 shrink-0 flex-col border-border border-l outline-hidden"
    >
      <div className="flex h-9 shrink-0 items-center justify-between border-border border-b pr-1 pl-3">
        <h3 className="type-strong">{title}</h3>
        <IconButton label={closeLabel} size="icon-small" onClick={onClose}>
          <TaskIcon name="close" />
        </IconButton>
      </div>
      <div className="min-h-0 flex-1 overflow-y-auto p-1.5">{children}</div>
    </aside>
  )
}

/**
 * With a role, assistive technology announces the note: "status" politely, "alert" at once.
 * Without one it is plain text.
 */
export function PanelNote({ role, children }: { readonly role?: 'status' | 'alert'; readonly children: ReactNode }) {
  return (
    <p role={role} className="p-1.5 text-muted type-caption">
      {children}
    </p>
  )
}
