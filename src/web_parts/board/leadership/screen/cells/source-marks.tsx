/*
 * Shows where a value comes from, as a bare icon beside a cell or as a chip that can also carry
 * the source's name. Both build their sentence the same way, and use it for the tip and for the
 * accessible name. Two kinds are drawn with a connector's mark, the others with icons made here.
 * The name and sentence tables are keyed by kind, so a new kind doesn't compile until it has both.
 */
import { FileSpreadsheet, FileText, type LucideIcon, Table2, User, Users } from 'lucide-react'
import { cx } from '../../../../../renderer/shared/cx'
import { makeIcon } from '../../../../kit/icons/make-icon'
import { Tooltip } from '../../../../kit/overlays/tooltip'
import { CONNECTOR_PRESENTATION } from '../../../charts/presentation'
import { ConnectorMark } from '../../../views/marks/connector-mark'

/** Where a figure of the board comes from. */
export type SourceKind = 'harvest' | 'quickbooks' | 'directory' | 'client' | 'contract' | 'model' | 'zelnorBudget'

/**
 * The visible text of a chip. It is `aria-hidden` there, since the accessible name already holds
 * the full sentence.
 */
const SOURCE_NAME: Readonly<Record<SourceKind, string>> = {
  harvest: 'Harvest',
  quickbooks: 'QuickBooks',
  directory: 'People',
  client: 'Client list',
  contract: 'Contract',
  model: 'Model',
  zelnorBudget: 'Budget sheet',
}

const SOURCE_SENTENCE: Readonly<Record<SourceKind, string>> = {
  harvest: 'Hours tracked in Harvest.',
  quickbooks: 'From QuickBooks.',
  directory: 'From the list of people.',
  client: 'From the client list.',
  contract: 'From the client’s contract.',
  model: 'From the board’s model.',
  zelnorBudget: 'From the budget sheet.',
}

/**
 * `why` is added after a finished sentence, so it has to be a sentence itself: "From QuickBooks.
 * Without taxes." An empty one is ignored.
 */
function sourceSentence(source: SourceKind, why?: string): string {
  return why ? `${SOURCE_SENTENCE[source]} ${why}` : SOURCE_SENTENCE[source]
}

const iconOf = (glyph: LucideIcon) => makeIcon(glyph)
/**
 * Made once, when the module loads. Making them while rendering would give React a new component
 * type each time, and it would remount the icon.
 */
const DRAWN_ICONS = {
  directory: iconOf(Users),
  client: iconOf(User),
  contract: iconOf(FileText),
  model: iconOf(Table2),
  zelnorBudget: iconOf(FileSpreadsheet),
}

function SourceIcon({ source }: { readonly source: SourceKind }) {
  // Returning here also narrows `source` to the kinds that `DRAWN_ICONS` has keys for. A connector
  // without a presentation passes null as its path.
  if (source === 'harvest' || source === 'quickbooks') {
    return <ConnectorMark iconPath={CONNECTOR_PRESENTATION[source]?.iconPath ?? null} size="xs" variant="bare" />
  }
  const Icon = DRAWN_ICONS[source]
  return Icon ? <Icon size={12} className="shrink-0" /> : null
}

/** Beside a value that nobody changed. */
export function CellSourceMark({ source }: { readonly source: SourceKind }) {
  const sentence = sourceSentence(source)
  return (
    <span
      role="img"
      aria-label={sentence}
      data-tip={sentence}
      className="grid size-5 shrink-0 place-items-center text-muted [&>img]:grayscale group-hover/row:[&>img]:grayscale-0"
    >
      <SourceIcon source={source} />
    </span>
  )
}

type SourceChipProps = {
  readonly source: SourceKind
  /** What else there is to say about the source. */
  readonly why?: string
  /**
   * Hides the name and makes the chip a fixed square; the tooltip and the accessible name keep the
   * sentence.
   */
  readonly iconOnly?: boolean
  /**
   * Goes before the sentence in the accessible name only: "Revenue" with `quickbooks` reads
   * "Revenue. From QuickBooks."
   */
  readonly label?: string
}

/** In the head of a panel, or beside what a whole column or figure is about. */
export function SourceChip({ source, why, iconOnly = false, label }: SourceChipProps) {
  const sentence = sourceSentence(source, why)
  return (
    <Tooltip label={sentence} tapToOpen describesTrigger={false}>
      <span
        role="img"
        aria-label={label ? `${label}. ${sentence}` : sentence}
        data-source={source}
        // biome-ignore lint/a11y/noNoninteractiveTabindex: its tooltip must be reachable by keyboard.
        tabIndex={0}
        className={cx(
          'touch-target inline-flex h-5.5 shrink-0 items-center justify-center gap-1 rounded-tick border border-border text-secondary type-caption',
          iconOnly ? 'w-5.5' : 'px-1.5',
        )}
      >
        <SourceIcon source={source} />
        {!iconOnly && <span aria-hidden>{SOURCE_NAME[source]}</span>}
      </span>
    </Tooltip>
  )
}
