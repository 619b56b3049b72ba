/*
 * Joins a board's date range, comparison and store in one button with one form. The keys of the
 * three controls are picked from the declared controls, and their present values come from the
 * saved values and what was drawn. The form keeps a draft of each part and on Apply reports only
 * the parts that differ. Those are then turned into saved values under their control keys and sent
 * up in a single call. A disabled reason locks dates and comparison but leaves the store open to
 * change.
 */
import { ListFilter } from 'lucide-react'
import { useState } from 'react'
import type {
  A2uiBenchmark,
  A2uiBenchmarkKind,
  A2uiControlValues,
  A2uiDateRangePreset,
} from '../../contract/control-values'
import type { DeclaredControls } from '../../contract/declared-controls'
import type { ResolvedControls } from '../../contract/resolved-controls'
import { ownEntry } from '../../contract/surface-spec'
import { BOARD_CONTROLS_COPY } from '../board-controls-copy'
import { a2uiBenchmarkSavedValue, a2uiBenchmarkWindow } from '../days/benchmarks'
import type { BoardDays } from '../days/date-ranges'
import { daysOfRange, filterPillLabel, storeNameOf } from '../picker-labels'
import { benchmarkOf, type DateRangeValue, dateRangeOf, drawnDaysOf, drawnOfKind } from '../picker-values'
import { BENCHMARK_OPTIONS, benchmarkDaysOf, benchmarkFrom } from './benchmark-picker'
import { offeredSpan, spanOptions, useSpanChoice } from './date-range-picker'
import { FormPicker, PickerText } from './picker-button'
import { CUSTOM, PickerForm, RadioGroup, RangeGroup, useRangeChoice } from './range-fields'

export type FilterPillKeys = { readonly dateRange: string; readonly compare: string; readonly store: string | null }

/** One button can stand for the first dates, comparison and store of a board. It needs the first two. */
export function filterPillKeys(declared: DeclaredControls): FilterPillKeys | null {
  // Takes the first key of that kind in the object's key order. With two date ranges declared, the
  // pill stands for the first and says nothing of the second.
  const first = (kind: string) => Object.keys(declared).find((key) => declared[key]?.kind === kind)
  const [dateRange, compare] = [first('dateRange'), first('compare')]
  if (dateRange === undefined || compare === undefined) return null
  return { dateRange, compare, store: first('store') ?? null }
}

/** Whether the pill offers the board's stores too. */
export function filterPillCarriesStore({ store }: FilterPillKeys, drawn: ResolvedControls | undefined): boolean {
  // A store control with no choices, or with an empty list of them, counts as not carried.
  return store !== null && Boolean(drawnOfKind(store, drawn, 'store')?.choices?.length)
}

type BoardFilterPillProps = {
  readonly id: string
  readonly keys: FilterPillKeys
  readonly declared: DeclaredControls
  readonly values: A2uiControlValues
  readonly drawn: ResolvedControls | undefined
  readonly today: string
  readonly disabledReason: string
  /** All that was changed, at once. */
  readonly onChange: (changes: A2uiControlValues) => void
  readonly showsStore: boolean
}

export function A2uiBoardFilterPill(props: BoardFilterPillProps) {
  const { id, keys, declared, values, drawn, today, disabledReason, onChange, showsStore } = props
  const range = dateRangeOf(keys.dateRange, values, drawn)
  // Without a range to show there is no pill. This component calls no hooks itself, so the early
  // return is allowed; a hook added below it would break React's rule of a fixed order.
  if (!range) return null
  const control = ownEntry(declared, keys.dateRange)
  // The presets exist only on a control of kind `dateRange`. Otherwise both stay undefined and the
  // form falls back to the standard list.
  const { presets, defaultPreset } = control?.kind === 'dateRange' ? control : {}
  const span = offeredSpan(range, { presets, defaultPreset })
  // Looked up with the offered span, not the raw range, so that the drawn days belong to the range
  // on the button.
  const drawnDays = drawnDaysOf(keys.dateRange, span, drawn)
  const store = keys.store === null ? null : drawnOfKind(keys.store, drawn, 'store')

  // Translates the form's parts into entries by control key. A change of `{ store: null }` becomes
  // a null under the store's key, while a missing store adds no entry.
  function apply(change: FilterPillChange) {
    const changes = {
      ...(change.span && { [keys.dateRange]: change.span }),
      ...(change.benchmark && { [keys.compare]: a2uiBenchmarkSavedValue(change.benchmark) }),
      ...(change.store !== undefined &&
        keys.store !== null && { [keys.store]: change.store === null ? null : { store: change.store } }),
    }
    // Apply without any difference closes the form but doesn't reach the board.
    if (Object.keys(changes).length > 0) onChange(changes)
  }

  return (
    <A2uiFilterPill
      id={id}
      span={span}
      drawnDays={drawnDays}
      presets={presets}
      benchmark={benchmarkOf(keys.compare, values, drawn)}
      seedDays={a2uiBenchmarkWindow(drawnDays ?? daysOfRange(span, today), { kind: 'previous_period' })}
      storeName={showsStore && store ? storeNameOf(store.store, store.names) : null}
      stores={store?.choices?.length ? { choices: store.choices, names: store.names, value: store.store } : null}
      today={today}
      disabledReason={disabledReason}
      onApply={apply}
    />
  )
}

type StoreOffer = {
  readonly choices: readonly string[]
  readonly names: Readonly<Record<string, string>> | undefined
  readonly value: string | null
}

/** Holds only what was changed. */
type FilterPillChange = {
  readonly span?: DateRangeValue
  readonly benchmark?: A2uiBenchmark
  /**
   * Undefined means untouched and null means that the choice without a store was picked, so a
   * plain truth test would lose the second.
   */
  readonly store?: string | null
}

type FormProps = {
  readonly span: DateRangeValue
  readonly drawnDays: BoardDays | null
  readonly presets?: readonly A2uiDateRangePreset[] | undefined
  readonly benchmark: A2uiBenchmark | null
  /**
   * The previous period of the shown span, from which the comparison's two days can start.
   */
  readonly seedDays: BoardDays | null
  readonly stores: StoreOffer | null
  readonly today: string
  /** Why dates and comparison can't be changed. The store is a viewer's own choice. */
  readonly disabledReason: string
  readonly onApply: (change: FilterPillChange) => void
}

type FilterPillProps = FormProps & { readonly id: string; readonly storeName: string | null }

/**
 * With stores on offer the button stays usable despite a `disabledReason`. The form still gets the
 * reason and locks the two range groups itself.
 */
function A2uiFilterPill({ id, storeName, ...form }: FilterPillProps) {
  const { span, drawnDays, today, benchmark, stores, disabledReason, onApply } = form
  const text = filterPillLabel({ span, days: drawnDays ?? daysOfRange(span, today), today, benchmark, storeName })
  return (
    <FormPicker
      id={id}
      caption={BOARD_CONTROLS_COPY.filterPillName}
      name={`${BOARD_CONTROLS_COPY.filterPillName}: ${text}`}
      text={
        <>
          <ListFilter aria-hidden size={14} strokeWidth={1.5} className="shrink-0" />
          <PickerText>{text}</PickerText>
        </>
      }
      disabledReason={stores ? '' : disabledReason}
      dialogLabel={BOARD_CONTROLS_COPY.filterPillDialogLabel}
    >
      {(close) => (
        <A2uiFilterPillForm
          {...form}
          onApply={(change) => {
            onApply(change)
            close()
          }}
          onCancel={close}
        />
      )}
    </FormPicker>
  )
}

function A2uiFilterPillForm(props: FormProps & { readonly onCancel: () => void }) {
  const { span, drawnDays, presets, benchmark, seedDays, stores, today, disabledReason, onApply, onCancel } = props
  // The dates and the comparison are separate drafts, each with its own choice, days and problem.
  // Their starting values are read when the form mounts.
  const spans = useSpanChoice(span, drawnDays, today)
  const against = useRangeChoice<A2uiBenchmarkKind>(
    benchmark?.kind ?? null,
    benchmarkDaysOf(benchmark, seedDays),
    today,
  )
  const [store, setStore] = useState(stores?.value ?? null)
  // Null comes first, as the choice of no single store. Radio values must be strings, so the group
  // uses the place in this list: with stores a and b, place 2 is b and place 0 is null.
  const storeChoices = [null, ...(stores?.choices ?? [])]

  function submit() {
    // The array runs both checks before either result is looked at. Joined with `&&`, a problem in
    // the dates would hide one in the comparison.
    const areValid = [spans.check(), against.check()] // Both say what is wrong.
    // Invalid days hold the form back only when they can be edited. When they are locked, a viewer
    // must still be able to apply another store.
    if (disabledReason === '' && areValid.includes(false)) return
    // Gives null when nothing is chosen, and the spread below then leaves the part out.
    const nextSpan = spans.choice === CUSTOM ? spans.days : spans.choice && { preset: spans.choice }
    const nextBenchmark = against.choice && benchmarkFrom(against.choice, against.days)
    // The locked parts are left out here as well, whatever their drafts hold. The store depends
    // only on whether there are stores and whether it changed.
    const mayChange = disabledReason === ''
    onApply({
      ...(mayChange && nextSpan && !isSame(nextSpan, span) && { span: nextSpan }),
      ...(mayChange && nextBenchmark && !isSame(nextBenchmark, benchmark) && { benchmark: nextBenchmark }),
      ...(stores && store !== stores.value && { store }),
    })
  }

  return (
    <PickerForm onSubmit={submit} onCancel={onCancel}>
      <RangeGroup
        legend={BOARD_CONTROLS_COPY.filterPillSpanLegend}
        options={spanOptions(presets)}
        range={spans}
        dayLabels={[BOARD_CONTROLS_COPY.dateRangeFrom, BOARD_CONTROLS_COPY.dateRangeTo]}
        today={today}
        disabledReason={disabledReason}
      />
      <RangeGroup
        legend={BOARD_CONTROLS_COPY.filterPillBenchmarkLegend}
        options={BENCHMARK_OPTIONS}
        range={against}
        dayLabels={[BOARD_CONTROLS_COPY.benchmarkFrom, BOARD_CONTROLS_COPY.benchmarkTo]}
        today={today}
        disabledReason={disabledReason}
      />
      {stores && (
        <RadioGroup
          legend={BOARD_CONTROLS_COPY.filterPillStoreLegend}
          options={storeChoices.map((shop, place) => ({
            value: String(place),
            label: storeNameOf(shop, stores.names),
          }))}
          value={String(storeChoices.indexOf(store))}
          onPick={(place) => setStore(storeChoices[Number(place)] ?? null)}
        />
      )}
    </PickerForm>
  )
}

/** Whether two spans, or two benchmarks, stand for the same. */
function isSame(next: Readonly<Record<string, unknown>>, current: Readonly<Record<string, unknown>> | null): boolean {
  // Takes the keys of both sides, so a field that only one has counts as a difference. A preset
  // and a pair of days are therefore never the same.
  const keys = Object.keys({ ...next, ...current })
  // Values are compared with `===`, which fits only flat objects of plain values. Against no
  // current value the answer is false, so a first benchmark counts as a change.
  return current !== null && keys.every((key) => next[key] === current[key])
}
