import type { WidgetView } from '../../../bridge/cortex/cortex-widget'
import { MONTH_ABBREVIATIONS } from '../../../renderer/shared/dates/day-text'

const WIDGET_SOURCE_LIVE_JUST_NOW = 'Live · updated just now'
const WIDGET_SOURCE_LIVE_SAVES_TO_DOC = 'Live · saves to this document'

type Origin = Pick<WidgetView, 'source' | 'generatedAt' | 'runName'>
/** What happened since the page was opened: the widget's data was refreshed, or it saved its state. */
type Runtime = { readonly live: boolean; readonly savedSession: boolean }

/** The line in a widget's header that says how fresh it is, or else where it came from. */
export function widgetChromeSourceLine(
  widget: Origin & Pick<WidgetView, 'dataSource' | 'snapshotAt' | 'hasState'>,
  { live, savedSession }: Runtime,
): string {
  if (widget.dataSource) return live ? WIDGET_SOURCE_LIVE_JUST_NOW : withDay('Snapshot', ' · ', widget.snapshotAt)
  return widget.hasState || savedSession ? WIDGET_SOURCE_LIVE_SAVES_TO_DOC : widgetSourceLine(widget)
}

function widgetSourceLine({ source, generatedAt, runName }: Origin): string {
  if (source === 'agent_output') return withDay(`From ${runName?.trim() || 'agent output'}`, ' · ', generatedAt)
  return withDay(source === 'ai' ? 'Generated' : 'Pasted', ' ', generatedAt)
}

/** "Mar 5", in the computer's zone. */
export function widgetDateLabel(iso: string): string | null {
  const at = new Date(iso)
  return Number.isNaN(at.getTime()) ? null : `${MONTH_ABBREVIATIONS[at.getMonth()]} ${at.getDate()}`
}

function withDay(words: string, separator: string, iso: string): string {
  const day = widgetDateLabel(iso)
  return day ? words + separator + day : words
}
