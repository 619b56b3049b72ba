import type { ComponentProps, MouseEvent } from 'react'
import { useRouter } from './use-router'

type LinkProps = Omit<ComponentProps<'a'>, 'href'> & {
  readonly href: string | { readonly pathname?: string | null }
  /** These three belong to the web app's router, and mean nothing here. */
  readonly prefetch?: boolean
  readonly replace?: boolean
  readonly scroll?: boolean
}

/** A link to a path of the web app. A plain anchor to a path leads nowhere in this window. */
export function Link({ href, onClick, prefetch, replace, scroll, ...rest }: LinkProps) {
  const router = useRouter()
  const path = typeof href === 'string' ? href : (href.pathname ?? '/')

  function follow(event: MouseEvent<HTMLAnchorElement>) {
    onClick?.(event)
    if (event.defaultPrevented) return
    event.preventDefault()
    router.push(path)
  }
  return <a {...rest} href={path} onClick={follow} />
}

/** For parts that show a spinner in a link that is being followed. Here that never waits for a server. */
export function useLinkStatus() {
  return { pending: false }
}
