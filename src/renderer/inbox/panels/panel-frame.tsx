/*
 * Gives the item and task panels their common frame: a drawer with a title bar, a scrolling body
 * and a fixed footer. It also decides where the focus goes and when a click outside closes the
 * panel. `MetaRows` and `PersonLine` are the pieces callers fill the body with.
 */
import { type ReactNode, useEffect, useEffectEvent, useRef } from 'react'
import { CloseButton } from '../../shared/controls/close-button'
import { Drawer } from '../../shared/overlays/drawer'
import { PersonFace, type Who } from '../rows/inbox-faces'
import { useTaskPanelDismiss } from './use-task-panel-dismiss'

/** Stands for a value that isn't there. */
const NO_VALUE = '—'

type Props = {
  readonly headingId: string
  readonly title: string
  /** Off where something in the body takes the focus. */
  readonly focusHeading?: boolean
  /** Before and after the title. */
  readonly lead?: ReactNode
  readonly tag?: ReactNode
  readonly onClose: () => void
  /** Whether a click outside closes it. Escape and the close button always do. */
  readonly dismissible?: boolean
  readonly footer: ReactNode
  readonly children: ReactNode
}

/** The side panel of an item or a task. */
export function PanelFrame(props: Props) {
  const { headingId, title, focusHeading = true, lead, tag, onClose, dismissible = true, footer, children } = props
  const headingRef = useRef<HTMLHeadingElement>(null)
  // `dismissible` is tested when the click arrives, so a panel can block closing for a while.
  // `markInside` has to stay on the element around the whole content, or clicks in the panel would
  // count as outside.
  const markInside = useTaskPanelDismiss(headingId, () => dismissible && onClose())
  // An effect event, so it reads the latest `focusHeading` without making the effect below run
  // when only that changes.
  const onNewTitle = useEffectEvent((_title: string) => {
    if (focusHeading) headingRef.current?.focus({ preventScroll: true })
  })
  // Runs on mount and when the title changes, so a screen reader announces the next item when the
  // panel stays open.
  useEffect(() => onNewTitle(title), [title])

  return (
    <Drawer labelledBy={headingId} width="answer" attributes={{ role: 'complementary' }} onRequestClose={onClose}>
      <div onClickCapture={markInside} className="flex h-full flex-col">
        <div className="flex shrink-0 items-center gap-2 py-3 pr-3 pl-5">
          {lead}
          <h2
            ref={headingRef}
            id={headingId}
            tabIndex={-1}
            dir="auto"
            data-tip-cut
            className="truncate text-left outline-hidden type-title"
          >
            {title}
          </h2>
          {tag}
          <CloseButton onClose={onClose} className="ms-auto" />
        </div>
        <div className="grid min-h-0 flex-1 grid-cols-1 content-start gap-4 overflow-y-auto px-5 pt-1 pb-5">
          {children}
        </div>
        <div className="flex shrink-0 flex-wrap items-center gap-2 border-border border-t px-5 py-3">{footer}</div>
      </div>
    </Drawer>
  )
}

/**
 * The label is also the React key, so it must be unique within one list.
 */
export type MetaLine = { readonly label: string; readonly value: ReactNode }

export function MetaRows({ lines }: { readonly lines: readonly MetaLine[] }) {
  // An empty list element would still take up a gap in the panel's grid.
  if (lines.length === 0) return null
  return (
    <dl className="grid gap-2.5">
      {lines.map(({ label, value }) => (
        <div key={label} className="flex gap-3">
          <dt className="w-20 shrink-0 text-muted">{label}</dt>
          <dd className="min-w-0 flex-1 wrap-anywhere">{value || NO_VALUE}</dd>
        </div>
      ))}
    </dl>
  )
}

export function PersonLine({ who }: { readonly who: Who }) {
  return (
    <span className="flex items-center gap-2">
      <PersonFace name={who.name} src={who.photo} />
      {who.name}
    </span>
  )
}
