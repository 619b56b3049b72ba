/*
 * Shows who last changed a board's controls and, behind a button, a popover that lists the changes
 * as sentences. `describeChange` builds each sentence: it takes the control's name from the
 * declarations and has the old and the new value put into words. Values hold ids, so the names of
 * clients, stores and accounts are looked up in the controls the board was drawn with. The only
 * state is whether the popover is open.
 */
import { useRef, useState } from 'react'
import { mediumUtcDay } from '../../../renderer/shared/dates/utc-day'
import { FoundationButton } from '../../kit/controls/foundation-button'
import { Popover } from '../../kit/overlays/anchored-popover'
import { TRIPLE_WHALE_ATTRIBUTION_MODELS } from '../blocks/triple-whale/channel-figures'
import type { A2uiControlValue } from '../contract/control-values'
import type { DeclaredControlKind, DeclaredControls } from '../contract/declared-controls'
import type { ResolvedControls } from '../contract/resolved-controls'
import { ownEntry } from '../contract/surface-spec'
import { A2UI_VIEW_LABELS, BOARD_CONTROLS_COPY } from './board-controls-copy'
import { controlName } from './control-names'
import { a2uiBenchmarkOfValue } from './days/benchmarks'
import { benchmarkButtonLabel, dateRangeHistoryLabel, sourceLabel, storeNameOf, weekRangeLabel } from './picker-labels'
import { clientChoiceOf, drawnOfKind } from './picker-values'

export type ControlsChange = {
  readonly id: string
  /**
   * May name a control that the board no longer declares. The key itself is then shown as the
   * name.
   */
  readonly controlKey: string
  /** An instant. */
  readonly changedAt: string
  /** `null` is the control's default. */
  readonly previousValue: A2uiControlValue
  readonly newValue: A2uiControlValue
  /** Nothing for somebody who has left. */
  readonly changedBy: string | null
}

export type ControlsHistory = {
  readonly lastChange: ControlsChange | null
  /** Only the newest `limit` changes are listed. */
  readonly truncated: boolean
  readonly limit: number
  /**
   * Shown in the order given, as nothing is sorted here.
   */
  readonly entries: readonly ControlsChange[]
}

type ControlsHistoryProps = {
  readonly history: ControlsHistory
  readonly declared: DeclaredControls
  /** It knows the names of clients, stores and accounts. */
  readonly drawn: ResolvedControls | undefined
}

/** Who changed the board's controls last, with a list of the changes before. */
export function A2uiControlsHistory({ history, declared, drawn }: ControlsHistoryProps) {
  // The popover is anchored to this button.
  const trigger = useRef<HTMLButtonElement>(null)
  const [isOpen, setOpen] = useState(false)
  const { lastChange, truncated, limit, entries } = history
  // Without a last change neither the line nor the button appears, whatever `entries` holds. The
  // hooks have to stay above this return, because React needs them in the same order at each
  // render.
  if (!lastChange) return null
  return (
    <div className="flex flex-wrap items-center gap-2 text-muted type-caption">
      <span>{`Changed by ${whoChanged(lastChange)} on ${dayOf(lastChange)}`}</span>
      <FoundationButton
        ref={trigger}
        size="sm"
        aria-haspopup="dialog"
        aria-expanded={isOpen}
        onClick={() => setOpen(!isOpen)}
      >
        {BOARD_CONTROLS_COPY.historyButton}
      </FoundationButton>
      <Popover
        open={isOpen}
        anchorRef={trigger}
        align="end"
        maxHeight={320}
        ariaLabel={BOARD_CONTROLS_COPY.historyDialogLabel}
        onClose={() => setOpen(false)}
      >
        <div className="grid w-80 max-w-full gap-2 p-2">
          <p className="type-strong">
            {truncated ? BOARD_CONTROLS_COPY.historyHeadingTruncated(limit) : BOARD_CONTROLS_COPY.historyHeadingAll}
          </p>
          <ol className="grid gap-1.5 text-secondary">
            {entries.map((change) => (
              <li key={change.id}>{describeChange(change, declared, drawn)}</li>
            ))}
          </ol>
        </div>
      </Popover>
    </div>
  )
}

function whoChanged({ changedBy }: ControlsChange): string {
  return changedBy ?? 'somebody'
}

function dayOf({ changedAt }: ControlsChange): string {
  // The instant is shown as it stands when no day can be made of it.
  return mediumUtcDay(changedAt) ?? changedAt
}

/** "Mar 5, 2026, Maren: Dates from Last 28 days to Last month". */
export function describeChange(
  change: ControlsChange,
  declared: DeclaredControls,
  drawn: ResolvedControls | undefined,
): string {
  const { controlKey, previousValue, newValue } = change
  const control = ownEntry(declared, controlKey)
  const name = control ? controlName(control) : controlKey
  // Old and new value are both read by the kind that is declared now, which is undefined for a
  // control that is gone.
  const describe = (value: A2uiControlValue) => describeValue(value, control?.kind, controlKey, drawn)
  return `${dayOf(change)}, ${whoChanged(change)}: ${name} from ${describe(previousValue)} to ${describe(newValue)}`
}

function describeValue(
  value: A2uiControlValue,
  kind: DeclaredControlKind | undefined,
  key: string,
  drawn: ResolvedControls | undefined,
): string {
  // Filters go first because their `null` means all values and would otherwise be worded as the
  // default. A value of some other shape is worded as all, too.
  if (kind === 'filter') {
    return value !== null && typeof value === 'object' && 'choice' in value
      ? value.choice
      : BOARD_CONTROLS_COPY.filterAll
  }
  // This has to come before the checks with `in`, which throw on `null`.
  if (value === null) return BOARD_CONTROLS_COPY.valueDefault
  // A comparison can be saved as a plain boolean. That is tested before `in`, which throws on a
  // primitive as well.
  if (typeof value === 'boolean' || 'benchmark' in value) {
    return benchmarkButtonLabel(a2uiBenchmarkOfValue(value) ?? null)
  }
  // Reached only when the control isn't declared as a filter, for example because it was removed
  // after the change.
  if ('choice' in value) return value.choice
  if ('store' in value) return storeNameOf(value.store, drawnOfKind(key, drawn, 'store')?.names)
  if ('client' in value) {
    // A client who is no longer among the drawn choices is shown by id. Accounts fall back to
    // their value in the same way.
    return clientChoiceOf(key, drawn)?.choices.find(({ id }) => id === value.client)?.name ?? value.client
  }
  if ('account' in value) {
    const accounts = drawnOfKind(key, drawn, 'account')?.choices
    return accounts?.find((account) => account.value === value.account)?.label ?? value.account
  }
  if ('view' in value) return A2UI_VIEW_LABELS[value.view]
  if ('source' in value) return sourceLabel(value.source)
  if ('model' in value) return TRIPLE_WHALE_ATTRIBUTION_MODELS[value.model].label
  // A preset is recognised by its field, but a range with a start and an end needs the declared
  // kind. Without that kind it is worded as weeks, so this line must stay ahead of the last one.
  if ('preset' in value || kind === 'dateRange') return dateRangeHistoryLabel(value)
  return weekRangeLabel(value)
}
