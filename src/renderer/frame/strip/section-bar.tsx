/*
 * Lays out the strip as two reorderable lists in one scrolling nav, with the theme menu fixed
 * below them. Each list works with ids alone and calls back with one at a time, and the callback
 * turns it into an area's button or a web page's button. Both lists share one order and one
 * announcement line.
 */
import { useState } from 'react'
import { cx } from '../../shared/cx'
import type { AreaId } from '../../shared/navigation/areas'
import { useOpenWebPage } from '../../shared/navigation/use-open-web-page'
import { AreaEntry } from './area-entry'
import { LogoMenu } from './logo-menu'
import { LINK_IDS, labelOf, menuAreaOf, SECTION_IDS, webEntryOf } from './strip-entries'
import { StripList } from './strip-list'
import { STRIP_CLASS } from './strip-look'
import { StripMessage } from './strip-message'
import { useStripOrder } from './strip-order'
import { WebEntryButton } from './web-entry-button'

const SECTION_BAR_COPY = { areas: 'Main', links: 'More on the web' }

type SectionBarProps = {
  area: AreaId
  onNavigate: (area: AreaId) => void
  recording: boolean
  paused: boolean
  /**
   * The frame passes undefined while it has no counts; the default below turns that into the null
   * that AreaEntry expects.
   */
  inboxCount?: number | null
  /** The pointer or the focus has reached the entry of an area that isn't shown. */
  onReach?: (area: AreaId) => void
}

/** The strip at the window's left edge. */
export function SectionBar({
  area: current,
  onNavigate,
  recording,
  paused,
  inboxCount = null,
  onReach,
}: SectionBarProps) {
  // Called once for both lists. Two calls would hold two copies of the order, and a move in one
  // list would then overwrite the stored moves of the other.
  const order = useStripOrder()
  const web = useOpenWebPage()
  // Holds the latest keyboard move from either list. Its status element is always rendered, even
  // when empty, because screen readers announce changes inside a live region that already exists.
  const [announcement, setAnnouncement] = useState('')

  return (
    <div data-tips-beside className={cx(STRIP_CLASS, 'window-drag relative')}>
      <nav
        aria-label={SECTION_BAR_COPY.areas}
        className="min-h-0 mask-b-from-[calc(100%-1rem)] scroll-py-4 overflow-y-auto px-1 pb-4 [app-region:no-drag] [scrollbar-width:none]"
      >
        <StripList
          ids={SECTION_IDS}
          labelOf={labelOf}
          order={order}
          className="grid grid-cols-1 gap-1"
          onSaid={setAnnouncement}
        >
          {(id, attributes) => {
            // Web ids carry the prefix 'web:', so 'web:agents' finds a web entry even though an
            // area could be named agents.
            const area = menuAreaOf(id)
            const entry = webEntryOf(id)
            if (entry) return <WebEntryButton entry={entry} onOpen={web.open} attributes={attributes} />
            // Narrows the type for the code below; the ids come from the same tables that these
            // lookups search.
            if (!area) return null
            // The recording state goes only to the calls entry and the count only to the inbox. A
            // paused flag without recording still shows as resting.
            return (
              <AreaEntry
                area={area}
                isCurrent={area.id === current}
                state={recording && area.id === 'calls' ? (paused ? 'paused' : 'recording') : 'resting'}
                count={area.id === 'inbox' ? inboxCount : null}
                onNavigate={onNavigate}
                onReach={onReach}
                attributes={attributes}
              />
            )
          }}
        </StripList>
        <div aria-hidden className="mx-auto my-2 h-px w-8 bg-border" />
        <StripList
          ids={LINK_IDS}
          labelOf={labelOf}
          order={order}
          label={SECTION_BAR_COPY.links}
          className="grid grid-cols-1 gap-0.5"
          onSaid={setAnnouncement}
        >
          {(id, attributes) => {
            // An id without an entry yields undefined, which React renders as nothing.
            const entry = webEntryOf(id)
            return entry && <WebEntryButton link entry={entry} onOpen={web.open} attributes={attributes} />
          }}
        </StripList>
      </nav>
      <LogoMenu />
      {web.message && <StripMessage>{web.message}</StripMessage>}
      <p role="status" className="sr-only">
        {announcement}
      </p>
    </div>
  )
}
