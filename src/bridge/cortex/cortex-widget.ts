import { z } from 'zod'
import { isLowerCaseUuid } from '../is-uuid'

export const WIDGET_PROMPT_MAX_CHARS = 2_000
/** Of a state's JSON text. With its wrapper, it still fits into a keepalive request. */
export const WIDGET_STATE_MAX_BYTES = 60_000

/** A widget as the server keeps it. The document's text holds only its envelope line. */
const WidgetViewSchema = z.object({
  id: z.string().refine(isLowerCaseUuid),
  documentId: z.guid(),
  html: z.string(),
  css: z.string(),
  js: z.string(),
  source: z.enum(['ai', 'paste', 'agent_output']),
  generatedAt: z.string(),
  hasState: z.boolean(),
  title: z.string(),
  prompt: z.string().nullable(),
  /** What the widget's own script saved. */
  state: z.unknown().optional(),
  dataSource: z.literal('agent_activity').nullable(),
  snapshotAt: z.string(),
  snapshotData: z.unknown().optional(),
  /** Older servers leave it out. */
  runName: z.string().nullish(),
})
export type WidgetView = Readonly<z.infer<typeof WidgetViewSchema>>
export type WidgetCode = Pick<WidgetView, 'html' | 'css' | 'js'>

/** A finished run whose output can become a widget. */
const AgentRunOptionSchema = z.object({
  id: z.guid(),
  name: z.string(),
  agentLabel: z.string(),
  endedAt: z.string(),
})
export type AgentRunOption = Readonly<z.infer<typeof AgentRunOptionSchema>>

export const WidgetListResponseSchema = z.object({ widgets: z.array(WidgetViewSchema) })
export const WidgetCreateResponseSchema = z.object({ widget: WidgetViewSchema })
export const WidgetSaveResponseSchema = z.object({ widget: WidgetViewSchema })
export const AgentRunListResponseSchema = z.object({ runs: z.array(AgentRunOptionSchema) })
export const WidgetRefreshResponseSchema = z.object({ data: z.json() })
/** Sent when the removal also took the envelope line out of the stored text. */
export const WidgetRemovalResponseSchema = z.object({ documentUpdatedAt: z.string() })
