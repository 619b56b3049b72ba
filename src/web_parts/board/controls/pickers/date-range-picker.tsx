/*
 * Shows a date range on a button and lets it be changed in a form, as a preset or as two days. The
 * saved value first becomes one that the control offers, and both the button text and the form
 * start from that. Edits stay in the form until Apply passes them up, and Cancel drops them. The
 * helpers for the offered span, its draft state and its options are exported because the filter
 * pill builds its date part from them.
 */
import type { A2uiDateRangePreset } from '../../contract/control-values'
import { BOARD_CONTROLS_COPY, DATE_RANGE_PRESET_LABEL } from '../board-controls-copy'
import {
  A2UI_STANDARD_DATE_RANGE_PRESETS,
  a2uiOfferedDateRangePreset,
  type BoardDays,
  type OfferedPresets,
} from '../days/date-ranges'
import { dateRangeButtonLabel, daysOfRange } from '../picker-labels'
import type { DateRangeValue } from '../picker-values'
import { FormPicker, PickerText } from './picker-button'
import { CUSTOM, PickerForm, RangeGroup, useRangeChoice } from './range-fields'

type DateRangePickerProps = {
  readonly id: string
  readonly label?: string
  readonly value: DateRangeValue
  /** The days that the board was drawn for with this value. */
  readonly drawnDays: BoardDays | null
  readonly today: string
  readonly disabledReason: string
  readonly presets?: readonly A2uiDateRangePreset[] | undefined
  readonly defaultPreset?: A2uiDateRangePreset | undefined
  readonly onChange: (value: DateRangeValue) => void
}

export function A2uiDateRangePicker(props: DateRangePickerProps) {
  const { id, label = BOARD_CONTROLS_COPY.dateRangeLegend, value, drawnDays, today, disabledReason, onChange } = props
  const { presets, defaultPreset } = props
  // Everything below uses `shown`, not `value`, so the button can't name a preset that is missing
  // from the form.
  const shown = offeredSpan(value, { presets, defaultPreset })
  const text = dateRangeButtonLabel(shown, today, drawnDays)
  return (
    <FormPicker
      id={id}
      caption={label}
      name={`${label} ${text}`}
      text={<PickerText>{text}</PickerText>}
      disabledReason={disabledReason}
      dialogLabel={BOARD_CONTROLS_COPY.dateRangeDialogLabel}
    >
      {(close) => (
        <A2uiDateRangeForm
          value={shown}
          drawnDays={drawnDays}
          today={today}
          presets={presets}
          onApply={(next) => {
            // Called on each valid Apply, even when the range is the same as before. `close` then
            // also gives the focus back to the button.
            onChange(next)
            close()
          }}
          onCancel={close}
        />
      )}
    </FormPicker>
  )
}

type DateRangeFormProps = {
  readonly value: DateRangeValue
  readonly drawnDays: BoardDays | null
  readonly today: string
  readonly presets: readonly A2uiDateRangePreset[] | undefined
  readonly onApply: (value: DateRangeValue) => void
  readonly onCancel: () => void
}

function A2uiDateRangeForm({ value, drawnDays, today, presets, onApply, onCancel }: DateRangeFormProps) {
  const range = useSpanChoice(value, drawnDays, today)
  return (
    <PickerForm
      onCancel={onCancel}
      onSubmit={() => {
        const { choice, days } = range
        // The null test comes first because `check` passes when nothing is chosen. Custom dates go
        // out as bare start and end days, a preset as an object with the one key `preset`.
        if (choice !== null && range.check()) onApply(choice === CUSTOM ? days : { preset: choice })
      }}
    >
      <RangeGroup
        legend={BOARD_CONTROLS_COPY.dateRangePresetsLabel}
        options={spanOptions(presets)}
        range={range}
        dayLabels={[BOARD_CONTROLS_COPY.dateRangeFrom, BOARD_CONTROLS_COPY.dateRangeTo]}
        today={today}
      />
    </PickerForm>
  )
}

/** A preset that the control doesn't offer becomes its default. */
export function offeredSpan(span: DateRangeValue, offered: OfferedPresets): DateRangeValue {
  // The `preset` key tells the two shapes of a range apart. Custom days pass through unchanged.
  return 'preset' in span ? { preset: a2uiOfferedDateRangePreset(span.preset, offered) } : span
}

/** What a form over a span begins with. */
export function useSpanChoice(span: DateRangeValue, drawnDays: BoardDays | null, today: string) {
  // The days are filled in even when a preset is chosen, so switching to custom dates starts from
  // the days the preset stands for. Days the board was drawn with win over days worked out from
  // today.
  return useRangeChoice<A2uiDateRangePreset | typeof CUSTOM>(
    'preset' in span ? span.preset : CUSTOM,
    drawnDays ?? daysOfRange(span, today),
    today,
  )
}

/** The offered presets, and dates of one's own. */
export function spanOptions(presets: readonly A2uiDateRangePreset[] = A2UI_STANDARD_DATE_RANGE_PRESETS) {
  // The standard presets stand in only for a missing list. An empty list leaves custom dates as
  // the one option.
  return [
    ...presets.map((preset) => ({ value: preset, label: DATE_RANGE_PRESET_LABEL[preset] })),
    { value: CUSTOM, label: BOARD_CONTROLS_COPY.dateRangeCustom } as const,
  ]
}
