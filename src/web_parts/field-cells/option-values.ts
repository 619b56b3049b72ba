// The options of choice fields: their colours, and the values that new ones get.
import { collapseWhiteSpace } from '../../bridge/collapse-white-space'
import { TASK_SWATCHES, type TaskSwatch } from '../../bridge/tasks/task-colors'
import { TONE_CLASS } from '../../renderer/shared/controls/tone-class'
import { hashOf } from '../../renderer/shared/faces/avatar-tone-class'
import { colors } from '../kit/design-tables'

const VALUE_FALLBACK = 'option'
export const MAX_VALUE_LEN = 64

const SWATCH_CLASS: Readonly<Record<TaskSwatch, string>> = {
  gray: 'bg-(--t-gray)',
  green: 'bg-(--t-green)',
  blue: 'bg-(--t-blue)',
  purple: 'bg-(--t-purple)',
  amber: 'bg-(--t-amber)',
  red: 'bg-(--t-red)',
}

export type LabelPreset = {
  readonly key: TaskSwatch
  readonly name: string
  /** What an option stores. */
  readonly color: string
  readonly chipClassName: string
  readonly swatchClassName: string
}

/** The colours of labels, in the order in which new ones take them. */
export const LABEL_PRESETS: readonly LabelPreset[] = TASK_SWATCHES.flatMap((key) =>
  colors.labelPalette
    .filter((preset) => preset.key === key)
    .map((preset) => ({ ...preset, key, chipClassName: TONE_CLASS[key], swatchClassName: SWATCH_CLASS[key] })),
)

/** Undefined for a text that is no "#RRGGBB". */
export function nearestPresetForColor(color: string | null | undefined): LabelPreset | undefined {
  const wanted = channelsOf(color)
  if (!wanted) return undefined
  const distanceTo = (preset: LabelPreset) =>
    (channelsOf(preset.color) ?? []).reduce((sum, channel, at) => sum + (channel - (wanted[at] ?? 0)) ** 2, 0)
  return LABEL_PRESETS.toSorted((a, b) => distanceTo(a) - distanceTo(b))[0]
}

/** @public */
export function presetForSeed(seed: string): LabelPreset | undefined {
  return LABEL_PRESETS[hashOf(seed) % LABEL_PRESETS.length]
}

function channelsOf(color: string | null | undefined): number[] | null {
  const digits = /^#([0-9a-f]{6})$/i.exec(color ?? '')?.[1]
  return digits ? [0, 2, 4].map((at) => Number.parseInt(digits.slice(at, at + 2), 16)) : null
}

export function uniqueValue(base: string, taken: ReadonlySet<string>): string {
  const start = (base || VALUE_FALLBACK).slice(0, MAX_VALUE_LEN)
  let value = start
  for (let count = 2; taken.has(value); count++) {
    const suffix = `_${count}`
    value = start.slice(0, MAX_VALUE_LEN - suffix.length) + suffix
  }
  return value
}

type ChoiceOption = { readonly value: string; readonly label: string }

export const normalizeOptionLabel = (label: string) => collapseWhiteSpace(label)

/** The option that a typed label means, whatever its case, and however its accents are stored. */
export function matchOption<Option extends ChoiceOption>(options: readonly Option[], label: string) {
  const plain = (text: string) => normalizeOptionLabel(text).normalize().toLowerCase()
  const wanted = plain(label)
  return wanted ? options.find((option) => plain(option.label) === wanted) : undefined
}

/** "Ready to ship!" becomes "ready_to_ship". */
export function optionValueFromLabel(label: string): string {
  return label
    .toLowerCase()
    .replace(/[^a-z0-9]+/g, '_')
    .replace(/^_|_$/g, '')
}

function newOptionValue(options: readonly ChoiceOption[], label: string): string {
  return uniqueValue(optionValueFromLabel(label), new Set(options.map(({ value }) => value)))
}

/** The field's options with the typed one. `option` is undefined for a blank label. */
export function addOptionFromLabel<Option extends ChoiceOption>(options: readonly Option[], typed: string) {
  const label = normalizeOptionLabel(typed)
  const match = matchOption(options, label)
  if (match || !label) return { options: [...options], option: match, isNew: false }
  const option: ChoiceOption = { value: newOptionValue(options, label), label }
  return { options: [...options, option], option, isNew: true }
}

/**
 * The colour for an option's text. What is stored was made for the light theme; the dark one takes the ink of the
 * preset nearest to it.
 */
export function optionInk(color: string | null | undefined): string | undefined {
  const preset = nearestPresetForColor(color)
  return preset && `light-dark(${color}, var(--t-${preset.key}))`
}
