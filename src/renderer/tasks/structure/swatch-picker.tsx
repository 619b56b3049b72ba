/*
 * Draws a row of round buttons, one for each task swatch and a last one for no color, and reports
 * a click through `onPick`. It keeps no state: the caller owns `selected`, and null means no color
 * both coming in and going out.
 */
import { TASK_SWATCHES, type TaskSwatch } from '../../../bridge/tasks/task-colors'
import { cx } from '../../shared/cx'
import { TONE_FILL } from './place-marks'
import { STRUCTURE_COPY, SWATCH_NAMES } from './structure-copy'

type SwatchPickerProps = {
  readonly label: string
  readonly selected: TaskSwatch | null
  /**
   * Also called for the swatch that is already selected, so the caller decides whether that is a
   * change.
   */
  readonly onPick: (swatch: TaskSwatch | null) => void
  /**
   * The buttons stay focusable while this is set; the check in `onClick` is what holds back the
   * pick.
   */
  readonly disabled: boolean
  /** The selected swatch takes the focus. */
  readonly autoFocus?: boolean
}

export function SwatchPicker({ label, selected, onPick, disabled, autoFocus = false }: SwatchPickerProps) {
  return (
    <fieldset aria-label={label} className="flex flex-wrap justify-between gap-1">
      {[...TASK_SWATCHES, null].map((swatch) => {
        // Serves as label, tip and React key at once, so no two buttons may share a name.
        const name = swatch ? SWATCH_NAMES[swatch] : STRUCTURE_COPY.noColor
        return (
          <button
            key={name}
            type="button"
            aria-label={name}
            data-tip={name}
            aria-pressed={swatch === selected}
            aria-disabled={disabled || undefined} // Not `disabled`, which would drop the focus.
            data-autofocus={(autoFocus && swatch === selected) || undefined}
            onClick={() => !disabled && onPick(swatch)}
            className="grid size-7 place-items-center rounded-full border-2 border-transparent outline-offset-1 transition-colors duration-80 usable:hover:border-border unusable:opacity-60 chosen:border-primary any-pointer-coarse:size-11"
          >
            <span
              aria-hidden
              className={cx('size-5 rounded-full text-secondary text-xl leading-5', swatch && TONE_FILL[swatch])}
            >
              {swatch === null && '⊘'}
            </span>
          </button>
        )
      })}
    </fieldset>
  )
}
