/*
 * Holds the wording of the filter controls: fixed texts, names for operators and date presets, and
 * small functions that put a count, limit or label into a sentence. The rules that build a chip's
 * text and the components that draw the controls both read from here, so a chip and its row name
 * an operator alike.
 */
import { counted } from '../../../bridge/counted'
import type { DatePreset, FilterOp } from '../../../bridge/tasks/task-filter'

export const FILTER_COPY = {
  button: 'Filter',
  chips: 'Filters',
  moreMenu: 'More filters',
  noMatch: 'No tasks match these filters.',
  clearFilters: 'Clear filters',
  builder: 'Filter tasks',
  addFilter: 'Add filter',
  searchFields: 'Search fields',
  search: 'Search',
  noField: 'No field matches',
  field: 'Field',
  operator: 'Operator',
  value: 'Value',
  values: 'Values',
  select: 'Select…',
  day: 'Day',
  text: 'Text',
  number: 'Number',
  numberHint: 'That isn’t a number that this field takes.',
}

/**
 * `satisfies` makes a missing operator a type error, while the wider declared type lets a
 * condition's plain string be looked up. Such a lookup can find nothing, so callers with a
 * condition's operator fall back to the operator itself.
 */
export const TASK_FILTER_OP_LABEL: Readonly<Record<string, string>> = {
  any_of: 'is',
  none_of: 'is not',
  is: 'is',
  on: 'is on',
  before: 'is before',
  after: 'is after',
  contains: 'contains',
  not_contains: 'doesn’t contain',
  eq: 'is',
  gt: 'is more than',
  lt: 'is less than',
  set: 'is set',
  not_set: 'is not set',
  checked: 'is checked',
  unchecked: 'is not checked',
} satisfies Record<FilterOp, string>

export const TASK_DATE_PRESET_LABEL: Readonly<Record<DatePreset, string>> = {
  today: 'Today',
  overdue: 'Overdue',
  this_week: 'This week',
  this_month: 'This month',
}

export const TASK_FILTER_NONE_LABEL = 'None'

export const filterButtonLabel = (count: number) => (count > 0 ? `Filter, ${count} set` : FILTER_COPY.button)
export const partLabel = (kind: string, shown: string) => `${kind}: ${shown}`
export const removeRowLabel = (fieldLabel: string) => `Remove the filter on ${fieldLabel}`
export const maxValuesLabel = (limit: number) => `A filter takes at most ${limit} values.`
export const maxFiltersLabel = (limit: number) => `A view takes at most ${limit} filters.`
/**
 * Also called with an empty text, to give the hidden words that stand before a folded chip's own
 * text.
 */
export const removeChipLabel = (text: string) => `Remove filter ${text}`
export const moreFiltersLabel = (count: number) => counted(count, 'more filter')
