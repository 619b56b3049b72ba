import type { ReactNode } from 'react'
import { cx } from '../../../renderer/shared/cx'
import { useDark } from '../../../renderer/shared/web/use-dark'

/** Gives content that is portaled out of its web part the markers of `WebPartRoot`. It makes no box of its own. */
export function WebPortalFrame({ children }: { readonly children: ReactNode }) {
  return (
    <div data-ui="v2" data-web-portal="" className={cx('contents', useDark() && 'dark')}>
      {children}
    </div>
  )
}
