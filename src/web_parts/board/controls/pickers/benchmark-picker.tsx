/*
 * Shows on a button what a board is compared with, and opens a form to pick another benchmark or
 * none. The form works on a choice plus two days, held by `useRangeChoice`. Submitting turns them
 * back into one benchmark, hands it to `onChange` and closes the dialog, while cancelling just
 * closes it.
 */
import { A2UI_BENCHMARKS, type A2uiBenchmark, type A2uiBenchmarkKind } from '../../contract/control-values'
import { BENCHMARK_LABEL, BOARD_CONTROLS_COPY } from '../board-controls-copy'
import type { BoardDays } from '../days/date-ranges'
import { benchmarkButtonLabel } from '../picker-labels'
import { FormPicker, PickerText } from './picker-button'
import { NO_DAYS, PickerForm, RangeGroup, useRangeChoice } from './range-fields'

/**
 * The form's choice for no benchmark. It stays inside the form: `null` becomes this text on the
 * way in, and the text becomes `null` again on submit.
 */
const NONE = 'none'

export const BENCHMARK_OPTIONS = A2UI_BENCHMARKS.map((kind) => ({ value: kind, label: BENCHMARK_LABEL[kind] }))

type BenchmarkPickerProps = {
  readonly id: string
  /** `null` compares with nothing. */
  readonly value: A2uiBenchmark | null
  /** Where dates of one's own begin. */
  readonly seedDays: BoardDays | null
  readonly today: string
  readonly disabledReason: string
  readonly onChange: (benchmark: A2uiBenchmark | null) => void
}

export function A2uiBenchmarkPicker({ id, disabledReason, onChange, ...form }: BenchmarkPickerProps) {
  const text = benchmarkButtonLabel(form.value)
  return (
    <FormPicker
      id={id}
      caption={BOARD_CONTROLS_COPY.benchmarkLegend}
      name={`${BOARD_CONTROLS_COPY.benchmarkLegend} ${text}`}
      text={<PickerText>{text}</PickerText>}
      disabledReason={disabledReason}
      dialogLabel={BOARD_CONTROLS_COPY.benchmarkDialogLabel}
    >
      {(close) => (
        <A2uiBenchmarkForm
          {...form}
          onApply={(next) => {
            onChange(next)
            close()
          }}
          onCancel={close}
        />
      )}
    </FormPicker>
  )
}

type BenchmarkFormProps = Pick<BenchmarkPickerProps, 'value' | 'seedDays' | 'today'> & {
  readonly onApply: (benchmark: A2uiBenchmark | null) => void
  readonly onCancel: () => void
}

function A2uiBenchmarkForm({ value, seedDays, today, onApply, onCancel }: BenchmarkFormProps) {
  const range = useRangeChoice<A2uiBenchmarkKind | typeof NONE>(
    value?.kind ?? NONE,
    benchmarkDaysOf(value, seedDays),
    today,
  )
  return (
    <PickerForm
      onCancel={onCancel}
      onSubmit={() => {
        const { choice, days } = range
        // Nothing is applied, and the dialog isn't closed, while no choice is made or
        // `range.check()` fails.
        if (choice !== null && range.check()) onApply(choice === NONE ? null : benchmarkFrom(choice, days))
      }}
    >
      <RangeGroup
        legend={BOARD_CONTROLS_COPY.benchmarkChoicesLabel}
        options={[{ value: NONE, label: BOARD_CONTROLS_COPY.benchmarkNone }, ...BENCHMARK_OPTIONS]}
        range={range}
        dayLabels={[BOARD_CONTROLS_COPY.benchmarkFrom, BOARD_CONTROLS_COPY.benchmarkTo]}
        today={today}
      />
    </PickerForm>
  )
}

/** The days that a form over a benchmark begins with. */
export function benchmarkDaysOf(benchmark: A2uiBenchmark | null, seedDays: BoardDays | null): BoardDays {
  // A custom benchmark reopens with its own days. A named one carries none, so the seed days are
  // used, and `NO_DAYS` when there are no seed days either.
  if (benchmark?.kind === 'custom') return { start: benchmark.start, end: benchmark.end }
  return seedDays ?? NO_DAYS
}

export function benchmarkFrom(kind: A2uiBenchmarkKind, { start, end }: BoardDays): A2uiBenchmark {
  // A named kind drops the days in the fields, since `a2uiBenchmarkWindow` works out its days from
  // the board's range.
  return kind === 'custom' ? { kind, start, end } : { kind }
}
