import type { ReactNode } from 'react'

export type SectionFigureInput = {
  readonly title: string
  readonly data: unknown
  readonly source: string
  readonly format?: string | undefined
  readonly measure?: string | undefined
  readonly params: Readonly<Record<string, unknown>> | undefined
}

/** The compact figure of a section's first row. Nothing for a source that has none. */
// Not built yet.
export function a2uiSectionFigureView(_figure: SectionFigureInput): ReactNode {
  return null
}

// Not built yet.
export function A2uiKlaviyoRetentionFigure(_props: Pick<SectionFigureInput, 'title' | 'data' | 'measure'>) {
  return null
}
