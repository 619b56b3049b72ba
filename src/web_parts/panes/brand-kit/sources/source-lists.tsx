/*
 * Shows the sources of a brand kit in two lists: those that are there now, which can be removed if
 * the caller allows it, and those that a given version was made from. Both draw their entries with
 * the same row, and only the first passes a button into it. Nothing is stored here: removing calls
 * back to the owner, and the row goes when the owner hands down a shorter list.
 */
import { type ReactNode, useId } from 'react'
import { Button } from '../../../../renderer/shared/controls/button'
import { passFocusOn } from '../../../../renderer/shared/focus/pass-focus-on'
import { CortexIcon } from '../../../../renderer/shared/icons/cortex-icon'
import type { BrandKitSource, BrandKitVersion } from '../record/brand-kit-facts'
import { Group, keyed, ROWS_CLASS } from '../views/view-parts'

const BRAND_KIT_SOURCES_HEADING = 'Sources'
const BRAND_KIT_NO_SOURCES = 'No file has been added yet.'
const SNAPSHOT_NOTE = 'This version was generated from these files. The sources have changed since.'
/**
 * Has to cover every source role, as the row looks its label up without a fallback.
 */
const BRAND_KIT_SOURCE_ROLE_LABEL = { guideline: 'Guideline', deck: 'Deck', logo: 'Logo' }
/**
 * Seven characters are enough to tell revisions apart at a glance. A shorter revision is shown
 * whole.
 */
const brandKitRevisionLabel = (revision: string) => `Revision ${revision.slice(0, 7)}`
/**
 * The button shows only an icon. With the file name in its label, a screen reader can tell one
 * row's button from the next.
 */
const brandKitRemoveLabel = (fileName: string) => `Remove ${fileName}`

type ListProps = {
  readonly sources: readonly BrandKitSource[]
  /**
   * A list and not a single id, since several removals can run at once, each with its own busy
   * button.
   */
  readonly busySourceIds: readonly string[]
  /** Without it, the list is read-only. */
  readonly onRemove?: (sourceId: string) => void
}

/** The files that the next version is generated from. */
export function BrandKitSourceList({ sources, busySourceIds, onRemove }: ListProps) {
  // Ties the list to its heading, so that it is announced by that name.
  const headingId = useId()
  return (
    <div>
      <h2 id={headingId} className="mb-2 type-title">
        {BRAND_KIT_SOURCES_HEADING}
      </h2>
      {sources.length === 0 ? (
        <p className="text-muted">{BRAND_KIT_NO_SOURCES}</p>
      ) : (
        <ul aria-labelledby={headingId} className={ROWS_CLASS}>
          {sources.map((source) => (
            <SourceRow key={source.id} source={source}>
              {onRemove && (
                <Button
                  variant="quiet"
                  size="icon"
                  aria-label={brandKitRemoveLabel(source.fileName)}
                  busy={busySourceIds.includes(source.id)}
                  onClick={() => onRemove(source.id)}
                >
                  <CortexIcon name="close" />
                </Button>
              )}
            </SourceRow>
          ))}
        </ul>
      )}
    </div>
  )
}

/** The files that a version was generated from. */
export function BrandKitSourceSnapshotList({ sources }: Pick<BrandKitVersion, 'sources'>) {
  // Leaves out the heading and the note too. The list of current sources says instead that it is
  // empty.
  if (sources.length === 0) return null
  return (
    <Group id="cortex-brand-kit-snapshots-heading" heading={BRAND_KIT_SOURCES_HEADING}>
      <p className="-mt-2 mb-1 text-secondary">{SNAPSHOT_NOTE}</p>
      <ul className={ROWS_CLASS}>
        {sources.map((source) => (
          <SourceRow key={source.sourceId} source={source} />
        ))}
      </ul>
    </Group>
  )
}

/**
 * The children go at the end of the row, after the revision. Without them the row is purely
 * informative.
 */
function SourceRow({
  source,
  children,
}: {
  /**
   * A current source has an `id` and a snapshot a `sourceId`. The row needs neither, so it accepts
   * both, and the lists set the keys.
   */
  readonly source: Omit<BrandKitSource, 'id'>
  readonly children?: ReactNode
}) {
  // `notes` may be absent, which counts as none. They are plain items without an id, so `keyed`
  // supplies the React keys. An extraction error is shown beside them and doesn't hide the row.
  const { fileName, sourceRole, revision, extractionError, notes = [] } = source
  return (
    <li ref={passFocusOn} className="flex min-h-11 items-center gap-3 py-1.5 text-muted">
      <CortexIcon name="document" />
      <div className="min-w-0 flex-1 type-caption">
        <p data-tip-cut className="truncate text-primary type-body">
          {fileName}
        </p>
        {extractionError && <p className="text-warning">{extractionError}</p>}
        {keyed(notes).map(({ key, item }) => (
          <p key={key}>{item}</p>
        ))}
      </div>
      <span className="text-secondary type-caption">{BRAND_KIT_SOURCE_ROLE_LABEL[sourceRole]}</span>
      <span className="w-28 text-end tabular-nums type-caption">{brandKitRevisionLabel(revision)}</span>
      {children}
    </li>
  )
}
