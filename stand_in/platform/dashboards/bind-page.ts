/*
 * Turns a board's specification and its stored choices into bound data. Controls are resolved
 * first, because the days, accounts and comparison of each read depend on them. Plain entries,
 * weekly grids and the operands of calculations then all pass through `readLeaf`, which finds the
 * source, hands it a `BoardRead` and puts the answer into the state chosen for that source.
 * Entries are read side by side, and the small lines of tiles follow in a second pass that may
 * read the same entries with other params. The sources themselves are loaded once and kept for
 * later calls.
 */
import { readdirSync } from 'node:fs'
import {
  planA2uiWeeklyGridReads,
  weeklyGridReadParams,
  weeklyGridWindow,
} from '../../../src/web_parts/board/blocks/weekly-grid/read-plan'
import { type A2uiBound, type A2uiBoundSource, isRecord } from '../../../src/web_parts/board/contract/bound-answer'
import { A2UI_PREVIOUS_PERIOD, type A2uiControlValues } from '../../../src/web_parts/board/contract/control-values'
import {
  type A2uiDerivedDescriptor,
  type A2uiSourceLeaf,
  type A2uiSurfaceSpec,
  a2uiPointerKey,
  dataPointerOf,
  isA2uiDerivedDescriptor,
  ownEntry,
} from '../../../src/web_parts/board/contract/surface-spec'
import { a2uiBenchmarkWindow } from '../../../src/web_parts/board/controls/days/benchmarks'
import { evaluateDerivation, type Operand } from '../../../src/web_parts/board/data/derived/derivation'
import { OPERAND_READERS } from '../../../src/web_parts/board/data/derived/operand-readers'
import { sourceConnectorType } from '../../../src/web_parts/board/data/registry/source-registry'
import { weeklyGridSourceToday } from '../../../src/web_parts/board/data/sources/weekly-grid-sources'
import { a2uiTableReadParamsOf } from '../../../src/web_parts/board/tables/table-read-params'
import type { Caller } from '../route'
import type { PlatformState } from '../state'
import { accountParams, resolveBoardControls } from './board-controls'
import { daysToRead } from './board-days'
import { type BoardRead, type BoardSource, bound, controlOf, failed } from './board-source'
import { inChosenState } from './source-states'
import { tileLineOf } from './tile-lines'

/**
 * The closing slash matters: without it, names resolved against this URL would land beside the
 * folder instead of in it.
 */
const SOURCES_FOLDER = new URL('./sources/', import.meta.url)
/**
 * Holds the promise rather than the finished map, so calls that arrive during the first load wait
 * for it instead of starting another.
 */
let sources: Promise<ReadonlyMap<string, BoardSource>> | null = null

/**
 * Reads the data of a page as the server would: every entry of its specification, for the choices that it is drawn
 * with. An entry whose source has no file in `sources` is left out of the answer.
 */
export async function bindPage(
  state: PlatformState,
  caller: Caller,
  spec: A2uiSurfaceSpec,
  controlValues: A2uiControlValues = {},
): Promise<A2uiBound> {
  sources ??= readSources()
  const known = await sources
  // The day is taken in UTC: 23:30 on 10 March at five hours behind UTC already counts as 11
  // March.
  const today = new Date(state.now()).toISOString().slice(0, 10)
  const controls = resolveBoardControls(state, spec.controls, controlValues, today)

  // Keyed by entry. The days gathered below are ISO text, so sorting them as text puts the
  // earliest first: with today at "2026-03-11" and one source at "2026-03-10", every grid uses the
  // 10th.
  const gridReads = planA2uiWeeklyGridReads(spec)
  // One day for all of them. Otherwise the oldest week of some rows would be missing every Monday.
  const gridDay = [
    today,
    ...[...gridReads.values()].map(({ source }) => weeklyGridSourceToday(source, today)),
  ].sort()[0]

  // Works out what a source gets to see. Controls that the leaf doesn't name in
  // `dependsOnControls` are dropped here, so a source can't react to them by accident.
  function readOf(leaf: A2uiSourceLeaf, key: string | null): BoardRead {
    const { dependsOnControls = [] } = leaf
    const followed = Object.fromEntries(
      // A client and a view are chosen for the whole board.
      Object.entries(controls).filter(
        ([name, { kind }]) => kind === 'client' || kind === 'view' || dependsOnControls.includes(name),
      ),
    )
    // Account params are spread last, so an account chosen on the board replaces one written in
    // the entry.
    const params = { ...leaf.params, ...accountParams(leaf.source, followed) }
    const days = daysToRead(followed, params, today)
    const nodes = spec.components.filter((node) => a2uiPointerKey(dataPointerOf(node) ?? '') === key)
    const compare = controlOf(followed, 'compare')
    const benchmark = compare?.benchmark ?? A2UI_PREVIOUS_PERIOD
    // A card can ask for its change on a board without the control.
    const isCompared = compare?.on ?? nodes.some((node) => 'comparison' in node && node.comparison !== undefined)
    return {
      state,
      caller,
      params,
      days,
      benchmark: isCompared ? { kind: benchmark.kind, ...a2uiBenchmarkWindow(days, benchmark) } : null,
      controls: followed,
      nodes,
    }
  }

  async function readLeaf(leaf: A2uiSourceLeaf, key: string | null): Promise<A2uiBoundSource | undefined> {
    // An unknown source gives undefined, not a failure, and callers rely on the difference: an
    // entry is then left out, while a calculation reports that a figure couldn't be read.
    const answer = await known.get(leaf.source)?.read(readOf(leaf, key))
    return answer && inChosenState(state, leaf.source, answer)
  }

  /** An entry with the params that the components over it ask for. */
  async function readEntry(key: string, leaf: A2uiSourceLeaf): Promise<A2uiBoundSource | undefined> {
    const grid = gridReads.get(key)
    if (!grid || !gridDay) return readLeaf({ ...leaf, params: a2uiTableReadParamsOf(spec, key) }, key)
    const { source, measures, weeks, lastYear } = grid
    const weeksRead = weeklyGridWindow(gridDay, weeks)
    const params = weeklyGridReadParams(source, leaf.params, weeksRead, measures, { lastYear })
    // This leaf has no `dependsOnControls`, so the board's date control can't move the weeks.
    // Client and view still apply.
    const answer = await readLeaf({ source, params }, key)
    // The answer carries the shared day, replacing any `today` of its own, so that the weeks shown
    // can be counted from the day used for reading.
    return answer?.ok && isRecord(answer.data) ? bound({ ...answer.data, today: gridDay }) : answer
  }

  // Reads the operands one after another, in the order of `derive.of`, because `terms` below pairs
  // them by index. The first one without a usable figure ends the calculation, whether its source
  // is unknown, its read failed or no reader can take a number from its data.
  async function readDerived({ derive }: A2uiDerivedDescriptor): Promise<A2uiBoundSource> {
    const operands: Operand[] = []
    for (const leaf of derive.of) {
      const entry = await readLeaf(leaf, null)
      const operand = entry?.ok ? OPERAND_READERS[leaf.source]?.(entry.data) : null
      if (!operand) return failed('One of the figures of this calculation could not be read.')
      operands.push(operand)
    }
    const outcome = evaluateDerivation(derive.op, operands)
    if (!outcome.ok) return failed(outcome.reason)
    const { value, unit } = outcome.result
    return bound({
      value,
      format: unit === 'currency' ? 'currency' : 'number',
      derived: {
        op: derive.op,
        terms: operands.map((operand, index) => ({ source: derive.of[index]?.source, ...operand })),
      },
      basis: [...new Set(derive.of.flatMap((leaf) => sourceConnectorType(leaf.source) ?? []))],
    })
  }

  // Each callback returns a list of one pair or an empty list. The later `flat()` removes one
  // level, which leaves pairs for `Object.fromEntries` and no trace of entries that weren't bound.
  const entries = await Promise.all(
    Object.entries(spec.dataModel.sources).map(async ([key, entry]) => {
      const answer = isA2uiDerivedDescriptor(entry) ? await readDerived(entry) : await readEntry(key, entry)
      return answer ? [[key, answer] as const] : []
    }),
  )
  const lines = await Promise.all(
    spec.components.map(async (node) => {
      const key = a2uiPointerKey(dataPointerOf(node) ?? '')
      const leaf = ownEntry(spec.dataModel.sources, key)
      if (!leaf || isA2uiDerivedDescriptor(leaf)) return []
      // The callback reads the same entry with params of the tile line's choosing, but with the
      // same followed controls. A read that fails gives null rather than an error.
      const line = await tileLineOf(node, { ...node, ...leaf }, readOf(leaf, key).days, async (params) => {
        const answer = await readLeaf({ ...leaf, params }, key)
        return answer?.ok ? answer.data : null
      })
      return line ? [[node.id, line] as const] : []
    }),
  )
  return {
    sources: Object.fromEntries(entries.flat()),
    controls,
    sparklines: Object.fromEntries(lines.flat()),
  }
}

async function readSources(): Promise<ReadonlyMap<string, BoardSource>> {
  // Subfolders are searched too, and each `.ts` file in them must export `SOURCE`. A helper or
  // test placed there would make the load throw, and with it `bindPage`.
  const files = readdirSync(SOURCES_FOLDER, { recursive: true, encoding: 'utf8' }).filter((name) =>
    name.endsWith('.ts'),
  )
  const found = await Promise.all(
    files.map(async (name) => {
      const { SOURCE: source }: { SOURCE?: BoardSource } = await import(new URL(name, SOURCES_FOLDER).href)
      if (!source) throw new Error(`sources/${name} exports no SOURCE`)
      return [source.id, source] as const
    }),
  )
  return new Map(found)
}
