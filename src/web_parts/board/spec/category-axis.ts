import { A2UI_CATALOG } from './catalogue/catalogue'
import type { A2uiComponent } from './catalogue/component-schema'

/** The column that a chart groups by. */
export function a2uiCategoryAxis(node: A2uiComponent): string | undefined {
  return A2UI_CATALOG[node.component].groupsByColumn && 'groupBy' in node ? node.groupBy : undefined
}
