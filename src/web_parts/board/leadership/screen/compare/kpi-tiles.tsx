/*
 * Lays out the key figures of the board as tiles, with one compare bar above them all. The
 * comparison reaches the tiles in two ways: its noun is named after each change, and its reading
 * state dims the captions and adds a spinner. A caption shows either the change or the note on why
 * there is none, and gathers the remaining explanations in a tooltip that is also open to the
 * keyboard and to screen readers.
 */
import { cx } from '../../../../../renderer/shared/cx'
import { FoundationSpinner } from '../../../../kit/controls/foundation-spinner'
import { Tooltip } from '../../../../kit/overlays/tooltip'
import type { CompareSection } from '../../months/use-compare-section'
import type { BoardKpiTile } from '../../view/leadership-board-view'
import { FigureText, LeadershipChangeChip } from '../cells/change-chip'
import { SourceChip } from '../cells/source-marks'
import { LEADERSHIP_BOARD_SECTIONS } from '../panels/board-sections'
import { CompareBar } from './compare-bar'
import { useLateBusy } from './use-late-busy'

/** The third of the five tiles says the most. */
const TILES_CLASS =
  'grid gap-3 @md:grid-cols-2 @md:@max-[60rem]:*:last:col-span-2 @2xl:grid-cols-3 @[60rem]:grid-cols-[repeat(2,minmax(0,1fr))_minmax(0,1.2fr)_repeat(2,minmax(0,1fr))]'

type LeadershipKpiTilesProps = {
  readonly tiles: readonly BoardKpiTile[]
  readonly compare: CompareSection
  readonly compareDisabledReason: string | null
  /** The changes stand without the name of what they are compared with. */
  readonly bareChips?: boolean
}

export function LeadershipKpiTiles({
  tiles,
  compare,
  compareDisabledReason,
  bareChips = false,
}: LeadershipKpiTilesProps) {
  // The sign of loading comes only after the read has lasted a while, so a quick read doesn't make
  // the captions flicker. A new `readKey` begins the wait again, unless the sign is already
  // showing.
  const isLoading = useLateBusy(compare.reading, compare.readKey)
  const { region, heading } = LEADERSHIP_BOARD_SECTIONS.kpis
  return (
    <section data-parity-region={region} aria-label={heading} className="grid min-w-0 gap-3">
      <CompareBar section={compare} disabledReason={compareDisabledReason} />
      <div className={TILES_CLASS}>
        {tiles.map((tile) => (
          <div
            key={tile.key}
            data-kpi={tile.key}
            // The figures stand in line, however many lines the labels have.
            className="row-span-3 grid min-w-0 grid-rows-subgrid gap-1 rounded-card border border-border bg-surface p-4"
          >
            <div className="flex items-start justify-between gap-2">
              <span className="wrap-anywhere text-secondary type-strong">{tile.label}</span>
              <SourceChip source="model" why={tile.sourceTip} iconOnly label={tile.label} />
            </div>
            <FigureText figure={tile.figure} className="wrap-anywhere text-[1.75rem] leading-9 font-medium" />
            <KpiTileCaption tile={tile} compareNoun={compare.noun} loading={isLoading} bare={bareChips} />
          </div>
        ))}
      </div>
    </section>
  )
}

type KpiTileCaptionProps = {
  readonly tile: BoardKpiTile
  readonly compareNoun: string
  readonly loading: boolean
  readonly bare: boolean
}

/** The change of a tile's figure, or why it has none. */
function KpiTileCaption({ tile, compareNoun, loading, bare }: KpiTileCaptionProps) {
  const { figure, changePrefix, changeNote, tipLines } = tile
  const { change } = figure
  // A change wins over the note: when the figure has one, `changeNote` is dropped even if it is
  // given.
  const note = change ? undefined : changeNote
  // The note is repeated in the tooltip because the caption is cut off when it is too long. The
  // note "No figure" with the tip lines "A" and "B" reads "No figure · A · B".
  const tips = note ? [note, ...tipLines] : tipLines
  // The caption takes a tab stop only when there is a tooltip to reach. Its hidden text holds the
  // tip lines but not the note, which stands in the visible text already; for the same reason the
  // tooltip isn't announced as a description below.
  const caption = (
    <p
      tabIndex={tips.length > 0 ? 0 : undefined}
      data-loading={loading ? '' : undefined}
      className="flex min-h-5 min-w-0 items-center gap-1.5 text-secondary type-caption"
    >
      {loading && <FoundationSpinner size="xs" tone="muted" />}
      <span className={cx('truncate', loading && 'opacity-50')}>
        {note ?? (
          <>
            {change && changePrefix}
            <LeadershipChangeChip change={change} className="min-w-0!" />
            {change && !bare && ` · ${compareNoun}`}
          </>
        )}
        {tipLines.length > 0 && <span className="sr-only">. {tipLines.join('. ')}</span>}
      </span>
    </p>
  )
  // Without tips the plain caption is enough, and an empty tooltip is avoided.
  if (tips.length === 0) return caption
  return (
    <Tooltip label={tips.join(' · ')} tapToOpen={note !== undefined || figure.value === null} describesTrigger={false}>
      {caption}
    </Tooltip>
  )
}
