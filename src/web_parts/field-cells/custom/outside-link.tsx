import type { ComponentProps } from 'react'
import { openWebLink } from '../../../renderer/shared/web/open-web-link'

type OutsideLinkProps = ComponentProps<'a'> & { readonly href: string }

/** Opens in the browser. An address that the app doesn't open, such as one with http, says so. */
export function OutsideLink({ href, children, ...rest }: OutsideLinkProps) {
  return (
    <a
      {...rest}
      href={href}
      target="_blank"
      rel="noopener noreferrer"
      onClick={(event) => {
        event.preventDefault()
        event.stopPropagation()
        void openWebLink(href)
      }}
    >
      {children}
    </a>
  )
}
