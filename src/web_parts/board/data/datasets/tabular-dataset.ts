import { z } from 'zod'
import { isRecord } from '../../contract/bound-answer'
import { A2UI_BENCHMARKS } from '../../contract/control-values'

/**
 * The payload of every tabular source. Each row has a cell for every column, and may have reserved cells, whose names
 * begin with "#" (`dataset-cells.ts`).
 */
export type TabularDataset = {
  readonly dataset: Dataset
  readonly window?: DatasetWindow | undefined
  readonly listTasks?: ListTasks | undefined
}

export type Dataset = {
  readonly columns: readonly DatasetColumn[]
  readonly rows: readonly DatasetRow[]
  readonly notices?: readonly DatasetNotice[] | undefined
}

export type DatasetCell = string | number | null
export type DatasetRow = Readonly<Record<string, DatasetCell>>

const datasetColumn = z.object({
  key: z.string().min(1),
  label: z.string(),
  type: z.enum(['number', 'string', 'date']),
  /** How a number reads. Absent is "number". */
  format: z.string().optional(),
  currency: z.string().optional(),
  /** The column repeats one title over the rows of each block of the sheet. */
  blockTitles: z.boolean().optional(),
  choices: z.array(z.string()).readonly().optional(),
  /** The column holds money of no single currency. */
  unsettledCurrency: z.boolean().optional(),
})
export type DatasetColumn = z.infer<typeof datasetColumn>

const datasetNotice = z.object({
  text: z.string(),
  /** The notice tells of long entries that were shortened, and that a table can open. */
  opensLongEntries: z.boolean().optional(),
})
export type DatasetNotice = z.infer<typeof datasetNotice>

const isRowList = (value: unknown) => Array.isArray(value) && value.every(isRecord)
/** The cells are checked by `datasetIssues`. Checking each with a schema takes several times as long. */
const datasetRows = z.custom<readonly DatasetRow[]>(isRowList)

const dayRange = z.object({ start: z.string(), end: z.string() })
export type DayRange = z.infer<typeof dayRange>

const datasetWindow = z.discriminatedUnion('kind', [
  z.object({ kind: z.literal('no_date_column') }),
  z.object({ kind: z.literal('whole_file'), covers: dayRange, compare: z.boolean().optional() }),
  z.object({
    kind: z.literal('applied'),
    ...dayRange.shape,
    covers: dayRange.optional(),
    partialMonths: z.array(z.string()).optional(),
    previous: z
      .object({
        ...dayRange.shape,
        rows: datasetRows,
        benchmark: z.enum(A2UI_BENCHMARKS),
        partialMonths: z.array(z.string()).optional(),
      })
      .optional(),
  }),
])
export type DatasetWindow = z.infer<typeof datasetWindow>
export type AppliedDatasetWindow = Extract<DatasetWindow, { kind: 'applied' }>
export type PreviousDatasetWindow = NonNullable<AppliedDatasetWindow['previous']>

const listTaskColumn = z.discriminatedUnion('kind', [
  z.object({ kind: z.literal('title') }),
  z.object({
    kind: z.literal('field'),
    fieldId: z.string(),
    name: z.string(),
    fieldType: z.string(),
    config: z.record(z.string(), z.unknown()).optional(),
    optionLabels: z.array(z.string()).optional(),
  }),
  z.object({ kind: z.literal('derived') }),
])
export type ListTaskColumn = z.infer<typeof listTaskColumn>

const listTask = z.object({ id: z.string(), values: z.record(z.string(), z.unknown()) })
const listTasks = z.object({
  canEdit: z.boolean(),
  columns: z.record(z.string(), listTaskColumn),
  /** One task for each row of the dataset, in the same order. */
  rows: z.array(listTask).readonly(),
})
export type ListTasks = z.infer<typeof listTasks>

export const tabularDataset = z
  .object({
    dataset: z.object({
      columns: z.array(datasetColumn),
      rows: datasetRows,
      notices: z.array(datasetNotice).optional(),
    }),
    window: datasetWindow.optional(),
    listTasks: listTasks.optional(),
  })
  // Tasks are found by position: one too few, and an edit would reach another task.
  .refine(({ dataset, listTasks }) => !listTasks || listTasks.rows.length === dataset.rows.length)

export function firstDateColumn(dataset: Pick<Dataset, 'columns'>): DatasetColumn | null {
  return dataset.columns.find((column) => column.type === 'date') ?? null
}

/** The tooltip of a dataset's information mark. */
export function datasetNoticesText(notices: readonly DatasetNotice[]): string {
  return notices.map((notice) => notice.text).join(' ')
}

export function isOpenableLongEntriesNotice(notice: DatasetNotice): boolean {
  return notice.opensLongEntries === true
}
