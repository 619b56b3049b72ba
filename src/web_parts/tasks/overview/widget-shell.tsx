/*
 * Gives the overview's widgets a common frame, a settings menu and a failure notice. A widget
 * builds its menu as a node, hands it to the frame for the header, and puts either its content or
 * the notice below. The frame registers itself as a sortable item under the card's id, so it has
 * to be rendered within a sortable context that lists the same id. The menu keeps its own open
 * state unless the card passes a handler for it.
 */
import { useSortable } from '@dnd-kit/sortable'
import { CSS } from '@dnd-kit/utilities'
import { Ellipsis, TriangleAlert } from 'lucide-react'
import { type ReactNode, useRef, useState } from 'react'
import { IconButton } from '../../../renderer/shared/controls/icon-button'
import { RetryButton } from '../../../renderer/shared/controls/retry-button'
import { cx } from '../../../renderer/shared/cx'
import { StripIcon } from '../../../renderer/shared/icons/strip-icon'
import { webRefresh } from '../../../renderer/shared/web/web-signals'
import { SortableGrip } from '../../kit/controls/sortable-grip'
import { Menu, MenuItem, MenuSeparator } from '../../kit/overlays/menu'
import { OVERVIEW_COPY } from './overview-copy'

type WidgetShellProps = {
  /** The card's. */
  readonly id: string
  readonly title: string
  readonly testId?: string
  /** Spans both columns of the canvas. */
  readonly fullWidth?: boolean
  readonly menu: ReactNode
  readonly children: ReactNode
}

/** The frame of a card, with the grip that moves it. */
export function WidgetShell({ id, title, testId, fullWidth = false, menu, children }: WidgetShellProps) {
  // The whole section is the node that moves, but only the grip gets the listeners, so a drag
  // can't start from a link or button inside the card. The style uses `CSS.Translate`, which
  // leaves out the scale of the transform, so a one-column card isn't stretched while it trades
  // places with one that spans two.
  const { attributes, listeners, setNodeRef, setActivatorNodeRef, transform, transition, isDragging } = useSortable({
    id,
  })
  return (
    <section
      ref={setNodeRef}
      aria-label={title}
      data-testid={testId}
      data-card-id={id}
      style={{ transform: CSS.Translate.toString(transform), transition }}
      className={cx(
        'flex min-w-0 flex-col rounded-card border border-border bg-surface',
        fullWidth && 'md:col-span-2',
        isDragging && 'relative z-2 opacity-60',
      )}
    >
      <header className="flex min-h-12 items-center gap-1 pr-2 pl-1.5">
        <SortableGrip
          ref={setActivatorNodeRef}
          attributes={attributes}
          listeners={listeners}
          ariaLabel={OVERVIEW_COPY.reorder(title)}
          size="compact"
          placement="inline"
        />
        <h2 className="min-w-0 grow truncate type-heading">{title}</h2>
        {menu}
      </header>
      {children}
    </section>
  )
}

export type WidgetMenuItem = {
  /**
   * Also the React key of the item, so labels have to differ within one menu.
   */
  readonly label: string
  /** A check item leaves the menu open. */
  readonly role: 'menuitemcheckbox' | 'menuitemradio'
  readonly checked: boolean
  readonly onSelect: () => void
}

type WidgetKebabProps = {
  readonly ariaLabel: string
  readonly items?: readonly WidgetMenuItem[]
  /**
   * Without it the menu has no removal item, and no separator either.
   */
  readonly onDelete?: () => void
  /** Both, where the card keeps which of its menus is open. */
  readonly open?: boolean
  readonly onOpenChange?: (open: boolean) => void
}

/** The menu of a card: its settings, then its removal. */
export function WidgetKebab({ ariaLabel, items = [], onDelete, open, onOpenChange }: WidgetKebabProps) {
  const anchorRef = useRef<HTMLButtonElement>(null)
  const [ownOpen, setOwnOpen] = useState(false)
  // The handler alone decides who owns the state. With it, a missing `open` counts as closed;
  // without it, `open` is ignored and the local state rules. This line and the next must choose by
  // the same test, or a click would change a state that isn't the one shown.
  const isOpen = onOpenChange ? (open ?? false) : ownOpen
  const setOpen = onOpenChange ?? setOwnOpen
  return (
    <>
      <IconButton
        ref={anchorRef}
        label={ariaLabel}
        aria-haspopup="menu"
        aria-expanded={isOpen}
        onClick={() => setOpen(!isOpen)}
      >
        <StripIcon icon={Ellipsis} size={16} />
      </IconButton>
      <Menu open={isOpen} anchorRef={anchorRef} align="end" ariaLabel={ariaLabel} onClose={() => setOpen(false)}>
        {items.map(({ label, role, checked, onSelect }) => (
          <MenuItem
            key={label}
            role={role}
            checked={checked}
            showLeadingCheck
            closeOnSelect={role !== 'menuitemcheckbox'}
            onSelect={onSelect}
          >
            {label}
          </MenuItem>
        ))}
        {onDelete && items.length > 0 && <MenuSeparator />}
        {onDelete && (
          <MenuItem danger onSelect={onDelete}>
            {OVERVIEW_COPY.removeCard}
          </MenuItem>
        )}
      </Menu>
    </>
  )
}

/** In place of a card's content that the server couldn't give. */
export function WidgetFailed({ title }: { readonly title: string }) {
  // The retry button calls the shared `webRefresh`, so a card needs to pass only a title and no
  // handler of its own.
  return (
    <div role="status" className="flex gap-3 px-4 pt-1 pb-5">
      <StripIcon icon={TriangleAlert} size={16} className="mt-0.5 shrink-0 text-destructive" />
      <div className="grid justify-items-start gap-2">
        <div>
          <p className="type-strong">{title}</p>
          <p className="text-secondary">{OVERVIEW_COPY.ourSide}</p>
        </div>
        <RetryButton size="small" onClick={webRefresh} />
      </div>
    </div>
  )
}
