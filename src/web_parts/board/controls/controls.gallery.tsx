/*
 * Shows the board's controls row in the gallery with sample clients, stores and changes. `Owner`
 * plays the part of the board: it keeps the picked values in state, resolves them against the
 * declarations at each render and hands both to the row. A choice goes through `onChange` into
 * that state and comes back as newly resolved controls.
 */
import { type ReactNode, useState } from 'react'
import { Specimen } from '../../../renderer/shared/gallery/specimen'
import type { A2uiControlValue, A2uiControlValues } from '../contract/control-values'
import type { DeclaredControls } from '../contract/declared-controls'
import { A2uiBoardControlsRow } from './board-controls-row'
import type { ControlsHistory } from './controls-history'
import { resolveA2uiControls } from './resolution/resolve-controls'

export const TITLE = 'Board controls'

/**
 * The UTC day, cut from the first ten characters of the instant. It is taken once when the module
 * loads and doesn't move on at midnight.
 */
const TODAY = new Date().toISOString().slice(0, 10)
/**
 * The ids are `c0`, `c1` and `c2` by position. The sample history and the roster below refer to
 * them, so the order matters.
 */
const CLIENTS = ['Harbour Hall', 'Museum of Tides', 'Kiyose Library'].map((name, index) => ({ id: `c${index}`, name }))
/**
 * The keys double as the list of stores to choose from.
 */
const NAMES = { 'hall.example.com': 'Harbour Hall', 'tides.example.com': 'Museum of Tides' }

/**
 * The row follows this order, and the pill stands where the first control it carries is declared.
 */
const DECLARED: DeclaredControls = {
  source: { kind: 'source' },
  view: { kind: 'view' },
  dates: { kind: 'dateRange' },
  compare: { kind: 'compare' },
  store: { kind: 'store' },
  client: { kind: 'client' },
  weeks: { kind: 'weekRange' },
  channel: { kind: 'filter', dimension: 'sessionDefaultChannelGroup', choices: ['Direct', 'Email', 'Referral'] },
  account: {
    ...{ kind: 'account', connectorType: 'google_analytics' },
    accounts: [
      { value: 'p1', label: 'Main site', client: 'Harbour Hall' },
      { value: 'p2', label: 'Tickets', client: 'Harbour Hall' },
      { value: 'p3', label: 'Our own site' },
    ],
  },
  model: { kind: 'attributionModel' },
}

const change = (id: string, controlKey: string, previousValue: A2uiControlValue, newValue: A2uiControlValue) => {
  return { id, controlKey, previousValue, newValue, changedAt: '2026-03-05T09:00:00Z', changedBy: 'Maren' }
}
/**
 * Newest first, since `HISTORY` takes the first entry as the last change.
 */
const ENTRIES = [
  change('3', 'client', null, { client: 'c1' }),
  change('2', 'dates', { preset: 'last_28_days' }, { start: '2026-01-01', end: '2026-01-31' }),
  change('1', 'channel', { choice: 'Email' }, null),
]
/**
 * Marked as truncated, with a limit that matches the three entries, to show the heading for a
 * shortened list.
 */
const HISTORY: ControlsHistory = { lastChange: ENTRIES[0] ?? null, truncated: true, limit: 3, entries: ENTRIES }

type OwnerProps = {
  readonly declared?: DeclaredControls
  readonly disabledReason?: string
  readonly history?: ControlsHistory
}

/** Draws the controls anew for each choice, as the web app does. */
function Owner({ declared = DECLARED, disabledReason = '', history }: OwnerProps): ReactNode {
  const [values, setValues] = useState<A2uiControlValues>({})
  // Finds the picked client by the shape of the value, whatever its key. `null` and booleans are
  // ruled out first, because `in` throws on them.
  const picked = Object.values(values).flatMap((value) =>
    value !== null && typeof value === 'object' && 'client' in value ? [value.client] : [],
  )[0]
  // With no client picked, or with `all`, `client.all` is true and `picked` is `null`. Picking
  // `c1` gives Museum of Tides. The roster leaves `c2` without Klaviyo, so the clients differ in
  // what they have connected.
  const resolved = resolveA2uiControls(declared, values, TODAY, {
    storeChoices: Object.keys(NAMES),
    storeNames: NAMES,
    client: {
      all: picked === undefined || picked === 'all',
      picked: CLIENTS.find(({ id }) => id === picked) ?? null,
      choices: CLIENTS,
    },
    viewRoster: CLIENTS.map((client) => ({ ...client, hasStore: true, hasKlaviyo: client.id !== 'c2' })),
    sourceEnabled: true,
    sourceGroups: ['Stores', 'Website', 'Email'],
  })
  // The update builds on the state before it because the pill may call this several times in one
  // event. Spreading `values` from the render would keep only the last of those changes.
  const setControl = (key: string, value: A2uiControlValue) => setValues((before) => ({ ...before, [key]: value }))
  // Declarations and values that can't be resolved show their error in place of the row.
  if (!resolved.ok) return <p role="alert">{resolved.error}</p>
  return (
    <A2uiBoardControlsRow
      controls={{
        ...{ declared, resolved: resolved.controls, values, disabledReason },
        canEdit: disabledReason === '',
        history: history ?? null,
        onChange: setControl,
        showsStoreScope: true,
      }}
    />
  )
}

/**
 * Each `Owner` has its own state, so a choice in one row doesn't change the others.
 */
export function Section() {
  return (
    <>
      <Specimen title="Every control, with its history">
        <Owner history={HISTORY} />
      </Specimen>
      <Specimen title="Dates and a comparison of their own">
        <Owner declared={{ dates: { kind: 'dateRange' } }} />
        <Owner declared={{ compare: { kind: 'compare', defaultBenchmark: 'last_year' }, store: { kind: 'store' } }} />
      </Specimen>
      <Specimen title="Only the owner may choose">
        <Owner disabledReason="Only the board’s owner can change this" />
      </Specimen>
    </>
  )
}
