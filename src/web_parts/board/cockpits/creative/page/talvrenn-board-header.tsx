/*
 * Draws the top of the page: the view switch, the heading, the makers switch and the source label.
 * It holds no state of its own; choices go up through the callbacks and come back as props. The
 * internal view has its own heading and no makers switch. Where the maker isn't known, that switch
 * shows 'overall' and gives its own reason for being disabled, ahead of the general lock.
 */
import { SegmentedChoice } from '../../../blocks/segmented-choice'
import { MetaMark } from '../cards/fold-card'
import { MAKER_OPTIONS, TALVRENN_BOARD_COPY, TALVRENN_BOARD_SOURCE_LABEL, VIEW_OPTIONS } from '../copy'
import type { Audience, MakerChoice } from '../records'

type TalvrennBoardHeaderProps = {
  readonly clientName: string
  readonly view: Audience
  /** Those that the person may choose. */
  readonly audiences: readonly Audience[]
  readonly onView: (view: Audience) => void
  readonly makers: MakerChoice
  readonly onMakers: (makers: MakerChoice) => void
  readonly makerKnown: boolean
  /** Why nothing can be chosen. */
  readonly lockedReason?: string | null
}

export function TalvrennBoardHeader(props: TalvrennBoardHeaderProps) {
  const { clientName, view, audiences, onView, makers, onMakers, makerKnown, lockedReason = null } = props
  const copy = TALVRENN_BOARD_COPY
  // Filtering the options keeps their own order, so the order of `audiences` has no effect here,
  // and an audience without an option isn't offered.
  const offered = VIEW_OPTIONS.filter(({ value }) => audiences.includes(value))
  return (
    <div className="flex min-w-0 flex-col items-start gap-3">
      <SegmentedChoice
        label={copy.viewLabel}
        options={offered}
        value={view}
        onChange={onView}
        disabledReason={lockedReason}
        look="joined"
      />
      <div className="flex w-full flex-wrap items-center gap-x-4 gap-y-2">
        <h2 className="min-w-0 wrap-anywhere type-page">{view === 'internal' ? copy.internalHeading : clientName}</h2>
        {view !== 'internal' && (
          <SegmentedChoice
            label={copy.makersLabel}
            options={MAKER_OPTIONS}
            value={makerKnown ? makers : 'overall'}
            onChange={onMakers}
            disabledReason={makerKnown ? lockedReason : copy.makersUnknown}
          />
        )}
        <span data-tip="Source" className="ml-auto flex items-center gap-1.5 text-muted type-caption">
          <MetaMark />
          {TALVRENN_BOARD_SOURCE_LABEL}
        </span>
      </div>
    </div>
  )
}
