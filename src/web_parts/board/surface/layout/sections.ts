import { type A2uiSurfaceSpec, childIdsOf, dataPointerOf } from '../../contract/surface-spec'
import { leavesOf } from '../../controls/followed-choices'
import { sourceConnectorType } from '../../data/registry/source-registry'
import type { A2uiNodeContext } from '../../spec/board-view'
import { hasWidth } from '../../spec/catalogue/column-spans'
import type { A2uiComponent, A2uiComponentOf } from '../../spec/catalogue/component-schema'
import { drawsAnything } from '../renderer/node-draws'
import { a2uiIsTileRow } from './root-segments'

/** What a section's heading takes over from the cards below it. */

type Components = ReadonlyMap<string, A2uiComponent>
type Section = A2uiComponentOf<'Section'>

/** Five figures of a store and four of its e-mails, in one row. */
const COMBINED_FIGURES = 9
/** Compact figures need less room than cards. */
const COMPACT_ROW_MAX = 6

/** The chart whose tabs stand in the section's heading. */
export function a2uiSectionHeaderChartId(section: Section, byId: Components): string | null {
  const chart = childrenIn(section, byId).find(
    (node) => node.component === 'LineChart' && node.measureSwitch === true && node.series !== undefined,
  )
  return chart?.id ?? null
}

/** Whether a section shows the title of a chart, so that the chart itself needs none. */
export function a2uiSectionOwnsChartTitle(node: A2uiComponent, byId: Components): boolean {
  if (!isChart(node) || !('title' in node)) return false
  return sectionsWith(node, byId).some(
    (section) =>
      a2uiSectionHeaderChartId(section, byId) === node.id ||
      (section.view !== undefined && section.title === node.title),
  )
}

/** Whether a row holds the compact figures under a section's heading. */
export function a2uiIsSectionFiguresRow(node: A2uiComponent, byId: Components): boolean {
  if (node.component !== 'Row') return false
  const children = childrenIn(node, byId)
  const isCombined =
    node.children.length === COMBINED_FIGURES &&
    children.length === COMBINED_FIGURES &&
    children.every((child) => child.component === 'MetricCard' && !hasWidth(child))
  if (!isCombined && !a2uiIsTileRow(children, COMPACT_ROW_MAX)) return false
  const holdsOnlyFigures =
    children.length === node.children.length && children.every(({ component }) => component === 'MetricCard')
  return sectionsWith(node, byId).some((section) => {
    if (section.children[0] !== node.id || (isCombined && section.view !== 'cro')) return false
    if (a2uiSectionHeaderChartId(section, byId) !== null) return true
    const isNamed = Boolean(section.caption || section.title)
    return section.view !== undefined && isNamed && holdsOnlyFigures && !childrenIn(section, byId).some(isChart)
  })
}

/** Whether a figure card is one of them. */
export function a2uiIsSectionFigure(node: A2uiComponent, byId: Components): boolean {
  return [...byId.values()].some(
    (parent) => childIdsOf(parent).includes(node.id) && a2uiIsSectionFiguresRow(parent, byId),
  )
}

const SECTION_SOURCE_MARKS = ['klaviyo', 'shopify'] as const
/** The system that all figures shown in a section come from, where its heading says so for its cards. */
export type SectionSourceMark = (typeof SECTION_SOURCE_MARKS)[number]

type Board = Pick<A2uiNodeContext, 'byId' | 'spec' | 'bound' | 'tileLinks'>

export function a2uiSectionSourceMark(section: Section, board: Board): SectionSourceMark | null {
  const { byId, spec } = board
  const row = childrenIn(section, byId).find((child) => a2uiIsSectionFiguresRow(child, byId))
  const figures = row ? childrenIn(row, byId).filter((figure) => drawsAnything(figure, board)) : []
  if (figures.length === 0) return null
  // A store's figures come first, and its e-mails are told by their names.
  if (figures.length === COMBINED_FIGURES) return 'shopify'
  return SECTION_SOURCE_MARKS.find((mark) => figures.every((figure) => comesFrom(figure, mark, spec))) ?? null
}

/** Whether the heading over a chart says where its figures come from. */
export function a2uiSectionHeadingDrawsChartMark(node: A2uiComponent, board: Board): boolean {
  return sectionsWith(node, board.byId).some((section) => {
    const mark = a2uiSectionSourceMark(section, board)
    return mark !== null && comesFrom(node, mark, board.spec)
  })
}

function comesFrom(node: A2uiComponent, connector: string, spec: A2uiSurfaceSpec): boolean {
  const leaves = leavesOf(spec, dataPointerOf(node) ?? '')
  return leaves.length > 0 && leaves.every(({ source }) => sourceConnectorType(source) === connector)
}

export function childrenIn(node: A2uiComponent, byId: Components): readonly A2uiComponent[] {
  return childIdsOf(node).flatMap((id) => byId.get(id) ?? [])
}

function sectionsWith(node: A2uiComponent, byId: Components): readonly Section[] {
  return [...byId.values()].filter(
    (parent): parent is Section => parent.component === 'Section' && parent.children.includes(node.id),
  )
}

function isChart({ component }: A2uiComponent): boolean {
  return component.endsWith('Chart')
}
