/*
 * Draws the pickers of a board's declared controls in declaration order and reports each choice
 * through `onChange` under the control's key. What a picker shows comes from `resolved`, the state
 * the board was drawn with, and for dates, weeks and comparisons from the picked `values` as well.
 * A date range and a comparison, sometimes with a store, can merge into one pill. Each place in
 * the row has an error boundary of its own, which tries again once either of those two inputs is
 * replaced. A separate helper reads from a board's spec whether a store choice affects its
 * figures.
 */
import { type ReactNode, useEffect, useEffectEvent, useId, useRef } from 'react'
import { ErrorBoundary } from '../../../renderer/shared/layout/error-boundary'
import { useMinuteClock } from '../../kit/use-minute-clock'
import { connectorDisplayName } from '../charts/presentation'
import type { A2uiControlValue, A2uiControlValues, TripleWhaleAttributionModelId } from '../contract/control-values'
import type { DeclaredControl, DeclaredControls } from '../contract/declared-controls'
import type { ResolvedControls } from '../contract/resolved-controls'
import { type A2uiSurfaceSpec, a2uiDescriptorLeaves, ownEntry } from '../contract/surface-spec'
import { BOARD_CONTROLS_COPY } from './board-controls-copy'
import { controlName } from './control-names'
import { A2uiControlsHistory, type ControlsHistory } from './controls-history'
import { a2uiBenchmarkSavedValue, a2uiBenchmarkWindow, a2uiDayInZone } from './days/benchmarks'
import type { BoardDays } from './days/date-ranges'
import { a2uiSourceCaption } from './picker-labels'
import {
  accountControlOf,
  benchmarkOf,
  clientChoiceOf,
  dateRangeOf,
  drawnDaysOf,
  drawnOfKind,
  weekRangeOf,
} from './picker-values'
import { A2uiBenchmarkPicker } from './pickers/benchmark-picker'
import {
  A2uiAccountPicker,
  A2uiFilterPicker,
  A2uiModelPicker,
  A2uiSourcePicker,
  A2uiStorePicker,
} from './pickers/choice-pickers'
import { A2uiClientPicker } from './pickers/client-picker'
import { A2uiDateRangePicker } from './pickers/date-range-picker'
import { A2uiBoardFilterPill, type FilterPillKeys, filterPillCarriesStore, filterPillKeys } from './pickers/filter-pill'
import { A2uiViewSwitch } from './pickers/view-switch'
import { A2uiWeekRangePicker } from './pickers/week-range-picker'

export type BoardControls = {
  readonly declared: DeclaredControls
  readonly resolved: ResolvedControls | undefined
  /**
   * Keyed like `declared`. The error boundaries compare this object by identity, so a choice must
   * produce a new object: changing it in place would leave a crashed picker stuck on its message.
   */
  readonly values: A2uiControlValues
  readonly canEdit: boolean
  /** Why nothing can be chosen. Empty when it can. */
  readonly disabledReason: string
  /** The changes of the controls. `null` shows none. */
  readonly history: ControlsHistory | null
  readonly onChange: (key: string, value: A2uiControlValue) => void
  readonly showsStoreScope: boolean
}

/** A board's pickers, with what it was drawn for. */
export function A2uiBoardControlsRow({ controls }: { readonly controls: BoardControls }) {
  const { declared, resolved, values, history } = controls
  const now = useMinuteClock()
  // The day for controls that name no time zone, and for the caption.
  const today = a2uiDayInZone(now, 'UTC')
  const caption = a2uiSourceCaption(resolved, today)
  const pill = pillOf(controls)
  // Keys come in declaration order, so the pill takes the place of whichever carried control is
  // declared first. Without a pill nothing matches and this stays undefined.
  const pillPosition = Object.keys(declared).find((key) => pill?.carried.includes(key))
  return (
    <section aria-label={BOARD_CONTROLS_COPY.controls} className="grid min-w-0 gap-2">
      <div className="flex min-w-0 flex-wrap items-end gap-x-3 gap-y-2">
        {Object.entries(declared).map(([key, control]) => {
          // The other controls in the pill are skipped here, or they would appear a second time as
          // pickers of their own.
          if (pill?.carried.includes(key) && key !== pillPosition) return null
          // A range with a time zone has its own today. At 23:30 UTC on March 5, a range in
          // Asia/Tokyo is already on March 6 while the other controls are still on March 5.
          const day = control.kind === 'dateRange' && control.timeZone ? a2uiDayInZone(now, control.timeZone) : today
          const retry = { shown: resolved, picked: values }
          return (
            <OwnBoundary key={key} name={controlName(control)} {...retry}>
              {pill && key === pillPosition ? (
                <BoardPill controls={controls} keys={pill.keys} today={day} />
              ) : (
                <ControlPicker controls={controls} controlKey={key} control={control} today={day} />
              )}
            </OwnBoundary>
          )
        })}
      </div>
      {caption && <p className="text-muted type-caption">{caption}</p>}
      {history && <A2uiControlsHistory history={history} declared={declared} drawn={resolved} />}
    </section>
  )
}

/** The controls that share one button. Without readable dates, each has its own. */
function pillOf({ declared, resolved, values }: BoardControls) {
  const keys = filterPillKeys(declared)
  // The pill needs both its dates and its comparison. If either can't be read from what was drawn,
  // the controls fall back to separate pickers, where the unreadable one draws nothing and the
  // other still works.
  if (!keys || !dateRangeOf(keys.dateRange, values, resolved) || !drawnOfKind(keys.compare, resolved, 'compare')) {
    return null
  }
  // A store that the pill doesn't carry is left out of `carried`, so the row goes on to draw it as
  // a picker of its own.
  const store = filterPillCarriesStore(keys, resolved) ? keys.store : null
  return { keys, carried: [keys.dateRange, keys.compare, ...(store === null ? [] : [store])] }
}

type BoardPillProps = { readonly controls: BoardControls; readonly keys: FilterPillKeys; readonly today: string }

function BoardPill({ controls, keys, today }: BoardPillProps) {
  const { declared, resolved, values, disabledReason, onChange, showsStoreScope } = controls
  const id = useId()
  return (
    <A2uiBoardFilterPill
      id={id}
      keys={keys}
      declared={declared}
      values={values}
      drawn={resolved}
      today={today}
      disabledReason={disabledReason}
      onChange={(changes) => {
        // One confirmation in the pill can change several controls, and each becomes a separate
        // `onChange` call in the same event. The receiver has to build each update on the one
        // before it, or the last call would undo the others.
        for (const [key, value] of Object.entries(changes)) onChange(key, value)
      }}
      showsStore={showsStoreScope}
    />
  )
}

type ControlPickerProps = {
  readonly controls: BoardControls
  readonly controlKey: string
  readonly control: DeclaredControl
  readonly today: string
}

/** The picker of one control. A control that the board wasn't drawn with has none. */
function ControlPicker({ controls, controlKey: key, control, today }: ControlPickerProps): ReactNode {
  const { resolved, values, disabledReason } = controls
  const id = useId()
  const label = controlName(control)
  // Binds the key, so the pickers below deal only in values. `null` puts the control back to its
  // default.
  const change = (value: A2uiControlValue) => controls.onChange(key, value)
  const picker = { id, label, disabledReason }
  switch (control.kind) {
    case 'dateRange': {
      const value = dateRangeOf(key, values, resolved)
      if (!value) return null
      const { presets, defaultPreset } = control
      // The picker gets the chosen range and, apart from it, the days that the board was really
      // drawn for.
      const dates = { value, drawnDays: drawnDaysOf(key, value, resolved), today, presets, defaultPreset }
      return <A2uiDateRangePicker {...dates} {...picker} onChange={change} />
    }
    case 'weekRange': {
      const value = weekRangeOf(key, values, resolved)
      return value && <A2uiWeekRangePicker {...{ value, today, disabledReason }} onChange={change} />
    }
    case 'compare':
      // The board must have been drawn with a comparison for this to appear, but the value shown
      // also takes the picked values into account.
      return (
        drawnOfKind(key, resolved, 'compare') && (
          <A2uiBenchmarkPicker
            id={id}
            disabledReason={disabledReason}
            value={benchmarkOf(key, values, resolved)}
            seedDays={benchmarkSeedDays(resolved)}
            today={today}
            onChange={(benchmark) => change(a2uiBenchmarkSavedValue(benchmark))}
          />
        )
      )
    case 'filter': {
      const drawn = drawnOfKind(key, resolved, 'filter')
      // The picker deals in bare strings and the board in wrapped values: "Email" is sent as `{
      // choice: 'Email' }`. Clearing sends a plain `null`, not a wrapped one, because only that
      // stands for the default. Stores and accounts work the same way.
      const pick = (choice: string | null) => change(choice === null ? null : { choice })
      // Shows the drawn value, not the picked one, so the picker moves only once the board is
      // drawn with the new choice.
      return drawn && <A2uiFilterPicker {...picker} choices={control.choices} value={drawn.value} onChange={pick} />
    }
    case 'store': {
      const drawn = drawnOfKind(key, resolved, 'store')
      const pick = (store: string | null) => change(store === null ? null : { store })
      if (!drawn) return null
      const { choices, names, store } = drawn
      // The drawn store may come without a list of choices, and the picker then gets an empty one.
      return <A2uiStorePicker {...picker} choices={choices ?? []} names={names} value={store} onChange={pick} />
    }
    case 'client': {
      const drawn = clientChoiceOf(key, resolved)
      // There is no `null` case here, since the picker reports a client each time. The id is
      // renamed because `id` already names the element.
      const pick = ({ id: client }: { readonly id: string }) => change({ client })
      return drawn && <A2uiClientPicker {...picker} choices={drawn.choices} value={drawn.client} onChange={pick} />
    }
    case 'view': {
      const drawn = drawnOfKind(key, resolved, 'view')
      // A withheld control was resolved but isn't offered to the reader, so it gets no picker. The
      // source below follows the same rule.
      if (!drawn || drawn.withheld) return null
      const { view, clients } = drawn
      return (
        <A2uiViewSwitch
          value={view}
          clients={clients}
          disabledReason={disabledReason}
          onChange={(next) => change({ view: next })}
        />
      )
    }
    case 'source': {
      const drawn = drawnOfKind(key, resolved, 'source')
      if (!drawn || drawn.withheld) return null
      const { choices, source } = drawn
      return (
        <A2uiSourcePicker {...picker} choices={choices} value={source} onChange={(next) => change({ source: next })} />
      )
    }
    case 'account': {
      const drawn = accountControlOf(key, resolved)
      if (!drawn) return null
      return (
        <A2uiAccountPicker
          {...picker}
          scopeLine={connectorDisplayName(drawn.connectorType)}
          choices={drawn.choices}
          value={drawn.account}
          onChange={(account) => change(account === null ? null : { account })}
        />
      )
    }
    case 'attributionModel': {
      const drawn = drawnOfKind(key, resolved, 'attributionModel')
      const pick = (model: TripleWhaleAttributionModelId) => change({ model })
      return drawn && <A2uiModelPicker {...picker} choices={drawn.choices} value={drawn.model} onChange={pick} />
    }
  }
}

/** The days before those of the board. */
function benchmarkSeedDays(drawn: ResolvedControls | undefined): BoardDays | null {
  // With several ranges, the first one drawn decides. A board without a range, or one that isn't
  // resolved yet, gives the picker no days to start from.
  const dates = Object.values(drawn ?? {}).find(
    (control) => control.kind === 'dateRange' || control.kind === 'weekRange',
  )
  return dates ? a2uiBenchmarkWindow(dates, { kind: 'previous_period' }) : null
}

type OwnBoundaryProps = {
  readonly name: string
  /**
   * Only compared by identity and never read, which is why `unknown` is enough for this and for
   * `picked`.
   */
  readonly shown: unknown
  readonly picked: unknown
  readonly children: ReactNode
}

/** What the server sent for one control can crash its picker, never the others. */
function OwnBoundary({ name, shown, picked, children }: OwnBoundaryProps) {
  return (
    <ErrorBoundary
      fallback={(retry) => <UnreadableControl name={name} shown={shown} picked={picked} onRetry={retry} />}
    >
      {children}
    </ErrorBoundary>
  )
}

type UnreadableControlProps = Omit<OwnBoundaryProps, 'children'> & { readonly onRetry: () => void }

/** Tries again once the board is drawn with other controls. */
function UnreadableControl({ name, shown, picked, onRetry }: UnreadableControlProps) {
  // A ref keeps its first value through later renders, so this remembers the inputs that the
  // picker crashed with.
  const failedWith = useRef({ shown, picked })
  // Lets the effect call the newest `onRetry` without depending on it. The boundary may pass a new
  // function at each render, and that alone is no reason to try again.
  const retry = useEffectEvent(onRetry)
  useEffect(() => {
    // Both are equal on mount, so the first run does nothing. Retrying there would crash the
    // picker again on the same inputs and could go round in a loop.
    if (shown !== failedWith.current.shown || picked !== failedWith.current.picked) retry()
  }, [shown, picked])
  return <p className="text-muted type-caption">{BOARD_CONTROLS_COPY.unreadable(name)}</p>
}

/** Whether a board shows figures that its choice of a store changes. */
export function a2uiBoardShowsStoreScope({ dataModel, controls }: A2uiSurfaceSpec): boolean {
  // Entries derived from others are opened down to their leaves, because the leaves are what name
  // the controls they depend on.
  const leaves = Object.values(dataModel.sources).flatMap(a2uiDescriptorLeaves)
  const followed = leaves.flatMap(({ dependsOnControls = [] }) => dependsOnControls)
  // A declared store control isn't enough: some leaf has to depend on it. Keys without a
  // declaration are passed over.
  return followed.some((key) => ownEntry(controls, key)?.kind === 'store')
}
