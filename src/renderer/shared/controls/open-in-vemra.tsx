import { Button } from './button'
import { buttonClass } from './button-class'

const OPEN_IN_VEMRA_COPY = {
  openInVemra: 'Open in Vemra',
  noLink: 'This item has no page in Vemra that the app can open.',
}

type Props = {
  readonly href: string | null
  /** The id of what it opens, where a screen has several of these. */
  readonly describedBy?: string
  /** Why there is no link. */
  readonly noLinkTitle?: string
  /** That of the buttons beside it. */
  readonly size?: 'small' | 'bar' | 'form'
}

/** Opens a page of the web app in the browser. */
export function OpenInVemra({ href, describedBy, noLinkTitle = OPEN_IN_VEMRA_COPY.noLink, size = 'small' }: Props) {
  if (!href) {
    return (
      <Button variant="secondary" size={size} aria-describedby={describedBy} disabledReason={noLinkTitle}>
        {OPEN_IN_VEMRA_COPY.openInVemra}
      </Button>
    )
  }
  return (
    <a
      href={href}
      target="_blank"
      rel="noreferrer noopener"
      aria-describedby={describedBy}
      className={buttonClass('secondary', size)}
    >
      {OPEN_IN_VEMRA_COPY.openInVemra}
    </a>
  )
}
