/*
 * Fits the read of a data source to the tables that show it, by raising its row limit and setting
 * its order. The requests of all `DataTable` nodes are grouped by the key of their source, once
 * for each components array, and kept for later calls. For one key, the highest limit and the sort
 * that its tables agree on are then laid over the entry's own params. When nothing has to change,
 * or the source's schema refuses the result, the entry's own params object comes back untouched.
 */
import { z } from 'zod'
import {
  type A2uiNode,
  type A2uiSurfaceSpec,
  a2uiPointerKey,
  dataPointerOf,
  isA2uiDerivedDescriptor,
  ownEntry,
} from '../contract/surface-spec'
import { normalised } from '../data/datasets/dataset-cells'
import { KLAVIYO_PERFORMANCE_FIGURES } from '../data/klaviyo/klaviyo-performance'
import { sourceEntryOf } from '../data/registry/source-registry'
import { SOURCE_DEFAULT_READ_ROWS } from '../data/sources/default-read-rows'
import { type TableRowShapeRequest, tableRowOrderOf } from './table-sort'

/** A source is asked for as many rows as its tables show, and in their order where it can rank them. */

type Params = Readonly<Record<string, unknown>>
export type TableRowRead = Pick<TableRowShapeRequest, 'limit' | 'sortBy' | 'order'>
type AgreedSort = { readonly sortBy: string; readonly desc: boolean }

/**
 * Keyed by the identity of the components array, so the nodes are walked once however many keys
 * are asked for. An array that is changed in place would keep its old reads.
 */
const readsOf = new WeakMap<readonly A2uiNode[], ReadonlyMap<string, readonly TableRowRead[]>>()

/** The params that an entry is read with: its own, and what the tables over it ask for. */
export function a2uiTableReadParamsOf(spec: A2uiSurfaceSpec, key: string): Params | undefined {
  const entry = ownEntry(spec.dataModel.sources, key)
  if (!entry || isA2uiDerivedDescriptor(entry)) return undefined
  const { source, params } = entry
  // A source without a registry entry has no schema to check changes against, so its params pass
  // as they are.
  if (!sourceEntryOf(source)) return params
  const reads = readsOf.get(spec.components) ?? a2uiTableRowReadsByKey(spec.components)
  readsOf.set(spec.components, reads)
  return a2uiTableRowReadParams(source, params, reads.get(key) ?? [])
}

function a2uiTableRowReadsByKey(components: readonly A2uiNode[]): ReadonlyMap<string, readonly TableRowRead[]> {
  const reads = new Map<string, TableRowRead[]>()
  for (const node of components) {
    const pointer = dataPointerOf(node)
    if (pointer === undefined || !isTable(node)) continue
    const { limit, sortBy, order } = node
    // An `order` alone asks for nothing, as it names no column to sort by.
    if (limit === undefined && sortBy === undefined) continue
    const key = a2uiPointerKey(pointer)
    reads.set(key, [...(reads.get(key) ?? []), { limit, sortBy, order }])
  }
  return reads
}

function isTable(node: A2uiNode): node is A2uiNode & TableRowRead {
  return node.component === 'DataTable'
}

function a2uiTableRowReadParams(
  source: string,
  params: Params | undefined,
  reads: readonly TableRowRead[],
): Params | undefined {
  if (reads.length === 0) return params
  const sort = agreedSort(reads)
  // The largest limit wins: tables with 40 and 25 want 40. A table without a limit counts as 0 and
  // raises nothing.
  const limit = raisedLimit(source, params, Math.max(0, ...reads.map((read) => read.limit ?? 0)))
  const order = sort && orderedReadParams(source, params ?? {}, sort)
  if (limit === null && order === null) return params
  // The order comes last, so it replaces one that the entry states itself. A part that is null or
  // false adds no keys.
  const changed = { ...params, ...(limit !== null && { limit }), ...order }
  const schema = sourceEntryOf(source)?.paramsSchema
  // A refused result drops the limit and the order together, so the source is never handed params
  // that its own schema rejects.
  return schema && !schema.safeParse(changed).success ? params : changed
}

/** Nothing when the tables disagree. */
function agreedSort(reads: readonly TableRowRead[]): AgreedSort | null {
  const sorts = reads.flatMap((read) => {
    const sortBy = read.sortBy?.trim()
    // A missing order becomes 'desc' before the comparison, so a table that states none agrees
    // with one that says 'desc'.
    return sortBy ? [{ sortBy, desc: tableRowOrderOf(read) === 'desc' }] : []
  })
  const [first] = sorts
  const isAgreed = sorts.every(
    ({ sortBy, desc }) => first && desc === first.desc && normalised(sortBy) === normalised(first.sortBy),
  )
  // `every` is true for an empty list, so `first` also has to be checked for the case that no
  // table sorts.
  return first && isAgreed ? first : null
}

/** Nothing when the source reads enough rows already, or can't be asked for more. */
function raisedLimit(source: string, params: Params | undefined, wanted: number): number | null {
  const bounds = limitBounds(source)
  if (!bounds || wanted <= 0) return null
  const stated = params?.limit
  // The number of rows read without a change: the stated limit, else the source's default, else
  // its maximum. In the last case nothing can be raised. With a stated limit of 10, a wanted 40
  // gives 40 if the maximum allows it, and a wanted 5 gives null.
  const read = typeof stated === 'number' ? stated : (SOURCE_DEFAULT_READ_ROWS.get(source) ?? bounds.max)
  const target = Math.min(wanted, bounds.max)
  return target > read ? target : null
}

/** Nothing when the source takes no limit. */
function limitBounds(source: string): { readonly max: number } | null {
  const schema = sourceEntryOf(source)?.paramsSchema
  if (!(schema instanceof z.ZodObject)) return null
  const stated: unknown = schema.shape.limit
  // One optional wrapper is taken off. A limit that is still not a plain number schema after that
  // counts as no limit.
  const limit = stated instanceof z.ZodOptional ? stated.unwrap() : stated
  if (!(limit instanceof z.ZodNumber)) return null
  const { maxValue } = limit
  // Without a stated maximum, the bound is so high that `Math.min` leaves the wanted number alone.
  return { max: maxValue !== null && Number.isFinite(maxValue) ? maxValue : Number.MAX_SAFE_INTEGER }
}

/**
 * Each source has its own form of order: an object with a metric or a dimension, or a figure with
 * a separate direction. Null means that the source can't rank by this column, and a raised limit
 * still applies then.
 */
function orderedReadParams(source: string, params: Params, { sortBy, desc }: AgreedSort): Params | null {
  if (source === 'ga4.report') {
    const metric = namedField(sortBy, stringList(params.metrics))
    if (metric) return { order_by: { metric, desc } }
    const dimension = namedField(sortBy, stringList(params.dimensions))
    return dimension ? { order_by: { dimension, desc } } : null
  }
  if (source !== 'klaviyo.performance') return null
  const figure = namedField(sortBy, KLAVIYO_PERFORMANCE_FIGURES)
  return figure ? { order_by: figure, order: desc ? 'desc' : 'asc' } : null
}

/**
 * Gives the field as the list spells it, not as the table does, since that spelling goes into the
 * params.
 */
function namedField(name: string, fields: readonly string[]): string | undefined {
  return fields.find((field) => normalised(field) === normalised(name))
}

function stringList(value: unknown): string[] {
  return Array.isArray(value) ? value.filter((each) => typeof each === 'string') : []
}
