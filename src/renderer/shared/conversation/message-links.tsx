import { Globe } from 'lucide-react'
import { memo, useEffect, useMemo, useState } from 'react'
import { LINK_TITLE_RETRY_MS, type LinkPreview } from '../../../bridge/chat/link-preview'
import { cx } from '../cx'
import { StripIcon } from '../icons/strip-icon'
import { chatLinks, linkSite } from './chat-links'

const MESSAGE_LINKS_COPY = { label: 'Links', opensInBrowser: 'opens in your browser' }

/** How many times a card asks again for a missing title. */
const LINK_TITLE_ASKS = 3
/** A little longer than main keeps an answer without a title, so that each request reaches the server. */
const LINK_TITLE_ASK_AGAIN_MS = LINK_TITLE_RETRY_MS + 1_000

type Props = {
  readonly markdown: string
  /** Aligns the cards to the end of the row. */
  readonly end?: boolean
  readonly className?: string
}

/** A card for each of the first links in a message, or nothing. */
export const MessageLinks = memo(function MessageLinks({ markdown, end = false, className }: Props) {
  const links = useMemo(() => chatLinks(markdown), [markdown])
  if (links.length === 0) return null
  return (
    <ul
      aria-label={MESSAGE_LINKS_COPY.label}
      className={cx('flex max-w-full flex-wrap gap-2', end && 'justify-end', className)}
    >
      {links.map((url) => (
        <li key={url} className="w-60 max-w-full">
          <LinkCard url={url} />
        </li>
      ))}
    </ul>
  )
})

function LinkCard({ url }: { readonly url: string }) {
  const preview = useLinkPreview(url)
  const title = preview?.title
  const site = linkSite(url)
  const { pathname, search } = new URL(url)
  const subtitle = title ? site : pathname + search
  return (
    <a
      href={url}
      target="_blank"
      rel="noreferrer noopener"
      data-tip={url}
      aria-label={[title, site, MESSAGE_LINKS_COPY.opensInBrowser].filter(Boolean).join(', ')}
      // As high with one line as with two: a title that arrives late moves nothing.
      className="flex min-h-13 items-center gap-2.5 rounded-card border border-border bg-surface px-2.5 transition-colors duration-80 hover:bg-subtle"
    >
      <SiteIcon icon={preview?.icon ?? null} />
      <span className="grid min-w-0">
        <span dir="auto" className="truncate type-strong text-primary">
          {title || site}
        </span>{' '}
        {subtitle !== '/' && <span className="truncate type-caption text-muted">{subtitle}</span>}
      </span>
    </a>
  )
}

function SiteIcon({ icon }: { readonly icon: string | null }) {
  const [broken, setBroken] = useState<string | null>(null)
  return (
    <span className="grid size-7 shrink-0 place-items-center rounded-control bg-subtle text-secondary">
      {icon && icon !== broken ? (
        <img src={icon} alt="" className="size-4 rounded-tick object-contain" onError={() => setBroken(icon)} />
      ) : (
        <StripIcon icon={Globe} size={16} />
      )}
    </span>
  )
}

/** Null until a preview of this very link has come. */
function useLinkPreview(url: string): LinkPreview | null {
  const [loaded, setLoaded] = useState<{ readonly url: string; readonly preview: LinkPreview } | null>(null)
  useEffect(() => {
    let isCurrent = true
    let timer: ReturnType<typeof setTimeout> | undefined

    async function ask(asksLeft: number) {
      try {
        const preview = await vemra.chat.linkPreview(url)
        if (!isCurrent) return
        setLoaded({ url, preview })
        if (preview.title === null && asksLeft > 0) timer = setTimeout(ask, LINK_TITLE_ASK_AGAIN_MS, asksLeft - 1)
      } catch (error) {
        console.warn('chat.link_preview_failed', error instanceof Error ? error.message : error)
      }
    }

    void ask(LINK_TITLE_ASKS)
    return () => {
      isCurrent = false
      clearTimeout(timer)
    }
  }, [url])
  return loaded?.url === url ? loaded.preview : null
}
