import { SummaryMarkdown } from '../../../shared/markdown/summary-markdown'

const EDITED_ON_WEB = 'Descriptions are written in Vemra on the web for now.'

export type DescriptionEditorProps = {
  readonly taskId: string
  readonly title: string
  /** Markdown. */
  readonly value: string
  readonly canEdit: boolean
  /** Answers whether it was saved. */
  readonly onSave: (markdown: string) => Promise<boolean>
  /** The person opened it, so it takes the focus. */
  readonly focus: boolean
}

/**
 * The open description, in a chunk of its own. It only reads for now: the rich text editor takes exactly these props,
 * and replaces this body.
 */
export function DescriptionEditor({ value, canEdit }: DescriptionEditorProps) {
  return (
    <div className="grid grid-cols-1 gap-2">
      {value.trim() !== '' && <SummaryMarkdown links>{value}</SummaryMarkdown>}
      {canEdit && <p className="text-muted type-caption">{EDITED_ON_WEB}</p>}
    </div>
  )
}
