import type { ComponentProps } from 'react'
import { cx } from '../../renderer/shared/cx'
import { useDark } from '../../renderer/shared/web/use-dark'
import { ConfirmDialogProvider } from './overlays/confirm-dialog'
import { ToastProvider } from './overlays/toasts'

/** The outermost element of every web part: it carries the theme's markers, and hosts toasts and confirmations. */
export function WebPartRoot({ className, children, ...rest }: ComponentProps<'div'>) {
  return (
    <div {...rest} data-ui="v2" className={cx(useDark() && 'dark', className)}>
      <ToastProvider>
        <ConfirmDialogProvider>{children}</ConfirmDialogProvider>
      </ToastProvider>
    </div>
  )
}

/** For parts that the web app also shows on its quiet screens. The desktop app has no such screen, nor such a part. */
export function useQuietScreen(): boolean {
  return false
}
