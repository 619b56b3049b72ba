/*
 * Turns a node's width into columns of a 12-column grid. A width word on the node wins; without
 * one, the catalogue's span for its kind applies.
 */
import { A2UI_CATALOG } from './catalogue'
import type { A2uiComponent } from './component-schema'
import type { A2uiWidth } from './shared-properties'

export const A2UI_GRID_COLUMNS = 12

const WIDTH_SPANS: Readonly<Record<A2uiWidth, number>> = {
  quarter: 3,
  third: 4,
  half: 6,
  'two-thirds': 8,
  'three-quarters': 9,
  full: 12,
}

/** Undefined for a hint that nobody knows. */
export function spanFromWidthHint(width: string): number | undefined {
  // The own-key test keeps inherited names such as "toString" from returning something that is no
  // number.
  return Object.hasOwn(WIDTH_SPANS, width) ? WIDTH_SPANS[width as A2uiWidth] : undefined // It is one of its keys.
}

export function isBlockSpan(span: number): boolean {
  return Object.values(WIDTH_SPANS).includes(span)
}

export function hasWidth(node: A2uiComponent): boolean {
  return 'width' in node && node.width !== undefined
}

export function resolveA2uiSpan(node: A2uiComponent): number {
  // A MetricCard with "half" takes 6 columns, and one without a width takes its catalogue span of
  // 4.
  return 'width' in node && node.width ? WIDTH_SPANS[node.width] : A2UI_CATALOG[node.component].span
}
