/*
 * Keeps widgets in a map by id and fills it with the seeded ones as soon as the store is made. A
 * widget's markup comes from a template, and `put` adds defaults for whatever its caller leaves
 * out. If the template names a data source, `put` also takes a first snapshot through
 * `readActivity`. `finishedRuns` doesn't touch the map: it pairs fixed results with end times
 * counted back from the platform's start.
 */
import type { WidgetView } from '../../../src/bridge/cortex/cortex-widget'
import { DAY_MS } from '../../../src/bridge/time/time-units'
import { stableId } from '../company/stable-id'
import { cortexStore } from '../cortex/cortex-store'
import { ACTIVITY_CHART, CALCULATOR, CHECKLIST } from '../cortex/seed/method-documents'
import { defineStore, type PlatformState } from '../state'
import { figuresTemplate, templateFor, type WidgetTemplate } from './widget-templates'

/**
 * Oldest day first. The last entry is today's, so 14 belongs to six days ago and 12 to today.
 */
const RUNS_BY_DAY = [14, 22, 18, 27, 9, 21, 12]

/**
 * The prompt's words choose the template in `templateFor`, and the keys of `state` must be those
 * that the template's script reads.
 */
const SEEDS = [
  { ...CALCULATOR, prompt: 'A calculator for the reverberation time of a room', state: { volume: 1200, area: 160 } },
  { ...CHECKLIST, prompt: 'A packing list for a room survey', state: { ticked: ['meter', 'calibrator'] } },
  { ...ACTIVITY_CHART, prompt: 'A chart of what the agents did this week', state: null },
]

const FINISHED_RUNS: readonly { name: string; agentLabel: string; figures: Record<string, string> }[] = [
  {
    name: 'Reading room survey, summary',
    agentLabel: 'Report writer',
    figures: { 'Reverberation time': '1.4 s', 'Background noise': '38 dB', Positions: '8' },
  },
  {
    name: 'Open tenders this month',
    agentLabel: 'Researcher',
    figures: { Found: '11', 'Worth a bid': '3', 'Next deadline': '9 days' },
  },
  {
    name: 'Unpaid invoices',
    agentLabel: 'Bookkeeper',
    figures: { Open: '6', Overdue: '2', 'Oldest in days': '41' },
  },
]

type NewWidget = WidgetTemplate & Pick<WidgetView, 'documentId' | 'source'> & Partial<WidgetView>

/** The widgets of every document, by id. */
export const widgetStore = defineStore((state) => {
  const widgets = new Map<string, WidgetView>()
  let made = 0
  let refreshes = 0

  /** Today's count grows with each look, so that a refresh can be seen. */
  function readActivity() {
    const days = RUNS_BY_DAY.map((runs, at) => {
      const daysAgo = RUNS_BY_DAY.length - 1 - at
      const label = new Date(state.now() - daysAgo * DAY_MS).toLocaleDateString('en', { weekday: 'short' })
      // Only today's count moves: the first look gives 12, the next one 13.
      return { label, runs: daysAgo === 0 ? runs + refreshes : runs }
    })
    refreshes += 1
    return { days }
  }

  /** With the id of an existing widget, it replaces that one. */
  function put(fields: NewWidget): WidgetView {
    const generatedAt = fields.generatedAt ?? new Date(state.now()).toISOString()
    // The spread comes last, so that given fields win over the defaults. The defaults are still
    // worked out first: `made` rises even when an id is given, and a data source counts as one
    // look at the activity.
    const widget = {
      id: stableId('widget', `${++made}`),
      generatedAt,
      hasState: false,
      prompt: null,
      state: null,
      snapshotAt: generatedAt,
      snapshotData: fields.dataSource && readActivity(),
      runName: null,
      ...fields,
    }
    widgets.set(widget.id, widget)
    return widget
  }

  const { documents } = cortexStore(state).libraryOf(state.company.workspaces.tidewell)
  for (const { widgetId: id, slug, prompt, state: saved } of SEEDS) {
    const documentId = documents.get(slug)?.id
    const generatedAt = new Date(state.startedAt - 3 * DAY_MS).toISOString()
    const fields = { id, prompt, generatedAt, state: saved, hasState: saved !== null }
    // A seed whose document isn't in the library is left out.
    if (documentId) put({ ...templateFor(prompt), ...fields, documentId, source: 'ai' })
  }

  return { widgets, put, readActivity }
})

/** Newest first. */
export function finishedRuns({ startedAt }: PlatformState) {
  return FINISHED_RUNS.map(({ name, agentLabel, figures }, at) => ({
    option: { id: stableId('run', name), name, agentLabel, endedAt: new Date(startedAt - at * DAY_MS).toISOString() },
    template: figuresTemplate(name, figures),
  }))
}
