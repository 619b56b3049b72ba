import { z } from 'zod'
import { ownEntry } from '../../contract/surface-spec'
import type { TabularDataset } from './tabular-dataset'

const dropdownConfig = z.object({ options: z.array(z.object({ label: z.string() })) })

/** The options of a List's dropdown, so that a status keeps its place and colour when tasks move between them. */
export function listDropdownOrder({ listTasks }: TabularDataset, columnKey: string): readonly string[] | null {
  const column = ownEntry(listTasks?.columns, columnKey)
  if (column?.kind !== 'field' || column.fieldType !== 'dropdown') return null
  const config = dropdownConfig.safeParse(column.config)
  const labels = config.success ? config.data.options.map((option) => option.label) : (column.optionLabels ?? [])
  return labels.map((label) => label.trim()).filter(Boolean)
}
