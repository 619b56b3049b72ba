/*
 * Shows a board of two cards whose kind can be chosen anew. The kinds are the only state, and each
 * render builds the spec from them; a choice made in the renderer comes back through `choose`,
 * replaces one entry and so redraws that card.
 */
import { useState } from 'react'
import { Specimen } from '../../../renderer/shared/gallery/specimen'
import type { A2uiVariantChoice } from '../blocks/variants/variant-choice'
import type { A2uiBound } from '../contract/bound-answer'
import type { A2uiComponent, A2uiSurface } from '../spec/catalogue/component-schema'
import type { A2uiVariantComponent } from '../spec/planning/draw-plan'
import { a2uiVariantOriginOf } from '../spec/planning/variant-families'
import { A2uiRendererCore } from './renderer/a2ui-renderer-core'

export const TITLE = 'Boards that ask how to show a card'

const COLUMNS = [
  { key: 'city', label: 'City', type: 'string' },
  { key: 'result', label: 'Result', type: 'number' },
]
/**
 * One result has to stay below zero, since a negative number can't be a share of a whole, and that
 * is what the specimen is about.
 */
const ROWS = [
  { city: 'Bergen', result: 420 },
  { city: 'Leeds', result: -130 },
  { city: 'Ostrava', result: 260 },
]
const BOUND: A2uiBound = { sources: { file: { ok: true, data: { dataset: { columns: COLUMNS, rows: ROWS } } } } }

/**
 * The end of the path must match the key `file` in both `BOUND` and the data model.
 */
const base = (id: string) => ({ id, title: 'Result by city', data: { path: '/sources/file' } })
/**
 * These are the labels of the columns, not their keys.
 */
const measure = { metric: 'Result', groupBy: 'City' }

/** The same card as another chart, or as the table of its rows. */
function drawnAs(id: string, component: A2uiVariantComponent): A2uiComponent {
  if (component === 'PieChart' || component === 'DonutChart' || component === 'BarChart') {
    return { ...base(id), ...measure, component }
  }
  // Every kind without a branch above ends up as a table, a newly added one too.
  return { ...base(id), component: 'DataTable' }
}

const STARTS: Readonly<Record<string, A2uiVariantComponent>> = { first: 'PieChart', second: 'DonutChart' }

/** The first card asks. The second says what it became. */
function PlannedBoard() {
  const [kinds, setKinds] = useState(STARTS)
  const cards = Object.entries(kinds).map(([id, component]) => drawnAs(id, component))
  const spec: A2uiSurface = {
    components: [{ id: 'root', component: 'Column', children: Object.keys(kinds) }, ...cards],
    dataModel: { sources: { file: { source: 'dataset.user' } } },
  }
  // Compared with the start, not with the last choice: a pie that became a bar and then a table
  // still has the pie as its origin, and none once it is a pie again.
  const origins = Object.entries(STARTS).flatMap(([id, component]) => {
    const origin = kinds[id] === component ? null : a2uiVariantOriginOf(drawnAs(id, component))
    return origin ? [[id, origin] as const] : []
  })
  const variants: A2uiVariantChoice = {
    choose: (id, component) => setKinds((before) => ({ ...before, [id]: component })),
    origins: Object.fromEntries(origins),
    persists: false,
  }
  return <A2uiRendererCore spec={spec} bound={BOUND} wide variants={variants} />
}

export function Section() {
  return (
    <Specimen title="A result below zero has no shares">
      <div className="w-full">
        <PlannedBoard />
      </div>
    </Specimen>
  )
}
