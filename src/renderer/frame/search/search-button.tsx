import { IconButton } from '../../shared/controls/icon-button'
import { frameKind, shortcutText } from '../../shared/frame-kind'
import { CallIcon } from '../../shared/icons/call-icon'
import { useSearchPalette } from './search-palette-provider'

const SEARCH_BUTTON_COPY = { search: 'Search' }

/** Opens the search palette. */
export function SearchButton({ look }: { look: 'row' | 'icon' }) {
  const { open } = useSearchPalette()
  const keys = shortcutText('K')
  const attributes = {
    'aria-haspopup': 'dialog',
    'aria-keyshortcuts': frameKind() === 'mac' ? 'Meta+K' : 'Control+K',
    onClick: open,
  } as const
  if (look === 'icon') {
    return (
      <IconButton label={SEARCH_BUTTON_COPY.search} data-tip={`${SEARCH_BUTTON_COPY.search} (${keys})`} {...attributes}>
        <CallIcon name="search" className="size-4" />
      </IconButton>
    )
  }
  return (
    <button
      type="button"
      {...attributes}
      className="flex h-8 min-w-0 flex-1 items-center gap-2 rounded-control px-2 text-secondary transition-colors duration-80 hover:bg-hover hover:text-primary hover:[--muted:var(--secondary)] focus-visible:-outline-offset-2"
    >
      <CallIcon name="search" className="size-4 shrink-0" />
      <span className="min-w-0 flex-1 truncate text-start">{SEARCH_BUTTON_COPY.search}</span>
      <kbd aria-hidden className="type-caption font-sans text-muted">
        {keys}
      </kbd>
    </button>
  )
}
