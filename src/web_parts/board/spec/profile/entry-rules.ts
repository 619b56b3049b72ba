/*
 * Checks the entries of a specification against what their sources can do, and returns an issue
 * with a path for each mismatch. Entries are first flattened into leaves, so an operand of a
 * calculation meets the same checks as a plain entry, plus stricter ones because its figure is
 * combined with others. Leaves with an unknown source drop out before any check. `leafIssues` then
 * joins the results of separate checks, so one leaf can bring several issues, and it takes the
 * clashes between controls from the control rules.
 */
import { planA2uiWeeklyGridReads } from '../../blocks/weekly-grid/read-plan'
import { actsOnWholeBoard, type DeclaredControls } from '../../contract/declared-controls'
import { type A2uiSourceLeaf, type A2uiSpecIssue, isA2uiDerivedDescriptor, ownEntry } from '../../contract/surface-spec'
import { A2UI_VIEW_KLAVIYO_SOURCE } from '../../controls/view-choices'
import { OPERAND_READERS } from '../../data/derived/operand-readers'
import { leafAccountParam, leafHonoursControlKind } from '../../data/registry/source-follows'
import { isDataSourceId } from '../../data/registry/source-registry'
import type { A2uiSurface } from '../catalogue/component-schema'
import {
  accountControlRefusal,
  accountParamIssue,
  accountStoreConflictIssue,
  compareControlsIssue,
  controlKindRefusal,
  dateControlsIssue,
  dateZoneIssue,
  fileCompareIssue,
  storeParamIssue,
} from './control-rules'
import { sourceParamsIssues } from './source-params-issues'

/** The GA4 param that a filter control sets. */
const GA4_BOARD_FILTER_PARAM = 'board_filter'
/** They read one Klaviyo account, whatever clients a view lists. */
const ONE_KLAVIYO_ACCOUNT_SOURCES: readonly string[] = ['klaviyo.performance', 'klaviyo.marketing']
/** The sources that report a single number. */
const DERIVE_OPERAND_SOURCES: readonly string[] = Object.keys(OPERAND_READERS)

/**
 * `operands` also tells the two sorts of leaf apart: it is null for a plain entry, and a list,
 * even if of one, inside a calculation.
 */
type EntryLeaf = {
  readonly leaf: A2uiSourceLeaf
  /** Where it stands in the specification. */
  readonly base: string
  /** The other figures of its calculation, and itself. */
  readonly operands: readonly A2uiSourceLeaf[] | null
  /** A weekly grid's own rules check what the grid sends. */
  readonly isReadByGrid: boolean
}

/** What the sources can't do that a specification asks of them. */
export function a2uiEntryIssues(spec: A2uiSurface): readonly A2uiSpecIssue[] {
  // Planned once from the whole surface, because an entry doesn't show by itself that a grid reads
  // it.
  const gridReads = planA2uiWeeklyGridReads(spec)
  const leaves = Object.entries(spec.dataModel.sources).flatMap(([key, entry]): EntryLeaf[] => {
    const base = `dataModel.sources.${key}`
    if (!isA2uiDerivedDescriptor(entry)) {
      return [{ leaf: entry, base, operands: null, isReadByGrid: gridReads.has(key) }]
    }
    const operands = entry.derive.of
    // The first operand of an entry "it" gets the path "dataModel.sources.it.derive.of.0". Each
    // operand receives the full list, which `followedControlIssue` needs to compare it with its
    // neighbours.
    return operands.map((leaf, position) => {
      return { leaf, base: `${base}.derive.of.${position}`, operands, isReadByGrid: false }
    })
  })
  // An entry whose source the app doesn't know costs its own card, not the page.
  return leaves
    .filter(({ leaf }) => isDataSourceId(leaf.source))
    .flatMap((each) => leafIssues(each, spec.controls ?? {}))
}

function leafIssues(each: EntryLeaf, controls: DeclaredControls): A2uiSpecIssue[] {
  const { leaf, base, operands, isReadByGrid } = each
  const { source, params } = leaf
  // Turns null into an empty list, so that a check that finds nothing vanishes when the results
  // are spread.
  const at = (field: string, message: string | null): A2uiSpecIssue[] =>
    message === null ? [] : [{ path: `${base}.${field}`, message }]
  // The schema sees the params with the accounts filled in, or a required account param would be
  // called missing although a switcher supplies it. The later checks get the leaf as written; with
  // the filled params, `accountParamIssue` would take the switcher's own value for a clash.
  const refusedParams = isReadByGrid
    ? []
    : sourceParamsIssues(source, paramsWithAccounts(leaf, controls), { validateSchema: true })
  return [
    ...at('source', viewIssue(source, controls)),
    ...refusedParams.map(({ path, message }) => ({ path: [`${base}.params`, ...path].join('.'), message })),
    ...at(`params.${GA4_BOARD_FILTER_PARAM}`, filterParamIssue(params)),
    ...at('source', operands && operandIssue(source)),
    ...(leaf.dependsOnControls ?? []).flatMap((key) =>
      at('dependsOnControls', followedControlIssue(leaf, operands, key, controls)),
    ),
    ...at('dependsOnControls', dateControlsIssue(leaf, controls)),
    ...at('dependsOnControls', dateZoneIssue(leaf, controls)),
    ...at('dependsOnControls', compareControlsIssue(leaf, controls)),
    ...at('dependsOnControls', fileCompareIssue(leaf, controls)),
    ...at('params.store', storeParamIssue(leaf, controls)),
    ...at('params', accountParamIssue(leaf, controls)),
    ...at('dependsOnControls', accountStoreConflictIssue(leaf, controls)),
  ]
}

function viewIssue(source: string, controls: DeclaredControls): string | null {
  // The view control needn't be followed by the entry. Its presence on the board is enough to
  // refuse these sources.
  const view = Object.keys(controls).find((key) => controls[key]?.kind === 'view')
  if (view === undefined || !ONE_KLAVIYO_ACCOUNT_SOURCES.includes(source)) return null
  return `"${source}" reads one Klaviyo account whatever the view control "${view}" lists, so it cannot sit on a board with a view switch — use "${A2UI_VIEW_KLAVIYO_SOURCE}", which follows the view's clients`
}

/** The params as they are sent under the default account of each switcher. */
function paramsWithAccounts(leaf: A2uiSourceLeaf, controls: DeclaredControls): A2uiSourceLeaf['params'] {
  const accounts = (leaf.dependsOnControls ?? []).flatMap((key) => {
    const control = ownEntry(controls, key)
    if (control?.kind !== 'account') return []
    const param = leafAccountParam(leaf.source, control.connectorType)
    // The first account listed counts as the default. A control without accounts, or one whose
    // system the source doesn't read, adds nothing.
    const [first] = control.accounts
    return param !== undefined && first ? [[param, first.value] as const] : []
  })
  // Accounts are spread last and so override a value written in the spec. Without any, the params
  // pass through unchanged, undefined included.
  return accounts.length > 0 ? { ...leaf.params, ...Object.fromEntries(accounts) } : leaf.params
}

function filterParamIssue(params: A2uiSourceLeaf['params']): string | null {
  // Refused whatever it holds, even an empty object.
  if (!params || !Object.hasOwn(params, GA4_BOARD_FILTER_PARAM)) return null
  return `"${GA4_BOARD_FILTER_PARAM}" is set by a board filter control, never written into a spec — declare a {"kind":"filter"} control and name it in "dependsOnControls" instead`
}

function operandIssue(source: string): string | null {
  if (DERIVE_OPERAND_SOURCES.includes(source)) return null
  return `"${source}" does not report a single number, so it cannot be part of a calculation — these can: ${DERIVE_OPERAND_SOURCES.join(', ')}`
}

/** Why an entry can't follow one control. */
function followedControlIssue(
  { source, params }: A2uiSourceLeaf,
  operands: readonly A2uiSourceLeaf[] | null,
  key: string,
  controls: DeclaredControls,
): string | null {
  const control = ownEntry(controls, key)
  if (!control) return `"${key}" does not resolve — controls has no "${key}" entry`
  const { kind } = control
  // The list includes this leaf, which does name the key, so only another operand can make this
  // true. With "store" on the first of two operands, the first is reported and the second isn't,
  // as it never names the control. A plain entry gives false.
  const followsAlone = operands?.some(({ dependsOnControls = [] }) => !dependsOnControls.includes(key)) ?? false
  const operand = `"${source}" is one operand of a calculation — a calculated figure`
  // Filter and compare controls are refused for an operand even when all the figures follow them,
  // so these cases don't look at `followsAlone`.
  if (operands && kind === 'filter') {
    return `${operand} cannot follow the filter control "${key}", because its other figures would stay unfiltered`
  }
  if (operands && kind === 'compare') {
    return `${operand} has no prior period to compare against, so it cannot follow the compare control "${key}"`
  }
  if (followsAlone && kind === 'store') {
    return `${operand} can follow the store control "${key}" only when every figure in it does, or one figure would read one shop while the others read every shop`
  }
  // Must return before the last check, because `controlKindRefusal` has no text for an account
  // control.
  if (kind === 'account') {
    if (followsAlone) {
      return `${operand} can follow the account control "${key}" only when every figure in it does, or one figure would read one account while the others read every account`
    }
    return leafAccountParam(source, control.connectorType) ? null : accountControlRefusal(source, key)
  }
  // The params matter besides the source: "quickbooks.report" may follow a week range for one
  // report and not for another.
  return !actsOnWholeBoard(kind) && leafHonoursControlKind(source, params, kind)
    ? null
    : controlKindRefusal(source, key, kind)
}
