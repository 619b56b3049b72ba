/*
 * Shows the sources of an answer in two ways: as a list, and as numbered markers that open a
 * popover with one source. Both end in CitationSourceRow, which has classifySourceLink decide
 * whether the title is an internal link, an external one or plain text with a reason. The popover
 * keeps track of whether hovering or a click opened it, since only the first kind closes when the
 * pointer leaves.
 */
import { type ComponentProps, useEffect, useRef, useState } from 'react'
import { CONFLICTING_SOURCES, NO_SOURCE_LINKED, sourceKindLabel } from '../../editor/viewer/search-copy'
import { Popover } from '../../kit/overlays/anchored-popover'
import { Link } from '../../runtime/navigation/link'
import { classifySourceLink, dedupeSourcesByDocumentId, type SourceLink, type SourceRef } from './source-links'

const HOVER_CLOSE_DELAY_MS = 150
const LINK_CLASS = 'min-w-0 text-accent underline underline-offset-2 wrap-anywhere hover:text-primary'

type SourceProps = { readonly source: SourceRef; readonly accessDenied: boolean }

type SourcesProps = {
  readonly sources: readonly SourceRef[]
  readonly conflict?: boolean
  readonly deniedDocumentIds: readonly string[]
}

/**
 * Sources are deduplicated here, so callers may pass a list in which one document appears twice.
 * The document id is also the key of the row, and what `deniedDocumentIds` is compared with.
 */
export function CitationSources({ sources, conflict = false, deniedDocumentIds }: SourcesProps) {
  if (sources.length === 0) return <p className="text-muted type-caption">{NO_SOURCE_LINKED}</p>
  return (
    <div className="grid gap-2 border-border border-t pt-3">
      {conflict && <h2 className="text-warning type-caption">{CONFLICTING_SOURCES}</h2>}
      <ul className="grid gap-1.5">
        {dedupeSourcesByDocumentId(sources).map((source) => (
          <li key={source.documentId}>
            <CitationSourceRow source={source} accessDenied={deniedDocumentIds.includes(source.documentId)} />
          </li>
        ))}
      </ul>
    </div>
  )
}

/** Hovering shows the source for as long as the pointer stays. A click keeps it open. */
export function CitationPopover({ index, ...row }: SourceProps & { readonly index: number }) {
  // A click on a marker that hovering has opened changes 'hover' to 'click', so the popover stays.
  // The next click sets null and closes it.
  const [openedBy, setOpenedBy] = useState<'hover' | 'click' | null>(null)
  const markerRef = useRef<HTMLButtonElement>(null)
  const closeTimer = useRef<ReturnType<typeof setTimeout>>(undefined)
  // Keeps a pending close from firing after the marker is gone.
  useEffect(() => () => clearTimeout(closeTimer.current), [])

  // The marker and the popover's content share these handlers and one timer. Leaving the marker
  // starts the 150 ms, and entering the content within that time cancels them, so the pointer can
  // cross the gap to reach the link.
  const hover = {
    onPointerEnter() {
      clearTimeout(closeTimer.current)
      // A touch also fires pointerenter, so only devices with a real hovering pointer open it this
      // way. `??` keeps a popover that a click has opened from falling back to 'hover'.
      if (matchMedia('(hover: hover) and (pointer: fine)').matches) setOpenedBy((by) => by ?? 'hover')
    },
    onPointerLeave() {
      // The state is read when the timer fires, not when it's set: a click during the delay has
      // made it 'click', and the popover stays.
      closeTimer.current = setTimeout(() => setOpenedBy((by) => (by === 'hover' ? null : by)), HOVER_CLOSE_DELAY_MS)
    },
  }
  return (
    <>
      <CitationMarker
        {...hover}
        ref={markerRef}
        index={index}
        title={row.source.title}
        open={openedBy !== null}
        onClick={() => setOpenedBy(openedBy === 'click' ? null : 'click')}
      />
      <Popover anchorRef={markerRef} open={openedBy !== null} onClose={() => setOpenedBy(null)} className="w-72">
        <div {...hover} className="-m-2 p-3">
          <CitationSourceRow {...row} />
        </div>
      </Popover>
    </>
  )
}

type MarkerProps = ComponentProps<'button'> & { readonly index: number; readonly title: string; readonly open: boolean }

/**
 * `title` is taken out of the button's props, so it ends up in the label and not as a native
 * tooltip. The label and `type` come after the spread, so passed props can't replace them. The ref
 * arrives among the spread props.
 */
function CitationMarker({ index, title, open, ...button }: MarkerProps) {
  return (
    <button
      {...button}
      type="button"
      aria-label={`Source ${index}: ${title}`}
      aria-expanded={open}
      className="h-6 min-w-6 rounded-control px-1 text-accent tabular-nums type-caption hover:bg-hover aria-expanded:bg-selected"
    >
      <span aria-hidden>[{index}]</span>
    </button>
  )
}

function CitationSourceRow({ source, accessDenied }: SourceProps) {
  return (
    <div className="flex items-baseline gap-3">
      <span className="w-22 shrink-0 text-muted type-caption">{sourceKindLabel(source.sourceKind)}</span>
      <SourceTitle source={source} link={classifySourceLink(source, accessDenied)} />
    </div>
  )
}

function SourceTitle({ source: { title }, link }: { readonly source: SourceRef; readonly link: SourceLink }) {
  switch (link.kind) {
    case 'internal':
      return (
        <Link href={link.href} className={LINK_CLASS}>
          {title}
        </Link>
      )
    case 'external':
      return (
        <a href={link.href} target="_blank" rel="noopener noreferrer" className={LINK_CLASS}>
          {title}
        </a>
      )
    // Covers both 'denied' and 'unavailable'. The reason is in the tooltip and again as hidden
    // text, since a screen reader may not get the tooltip.
    default:
      return (
        <span data-tip={link.tooltip} className="min-w-0 text-muted wrap-anywhere">
          {title}
          <span className="sr-only">. {link.tooltip}</span>
        </span>
      )
  }
}
