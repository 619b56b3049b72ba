import { Check } from 'lucide-react'
import type { FieldOption } from '../../../bridge/tasks/field-config'
import { TASK_SWATCHES } from '../../../bridge/tasks/task-colors'
import { heldBack } from '../../../renderer/shared/controls/held-back'
import { cx } from '../../../renderer/shared/cx'
import { StripIcon } from '../../../renderer/shared/icons/strip-icon'
import { LABEL_PRESETS, type LabelPreset, nearestPresetForColor } from '../option-values'

const GROUP_LABEL = 'Tag color'

/** Gray, for an option without a colour or with one that can't be read. */
export function presetForColorOrFallback(color: string | null | undefined): LabelPreset {
  const preset = nearestPresetForColor(color?.trim()) ?? LABEL_PRESETS[0]
  if (!preset) throw new Error(`There are no presets for ${TASK_SWATCHES.join(', ')}`)
  return preset
}

/** The colour of the next tag: the first that no tag has, and then each again in turn. */
export function nextLabelColor(options: readonly Pick<FieldOption, 'color'>[]): string {
  const taken = new Set(options.map(({ color }) => presetForColorOrFallback(color).key))
  const free = LABEL_PRESETS.find(({ key }) => !taken.has(key))
  return (free ?? LABEL_PRESETS[options.length % LABEL_PRESETS.length])?.color ?? ''
}

type LabelColorSwatchesProps = {
  readonly selectedColor: string | null | undefined
  readonly onPick: (color: string) => void
  readonly variant?: 'solid' | 'chip'
  readonly disabled?: boolean
  readonly disabledReason?: string
}

/** The colours that a tag can have. They lie in the row or grid around them. */
export function LabelColorSwatches(props: LabelColorSwatchesProps) {
  const { selectedColor, onPick, variant = 'solid', disabled = false, disabledReason } = props
  const selected = selectedColor?.trim().toLowerCase()
  const isChip = variant === 'chip'
  return (
    <div role="radiogroup" aria-label={GROUP_LABEL} className="contents">
      {LABEL_PRESETS.map(({ key, name, color, chipClassName, swatchClassName }) => {
        const isSelected = selected === color.toLowerCase()
        return (
          // biome-ignore lint/a11y/useSemanticElements: a pick saves, so the arrow keys must not pick.
          <button
            key={key}
            type="button"
            role="radio"
            aria-checked={isSelected}
            aria-label={name}
            data-tip={name}
            disabled={disabled && !disabledReason}
            className={cx(
              'grid place-items-center rounded-control -outline-offset-2 unusable:cursor-not-allowed unusable:opacity-50',
              isChip ? 'min-h-11 min-w-11' : 'size-8 any-pointer-coarse:size-11',
            )}
            {...(disabled && heldBack(disabledReason))}
            onClick={() => !disabled && onPick(color)}
          >
            <span
              className={cx(
                'grid place-items-center',
                isChip
                  ? cx('size-7 rounded-control border-2', chipClassName)
                  : cx('size-6 rounded-tick', swatchClassName),
                isChip && (isSelected ? 'border-primary' : 'border-transparent'),
                !isChip && 'text-on-dark',
              )}
            >
              {isSelected && <StripIcon icon={Check} size={14} />}
            </span>
          </button>
        )
      })}
    </div>
  )
}
