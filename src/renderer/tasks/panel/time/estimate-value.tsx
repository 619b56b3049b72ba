/*
 * Shows a task's estimate as a button that opens a menu of set lengths, or as a text box once the
 * custom row is picked. `typing` decides which of the two is drawn: null means the button. Menu
 * picks and typed text both end in `change`, which reports a new length or null to the owner. No
 * estimate is held here, so the display follows `estimateMs`.
 */
import { type KeyboardEvent, useState } from 'react'
import { MINUTE_MS } from '../../../../bridge/time/time-units'
import { cx } from '../../../shared/cx'
import { selectText } from '../../../shared/fields/text-field'
import { isEnter, takesEscape } from '../../../shared/fields/typing-keys'
import { formatDuration, parseDuration } from '../../../shared/tasks/durations'
import { PANEL_COPY } from '../../../shared/tasks/panel-copy'
import { fieldLabel } from '../../common/task-labels'
import { PickerCard } from '../../pickers/picker-card'
import { PickerList } from '../../pickers/picker-list'
import { useFocusLater } from '../../pickers/use-focus-later'
import { useOpenMenu } from '../../pickers/use-open-menu'
import { EmptyValue, FieldError, QUIET_INPUT_CLASS, ValueButton } from '../panel-parts'

/**
 * Built once when the module loads. The label doubles as the menu key, so two presets must not
 * format to the same text.
 */
const ESTIMATE_PRESETS = [15, 30, 60, 120, 240, 480].map((minutes) => ({
  durationMs: minutes * MINUTE_MS,
  label: formatDuration(minutes * MINUTE_MS),
}))

type EstimateValueProps = {
  readonly estimateMs: number | null
  readonly canEdit: boolean
  /** Null clears it. */
  readonly onChange: (estimateMs: number | null) => void
}

/** A menu of ready-made lengths, or a length typed by hand. */
export function EstimateValue({ estimateMs, canEdit, onChange }: EstimateValueProps) {
  const { card, close, triggerProps } = useOpenMenu<'estimate'>()
  const { ref, focusLater } = useFocusLater()
  /** `opened` is the text that the box began with. */
  const [typing, setTyping] = useState<{
    readonly opened: string
    readonly text: string
    /**
     * Set by `commit` when the text can't be read as a length. The next keystroke builds the state
     * without it, so the error goes as soon as the person types on.
     */
    readonly isInvalid?: true
  } | null>(null)
  const shown = estimateMs === null ? '' : formatDuration(estimateMs)

  if (!canEdit) {
    return (
      <span aria-disabled data-tip={PANEL_COPY.viewOnly} className="text-secondary">
        {shown}
      </span>
    )
  }

  function change(next: number | null) {
    // Picking the length that is already set, or typing it in another form, makes no write.
    if (next !== estimateMs) onChange(next)
  }
  function pick(key: string) {
    close()
    // Only presets are looked up by label, so the 'clear' key finds nothing and falls through to
    // null, which clears the estimate.
    if (key === 'custom') setTyping({ opened: shown, text: shown })
    else change(ESTIMATE_PRESETS.find(({ label }) => label === key)?.durationMs ?? null)
  }
  function commit(text: string) {
    // Text that was left alone closes the box without being parsed, so opening and leaving it
    // can't change the estimate. Blur and Enter both come through here.
    if (!typing || text === typing.opened) return setTyping(null)
    const durationMs = parseDuration(text)
    // Blank text gets past this check and clears the estimate when the parser gives null for it.
    // Anything else unreadable stays in the box beside the error.
    if (durationMs === null && text.trim() !== '') return setTyping({ ...typing, text, isInvalid: true })
    change(durationMs)
    setTyping(null)
  }
  function onKeyDown(event: KeyboardEvent<HTMLInputElement>) {
    if (takesEscape(event)) setTyping(null)
    else if (isEnter(event)) commit(event.currentTarget.value)
    else return
    event.preventDefault() // Or Enter would also press the button that takes the focus.
    focusLater('button')
  }

  // A typed length that equals a preset is marked as selected too, since the durations are
  // compared and not how they were entered. Clearing is offered only when there is an estimate.
  const options = [
    ...ESTIMATE_PRESETS.map(({ label, durationMs }) => ({
      key: label,
      text: label,
      selected: durationMs === estimateMs,
    })),
    { key: 'custom', text: PANEL_COPY.customEstimate },
    ...(estimateMs === null ? [] : [{ key: 'clear', text: PANEL_COPY.clearEstimate }]),
  ]
  return (
    <div ref={ref} className="contents">
      {typing ? (
        <input
          ref={selectText}
          // biome-ignore lint/a11y/noAutofocus: the person just asked for this box.
          autoFocus
          aria-label={PANEL_COPY.estimateInput}
          aria-invalid={typing.isInvalid}
          placeholder={PANEL_COPY.estimateHint}
          autoComplete="off"
          value={typing.text}
          onChange={({ target }) => setTyping({ opened: typing.opened, text: target.value })}
          onKeyDown={onKeyDown}
          onBlur={() => commit(typing.text)}
          className={cx(QUIET_INPUT_CLASS, 'w-32')}
        />
      ) : (
        <ValueButton
          {...triggerProps('estimate')}
          aria-label={fieldLabel(PANEL_COPY.estimate, shown || PANEL_COPY.noDate)}
        >
          {shown || <EmptyValue />}
        </ValueButton>
      )}
      {typing?.isInvalid && <FieldError>{PANEL_COPY.durationInvalid}</FieldError>}
      {card && (
        <PickerCard {...card} label={PANEL_COPY.estimate} width="w-48">
          <PickerList label={PANEL_COPY.estimate} groups={[{ label: null, options }]} onPick={pick} />
        </PickerCard>
      )}
    </div>
  )
}
