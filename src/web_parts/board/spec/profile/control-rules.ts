/*
 * Words the refusals an author gets when an entry cannot follow the controls that it names in
 * `dependsOnControls`. Two of the exported functions only phrase a refusal that the caller has
 * already decided on. The others inspect an entry together with the declared controls and return
 * null when nothing clashes. They share `followedOf`, which resolves the names and keeps the
 * controls of the wanted kinds in the order the entry lists them. No text says where the entry
 * stands, so the caller has to add a path.
 */
import type { DeclaredControl, DeclaredControlKind, DeclaredControls } from '../../contract/declared-controls'
import { type A2uiSourceLeaf, ownEntry } from '../../contract/surface-spec'
import { quotedList } from '../../data/datasets/dataset-cells'
import { USER_DATASET_SOURCE_ID } from '../../data/datasets/tabular-sources'
import {
  A2UI_ATTRIBUTION_MODEL_SOURCES,
  A2UI_COMPARE_SWITCH_SOURCES,
  A2UI_FILTER_SOURCES,
  A2UI_QUICKBOOKS_WEEK_RANGE_REPORT,
  A2UI_STORE_SOURCES,
  A2UI_WEEK_RANGE_SOURCES,
  a2uiSourceDayZone,
  leafAccountParam,
  reachableHonouringSources,
} from '../../data/registry/source-follows'

/** What an author is told about the controls that an entry follows. */

const list = (sources: readonly string[]) => sources.join(', ')

/** Why a source can't follow a kind of control. */
export function controlKindRefusal(source: string, key: string, kind: Exclude<DeclaredControlKind, 'account'>): string {
  // Ends in a dash because each case that uses it completes the sentence with its own reason.
  const cannot = (name: string) => `"${source}" cannot follow the ${name} control "${key}" —`
  // There is no default on purpose of the return type: under strict null checks, a new kind
  // without a case here fails to compile instead of giving undefined.
  switch (kind) {
    case 'weekRange':
      return `${cannot('week-range')} it does not read a date range. These sources can: ${list(A2UI_WEEK_RANGE_SOURCES)} (quickbooks.report only for "${A2UI_QUICKBOOKS_WEEK_RANGE_REPORT}")`
    case 'dateRange':
      return `${cannot('date-range')} it does not filter by a date range here. These sources can: ${honouringSourcesList((id) => id, new Set())}`
    case 'filter':
      return `${cannot('filter')} it cannot be narrowed to one channel, device or country, so its block would show everything while the filter says otherwise. These sources can: ${list(A2UI_FILTER_SOURCES)}. Leave it off "dependsOnControls"; the board says the filter does not apply to it`
    case 'compare':
      return `${cannot('compare')} it has no prior period to compare against. These sources can: ${list(A2UI_COMPARE_SWITCH_SOURCES)}`
    case 'store':
      return `${cannot('store')} it cannot be narrowed to one shop here, so its block would keep showing every shop while the picker says otherwise. These sources can: ${list(A2UI_STORE_SOURCES)}. Leave it off "dependsOnControls"`
    case 'attributionModel':
      return `${cannot('attribution model')} it is not read under an attribution model. These sources can: ${list(A2UI_ATTRIBUTION_MODEL_SOURCES)}. Leave it off "dependsOnControls"`
    case 'client':
      return notFollowed(key, 'client', 'chooses the client of the whole board')
    case 'view':
      return notFollowed(key, 'view', 'shows and hides parts of the board')
    case 'source':
      return notFollowed(key, 'source', 'shows and hides parts of the board')
  }
}

/** "a, b or c (only when …)". */
function honouringSourcesList(quote: (source: string) => string, leftOut: ReadonlySet<string>): string {
  // Names "a", "b" and "c" give "a, b or c", a single name stands alone, and an empty list becomes
  // a sentence of its own.
  const names = reachableHonouringSources()
    .filter(({ source }) => !leftOut.has(source))
    .map(({ source, condition }) => (condition ? `${quote(source)} (only when ${condition})` : quote(source)))
  // `pop` shortens `names`, which is harmless to the registry's list because `filter` and `map`
  // have made a new array.
  const last = names.pop()
  if (last === undefined) return 'no source currently honours a date range'
  return names.length > 0 ? `${names.join(', ')} or ${last}` : last
}

/**
 * The source isn't named here, since these kinds are refused whatever the source is.
 */
function notFollowed(key: string, name: string, does: string): string {
  return `"${key}" is a ${name} control, which ${does} and changes no single read. Leave it off "dependsOnControls"`
}

/**
 * Kept apart from `controlKindRefusal` because the kind alone doesn't settle it: the control's
 * connector type has to match an account that the source reads.
 */
export function accountControlRefusal(source: string, key: string): string {
  return `"${source}" cannot follow the account control "${key}" — it reads no account of that system. Leave it off "dependsOnControls"`
}

/**
 * Carries the kind in its type, so that callers can read `timeZone` or `connectorType` without a
 * cast.
 */
type Followed<Kind extends DeclaredControlKind> = readonly [
  key: string,
  control: Extract<DeclaredControl, { kind: Kind }>,
]

function followedOf<Kind extends DeclaredControlKind>(
  { dependsOnControls = [] }: A2uiSourceLeaf,
  controls: DeclaredControls,
  ...kinds: readonly Kind[]
): Followed<Kind>[] {
  // A name that resolves to no control is dropped silently, as `followedControlIssue` in the entry
  // rules reports it. An entry without `dependsOnControls` gives an empty list.
  return dependsOnControls
    .map((key) => [key, ownEntry(controls, key)] as const)
    .filter((entry): entry is Followed<Kind> => kinds.some((kind) => entry[1]?.kind === kind))
}

function quotedKeys(followed: readonly (readonly [string, unknown])[]): string {
  return quotedList(
    followed.map(([key]) => key),
    ' and ',
  )
}

export function dateControlsIssue(leaf: A2uiSourceLeaf, controls: DeclaredControls): string | null {
  const dates = followedOf(leaf, controls, 'weekRange', 'dateRange')
  // Two week-range controls together are accepted. The clash needs at least one date range among
  // them, as in "dates weeks".
  if (dates.length < 2 || !dates.some(([, { kind }]) => kind === 'dateRange')) return null
  return `follows ${quotedKeys(dates)}, but a block can follow only one date control — both set the dates it reads. Keep one of them in "dependsOnControls"`
}

export function dateZoneIssue(leaf: A2uiSourceLeaf, controls: DeclaredControls): string | null {
  const zone = a2uiSourceDayZone(leaf.source)
  // Both sides go through `zoneOf`, so a control without a zone agrees with a source without one.
  // Only the first control that differs is reported.
  const [other] = followedOf(leaf, controls, 'dateRange').filter(
    ([, { timeZone }]) => zoneOf(timeZone) !== zoneOf(zone),
  )
  if (!other) return null
  const [key, { timeZone }] = other
  const follows = `follows the date range "${key}", which counts ${zoneOf(timeZone)} days, but "${leaf.source}" keeps`
  // A source without a zone keeps UTC days. A control that differs from it must then carry a
  // `timeZone`, so taking that off always settles the clash.
  return zone === undefined
    ? `${follows} UTC days. Take "timeZone" off that control, or follow another one`
    : `${follows} its days in ${zone}. Add "timeZone": "${zone}" to that control`
}

function zoneOf(timeZone: string | undefined): string {
  return timeZone ?? 'UTC'
}

export function compareControlsIssue(leaf: A2uiSourceLeaf, controls: DeclaredControls): string | null {
  const compares = followedOf(leaf, controls, 'compare')
  // Stricter than the date rule, as two controls of this one kind are enough for a clash.
  if (compares.length < 2) return null
  return `follows ${quotedKeys(compares)}, but a block can follow only one compare control — each picks what its change is measured against. Keep one of them in "dependsOnControls"`
}

export function fileCompareIssue(leaf: A2uiSourceLeaf, controls: DeclaredControls): string | null {
  if (leaf.source !== USER_DATASET_SOURCE_ID || followedOf(leaf, controls, 'compare').length === 0) return null
  // A week-range control beside the compare control doesn't count here; only a date range lets a
  // file be compared.
  if (followedOf(leaf, controls, 'dateRange').length > 0) return null
  return 'a file has no previous period of its own — it can follow "compare" only beside a "dateRange" control, which cuts both periods from its first date column. Add that control to "dependsOnControls", or take "compare" off'
}

export function storeParamIssue(leaf: A2uiSourceLeaf, controls: DeclaredControls): string | null {
  const [store] = followedOf(leaf, controls, 'store')
  // The presence of the param is what matters, so even a null shop in it clashes with the picker.
  if (!store || !leaf.params || !Object.hasOwn(leaf.params, 'store')) return null
  return `names a shop in "store" and also follows the store control "${store[0]}" — the board's store picker decides which shop this block reads. Take "store" out of its params`
}

export function accountParamIssue(leaf: A2uiSourceLeaf, controls: DeclaredControls): string | null {
  for (const [key, { connectorType }] of followedOf(leaf, controls, 'account')) {
    // Which param holds the account depends on the source and the connector type: for "ga4.report"
    // under a "google_analytics" control it is "property_id". No param at all means that the
    // source can't follow the control, which `accountControlRefusal` covers, so the loop moves on.
    const param = leafAccountParam(leaf.source, connectorType)
    if (param === undefined || !leaf.params || !Object.hasOwn(leaf.params, param)) continue
    return `names an account in "${param}" and also follows the account control "${key}" — the board's account switcher decides which account this block reads. Take "${param}" out of its params`
  }
  return null
}

export function accountStoreConflictIssue(leaf: A2uiSourceLeaf, controls: DeclaredControls): string | null {
  const [store] = followedOf(leaf, controls, 'store')
  // Only an account control that sets the "store" param competes with the store control. An
  // account kept in another param can stand beside it.
  const account = followedOf(leaf, controls, 'account').find(
    ([, { connectorType }]) => leafAccountParam(leaf.source, connectorType) === 'store',
  )
  if (!store || !account) return null
  return `follows the store control "${store[0]}" and the account control "${account[0]}", which both decide which shop this block reads. Keep one of them in "dependsOnControls"`
}
