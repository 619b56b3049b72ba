import { createContext, type ReactNode, useContext } from 'react'
import { cx } from '../../../renderer/shared/cx'
import { EDGE_LOOK, type PanelShape } from '../../../renderer/shared/overlays/overlay-look'
import { OverlayCloseButton, OverlayHeading, type OverlayProps, OverlayShell, useOverlayTitle } from './overlay-shell'

const WIDTHS = {
  default: { rest: 'w-140 max-w-[90vw]', wide: 'w-full max-w-[90vw]' },
  answer: { rest: 'w-full sm:w-105', wide: 'w-full sm:w-120' },
  task: { rest: 'w-full sm:w-120', wide: 'w-full sm:w-120 lg:w-[min(55rem,100vw-19rem)]' },
}
const DRAWER_SHEET_CLASS = 'flex max-h-[82vh] w-full flex-col rounded-t-dialog border-border border-t bg-elevated'

const DrawerSideContext = createContext<'right' | 'bottom'>('right')

interface DrawerProps extends OverlayProps {
  /** False leaves the page around it usable. */
  readonly modal?: boolean
  /** A bottom sheet ignores `size` and `wide`. */
  readonly side?: 'right' | 'bottom'
  readonly size?: keyof typeof WIDTHS
  readonly wide?: boolean
  /** Why it isn't dismissible: the tooltip of the close button. */
  readonly lockedReason?: string
}

/** A panel at the window's edge, usually of a `DrawerHeader`, a `DrawerBody` and a `DrawerFooter`. */
export function Drawer({ modal = true, side = 'right', size = 'default', wide = false, ...props }: DrawerProps) {
  const shape: PanelShape =
    side === 'bottom'
      ? { layout: modal ? 'items-end' : 'inset-x-0 bottom-0', box: DRAWER_SHEET_CLASS, motion: 'sheet' }
      : {
          layout: modal ? 'justify-end' : 'inset-y-0 right-0',
          box: cx(EDGE_LOOK, 'flex h-full flex-col', WIDTHS[size][wide ? 'wide' : 'rest']),
          motion: 'drawer',
        }
  const attributes = { role: modal ? undefined : 'dialog', 'data-overlay-primitive': 'drawer' }
  return (
    <DrawerSideContext value={side}>
      <OverlayShell {...props} {...{ modal, shape, attributes }} />
    </DrawerSideContext>
  )
}

interface DrawerHeaderProps {
  readonly title: ReactNode
  /** A small line above the title. A bottom sheet has no room for it. */
  readonly eyebrow?: ReactNode
  readonly actions?: ReactNode
}

export function DrawerHeader({ title, eyebrow, actions }: DrawerHeaderProps) {
  const isSheet = useContext(DrawerSideContext) === 'bottom'
  const { titleId, onClose, dismissible, lockedReason } = useOverlayTitle('DrawerHeader')
  return (
    <div className={cx('relative flex shrink-0 items-center gap-2 pr-3 pl-5', isSheet ? 'h-12' : 'py-3')}>
      {isSheet && (
        <span
          aria-hidden
          data-testid="drawer-grab-handle"
          className="absolute inset-x-0 top-1.5 mx-auto h-1 w-8 rounded-full bg-border"
        />
      )}
      <div className="min-w-0 grow">
        {eyebrow && !isSheet && <div className="truncate text-muted type-caption">{eyebrow}</div>}
        <OverlayHeading id={titleId}>{title}</OverlayHeading>
      </div>
      {actions}
      <OverlayCloseButton onClose={onClose} disabled={!dismissible} disabledReason={lockedReason} />
    </div>
  )
}

type SectionProps = { readonly children: ReactNode; readonly className?: string }

export function DrawerBody({ children, className }: SectionProps) {
  return (
    // Relative, or hidden texts of long content would stick out below the panel and give that a scroll bar, too.
    <div className={cx('relative min-h-0 grow overflow-y-auto overscroll-contain px-5 pt-1 pb-5', className)}>
      {children}
    </div>
  )
}

export function DrawerFooter({ children, className }: SectionProps) {
  return <div className={foundationPaneFooterClassName(className)}>{children}</div>
}

function foundationPaneFooterClassName(className?: string): string {
  return cx('flex shrink-0 flex-wrap items-center justify-end gap-2 border-border border-t px-5 py-3', className)
}
