import { z } from 'zod'

/** The pieces that every section of the board is made of. The screen formats no number of its own. */

export const boardChangeSchema = z.object({
  text: z.string(),
  tone: z.enum(['none', 'good', 'bad']),
  /** The month that the figure is compared with, and its figure then. */
  title: z.string(),
})
export type BoardChange = z.infer<typeof boardChangeSchema>

export const boardFigureSchema = z.object({
  text: z.string(),
  value: z.number().nullable(),
  /** "muted" is missing, not counted or secondary. */
  tone: z.enum(['plain', 'muted', 'positive', 'negative']),
  change: boardChangeSchema.nullable(),
})
export type BoardFigure = z.infer<typeof boardFigureSchema>

export const boardLineSchema = z.object({
  /** Of an assumption, where the line is one. */
  key: z.string(),
  label: z.string(),
  figure: boardFigureSchema,
  emphasis: z.boolean().optional(),
  total: z.boolean().optional(),
  /** Why this assumption can't be changed on this board. */
  disabledReason: z.string().optional(),
})
export type BoardLine = z.infer<typeof boardLineSchema>

export function figure(
  text: string,
  value: number | null,
  tone: BoardFigure['tone'] = 'plain',
  change: BoardChange | null = null,
): BoardFigure {
  return { text, value, tone, change }
}

export function toneOf(value: number | null): BoardFigure['tone'] {
  return value === null ? 'muted' : 'plain'
}

type LineMarks = Pick<BoardLine, 'emphasis' | 'total' | 'disabledReason'>

export function boardLine(key: string, label: string, shown: BoardFigure, marks: LineMarks = {}): BoardLine {
  return { key, label, figure: shown, ...marks }
}
