/*
 * Resolves the picked values of a whole board against its declared controls. It first checks the
 * day and the keys, then hands each control to the resolver of its kind with the part of the
 * context it needs. The result holds one resolved control per declared key, or the first error and
 * no controls at all.
 */
import { parseYmd } from '../../contract/board-days'
import type { DeclaredControl, DeclaredControls } from '../../contract/declared-controls'
import type { ResolvedControl, ResolvedControls } from '../../contract/resolved-controls'
import { ownEntry } from '../../contract/surface-spec'
import { a2uiDayInZone } from '../days/benchmarks'
import {
  type ClientDraw,
  type Resolution,
  refused,
  resolveAccount,
  resolveAttributionModel,
  resolveClient,
  resolveFilter,
  resolveSource,
  resolveStore,
  resolveView,
  type ViewRosterClient,
} from './resolve-choices'
import { resolveCompare, resolveDateRange, resolveWeekRange } from './resolve-days'

/** What a board is drawn for, beside its specification. */
export type ControlsContext = {
  /** The addresses of the shops that this viewer may pick. */
  readonly storeChoices?: readonly string[] | null
  readonly storeNames?: Readonly<Record<string, string>>
  readonly client?: ClientDraw
  /** Without it, the clients couldn't be read. */
  readonly viewRoster?: readonly ViewRosterClient[]
  readonly viewWithheld?: boolean
  /**
   * When this isn't set, the picker is withheld. When it is set but there are no groups, the
   * picker is merely empty.
   */
  readonly sourceEnabled?: boolean
  readonly sourceGroups?: readonly string[]
  /** In ms. Without it, a date range in a time zone counts UTC days too. */
  readonly now?: number
}

type ResolvedAll =
  { readonly ok: true; readonly controls: ResolvedControls } | { readonly ok: false; readonly error: string }

/** Turns what people picked into what a board is drawn with. The first control that can't be resolved ends it. */
export function resolveA2uiControls(
  declared: DeclaredControls | undefined,
  values: Readonly<Record<string, unknown>> | undefined,
  today: string,
  context: ControlsContext = {},
): ResolvedAll {
  if (!parseYmd(today)) throw new RangeError(`resolveA2uiControls: "${today}" is not a calendar day`)
  // Compares own keys, so an inherited name such as `constructor` doesn't pass as declared.
  const unknownKey = Object.keys(values ?? {}).find((key) => !declared || !Object.hasOwn(declared, key))
  if (unknownKey !== undefined) return refused(`control "${unknownKey}" is not declared on this board`)
  // Looked up before the loop, because a comparison may be declared ahead of the date range that
  // it depends on.
  const draw = { today, context, hasDateRange: Object.values(declared ?? {}).some(({ kind }) => kind === 'dateRange') }
  const controls: [string, ResolvedControl][] = []
  for (const [key, control] of Object.entries(declared ?? {})) {
    // A missing value becomes `null`, which the resolvers read as nothing picked. `false` is kept,
    // as it switches a comparison off.
    const resolved = resolveOne(key, control, ownEntry(values, key) ?? null, draw)
    if (!resolved.ok) return resolved
    controls.push([key, resolved.control])
  }
  return { ok: true, controls: Object.fromEntries(controls) }
}

/**
 * What stays the same for all controls of one call.
 */
type Draw = { readonly today: string; readonly context: ControlsContext; readonly hasDateRange: boolean }

function resolveOne(
  key: string,
  declared: DeclaredControl,
  value: unknown,
  { today, context, hasDateRange }: Draw,
): Resolution {
  // Each case returns, so under strict null checks a new kind without a case fails to compile.
  switch (declared.kind) {
    case 'dateRange': {
      const { timeZone } = declared
      // A zone alone isn't enough, as its day is worked out from the moment `now`. Week ranges and
      // comparisons below keep to `today`.
      const isZoned = timeZone !== undefined && context.now !== undefined
      return resolveDateRange(key, declared, value, isZoned ? a2uiDayInZone(context.now, timeZone) : today)
    }
    case 'weekRange':
      return resolveWeekRange(key, declared.defaultWeeks, value, today)
    case 'compare':
      // A declared benchmark wins. Otherwise a board with a date range compares with the previous
      // period, and one without compares with nothing.
      return resolveCompare(key, declared.defaultBenchmark ?? (hasDateRange ? 'previous_period' : null), value, today)
    case 'filter':
      return resolveFilter(key, declared, value)
    case 'store':
      return resolveStore(key, context.storeChoices ?? null, context.storeNames, value)
    case 'client':
      return resolveClient(key, context.client ?? {}, value)
    case 'view':
      return resolveView(key, context.viewRoster ?? null, context.viewWithheld === true, value)
    case 'source':
      // `null` switches the picker off, while an empty list leaves it on without choices.
      return resolveSource(key, context.sourceEnabled ? (context.sourceGroups ?? []) : null, value)
    case 'account':
      return resolveAccount(key, declared, value)
    case 'attributionModel':
      return resolveAttributionModel(key, value)
  }
}
