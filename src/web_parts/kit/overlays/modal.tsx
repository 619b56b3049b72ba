/*
 * Builds a dialog from a size, a placement and three sections. `Modal` turns its props into
 * classes and attributes and leaves opening, closing and focus to `OverlayShell`. `ModalHeader`
 * gets the title id and the close callback from the shell's context, so it works only inside an
 * overlay.
 */
import type { ReactNode } from 'react'
import { cx } from '../../../renderer/shared/cx'
import { OverlayCloseButton, OverlayHeading, type OverlayProps, OverlayShell, useOverlayTitle } from './overlay-shell'

const WIDTHS = { sm: 'w-96', default: 'w-140', lg: 'w-190' }
/**
 * At the top, the smaller distance wins: with 16 px to the rem, a window 900 px high leaves 112 px
 * (7rem), one 500 px high leaves 100 px (20vh).
 */
const PLACEMENTS = {
  center: { layout: 'items-center justify-center p-4', height: 'max-h-[85vh]' },
  top: { layout: 'items-start justify-center px-4 pt-[min(7rem,20vh)] pb-4', height: 'max-h-full' },
}

interface ModalProps extends OverlayProps {
  readonly size?: keyof typeof WIDTHS
  readonly placement?: keyof typeof PLACEMENTS
  readonly role?: 'dialog' | 'alertdialog'
  readonly ariaDescribedBy?: string
  readonly theme?: string
}

/** A dialog, usually of a `ModalHeader`, a `ModalBody` and a `ModalFooter`. Only the body scrolls. */
export function Modal({ size = 'default', placement = 'center', role, theme, ...props }: ModalProps) {
  const { layout, height } = PLACEMENTS[placement]
  return (
    <OverlayShell
      {...props}
      shape={{ layout, box: cx('flex flex-col rounded-dialog border', WIDTHS[size], height) }}
      attributes={{ role, 'data-theme': theme, 'data-overlay-primitive': 'modal' }}
    />
  )
}

interface ModalHeaderProps {
  readonly title: ReactNode
  readonly leading?: ReactNode
  /** A line under the title. */
  readonly meta?: ReactNode
  /** Between the title and the close button. */
  readonly children?: ReactNode
}

export function ModalHeader({ title, leading, meta, children }: ModalHeaderProps) {
  const { titleId, onClose, dismissible } = useOverlayTitle('ModalHeader')
  // With a `meta` line the row is aligned to its top, so that the close button doesn't sink to the
  // middle of two lines.
  return (
    <div className={cx('flex shrink-0 gap-2 pt-3 pr-3 pb-2 pl-5', meta ? 'items-start' : 'items-center')}>
      {leading}
      <div className={cx('min-w-0 grow', meta && 'pt-1.25')}>
        <OverlayHeading id={titleId}>{title}</OverlayHeading>
        {meta && <div className="mt-0.5 flex flex-wrap items-center gap-x-2 text-muted type-caption">{meta}</div>}
      </div>
      {children}
      <OverlayCloseButton onClose={onClose} disabled={!dismissible} />
    </div>
  )
}

type SectionProps = { readonly children: ReactNode; readonly className?: string }

/**
 * `min-h-0` lets the body get smaller than its content and scroll. Without it, long content would
 * push the footer out of the panel.
 */
export function ModalBody({ children, className }: SectionProps) {
  return (
    <div className={cx('min-h-0 grow overflow-y-auto overscroll-contain px-5 py-1 last:pb-5', className)}>
      {children}
    </div>
  )
}

export function ModalFooter({ children, className }: SectionProps) {
  return (
    <div className={cx('flex shrink-0 flex-wrap items-center justify-end gap-2 p-5 pt-4', className)}>{children}</div>
  )
}
