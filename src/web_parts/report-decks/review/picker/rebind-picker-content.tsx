/*
 * Renders the searchable radio list and keeps only the search text as state. `useGroups` turns the
 * availability, the review context, the suggestions and that text into the groups to show. The
 * component flattens these into one list of choosable keys, in screen order, from which both the
 * tab stop and the arrow moves follow. A click, Enter or Space goes to `onSelect` or `onHandleIt`,
 * while an arrow goes to `onPreview` if there is one.
 */
import { type KeyboardEvent, useId, useMemo, useRef, useState } from 'react'
import { connectorDisplayName } from '../../../board/charts/presentation'
import { FoundationSearchField } from '../../../kit/controls/foundation-fields'
import type { MetricSuggestion } from '../../resolver/label-records'
import { useDeckBrief, useHumanSlotTokens } from '../review-context'
import { DRAWER_COPY, NO_MATCH } from './drawer-copy'
import {
  buildBrandTokenOptions,
  buildHumanSlotOptions,
  buildOptions,
  type MetricAvailability,
  type RebindPickerOption,
  suggestedOptionsFor,
} from './picker-options'
import { ManualPickRow, PickerGroupHeading, RebindPickerRow } from './picker-rows'
import { groupMetricsBySource, matchesQuery, rankMetricOptions } from './search-options'

/** No field has an empty key. */
const MANUAL_PICK_KEY = ''
/**
 * Both pairs of arrows work, as in a native radio group. Any other key gives undefined.
 */
const STEPS: Partial<Record<string, 1 | -1>> = { ArrowDown: 1, ArrowRight: 1, ArrowUp: -1, ArrowLeft: -1 }
/**
 * One shared array: if the slot tokens change while slots are switched off, the memo yields the
 * same reference and the groups aren't rebuilt.
 */
const NO_OPTIONS: readonly RebindPickerOption[] = []

export interface RebindPickerContentProps {
  readonly availability: MetricAvailability
  readonly selectedToken?: string | null
  readonly onSelect: (token: string) => void
  /** Gets the arrow keys' moves. Without it, they select at once. */
  readonly onPreview?: (token: string) => void
  readonly includeHumanSlots?: boolean
  readonly includeBrandTokens?: boolean
  /** The finds that each field fills already. */
  readonly claimedByToken?: ReadonlyMap<string, readonly string[]>
  /** The find that is being bound. */
  readonly ownFind?: string
  /** Fields that can't be chosen, with the reason. */
  readonly disabledTokens?: ReadonlyMap<string, string>
  /** Offers that a person takes care of the text. */
  readonly onHandleIt?: () => void
  /**
   * Takes precedence over `selectedToken`: while it is set, no field is marked.
   */
  readonly manualSelected?: boolean
  readonly spotSuggestions?: readonly Pick<MetricSuggestion, 'token'>[]
}

/**
 * A null heading draws no heading, and its rows then have no description.
 */
interface Group {
  readonly heading: string | null
  readonly look: 'source' | 'plain'
  readonly options: readonly RebindPickerOption[]
}

/** A list of every field that can fill a spot, with a search. It stores nothing: its owner gets what was picked. */
export function RebindPickerContent(props: RebindPickerContentProps) {
  const { selectedToken, onSelect, onPreview, onHandleIt, manualSelected = false, disabledTokens } = props
  const [text, setText] = useState('')
  const groups = useGroups(props, text)
  const listRef = useRef<HTMLDivElement>(null)
  const id = useId()

  const fields = groups.flatMap(({ options }) => options.map(({ metricKey }) => metricKey))
  // Must match the order on screen, with the manual row first, or the arrow keys would jump about.
  // Disabled fields are left out, which is what makes the keys pass over them.
  const selectable = [...(onHandleIt ? [MANUAL_PICK_KEY] : []), ...fields.filter((key) => !disabledTokens?.has(key))]
  // Only one row can be reached with Tab: the selected one, or the first choosable one if the
  // selection is empty, disabled or hidden by the search.
  const hasTabStop = !manualSelected && selectedToken != null && selectable.includes(selectedToken)
  const tabStop = hasTabStop ? selectedToken : selectable[0]
  const choose = (key: string) => (key === MANUAL_PICK_KEY ? onHandleIt?.() : onSelect(key))

  function moveFocus(from: string, step: 1 | -1) {
    const key = selectable[nextSelectableIndex(selectable, from, step)]
    if (key === undefined) return
    // The manual row only gets focus. Calling `onHandleIt` here would hand the text over to a
    // person just by passing through.
    if (key !== MANUAL_PICK_KEY) (onPreview ?? onSelect)(key)
    const rows = [...(listRef.current?.querySelectorAll<HTMLElement>('[data-field-key]') ?? [])]
    // Comparing the dataset avoids a selector built from the key, which would need escaping, and
    // works for the manual row's empty key too.
    rows.find((row) => row.dataset.fieldKey === key)?.focus()
  }
  const rowOf = (key: string) => ({
    'data-field-key': key,
    tabIndex: key === tabStop ? 0 : -1,
    onClick: () => choose(key),
    onKeyDown(event: KeyboardEvent) {
      const step = STEPS[event.key]
      if (!step && event.key !== ' ' && event.key !== 'Enter') return
      // Keeps Enter from also triggering the button's own click, which would choose twice, and the
      // arrows from scrolling the list.
      event.preventDefault()
      if (step) moveFocus(key, step)
      else choose(key)
    },
  })

  return (
    <div className="grid gap-1">
      <div className="sticky top-0 z-1 bg-elevated py-1">
        <FoundationSearchField
          size="compact"
          label={DRAWER_COPY.rebindSearchLabel}
          placeholder={DRAWER_COPY.rebindSearchPlaceholder}
          value={text}
          onChange={setText}
        />
      </div>
      <div ref={listRef} role="radiogroup" aria-label={DRAWER_COPY.rebindTitle} className="grid">
        {onHandleIt && (
          <>
            <PickerGroupHeading id={`${id}-manual`} look="source">
              {DRAWER_COPY.manualPickGroupHeading}
            </PickerGroupHeading>
            <ManualPickRow row={rowOf(MANUAL_PICK_KEY)} isMarked={manualSelected} describedBy={`${id}-manual`} />
          </>
        )}
        {groups.map(({ heading, look, options }, index) => {
          // Built from the index, since a heading can contain spaces and an id in aria-describedby
          // can't.
          const headingId = heading ? `${id}-${index}` : undefined
          return (
            <div key={heading} className="grid">
              {heading && (
                <PickerGroupHeading id={headingId} look={look}>
                  {heading}
                </PickerGroupHeading>
              )}
              {options.map((option) => (
                <RebindPickerRow
                  key={option.metricKey}
                  option={option}
                  row={rowOf(option.metricKey)}
                  isMarked={!manualSelected && option.metricKey === selectedToken}
                  describedBy={headingId}
                  unavailableReason={disabledTokens?.get(option.metricKey)}
                  claimedBy={claimsOf(option.metricKey, props)}
                />
              ))}
            </div>
          )
        })}
        {groups.length === 0 && <p className="px-2 py-3 text-secondary">{NO_MATCH}</p>}
      </div>
    </div>
  )
}

/** What the list shows below the manual row. The search leaves the suggestions as they are. */
function useGroups(props: RebindPickerContentProps, text: string): readonly Group[] {
  const { availability, includeBrandTokens = false, includeHumanSlots = false, spotSuggestions } = props
  const brief = useDeckBrief()
  const slotTokens = useHumanSlotTokens()
  // Rebuilt whenever the map is a new object, so an owner should pass the same one as long as
  // nothing changed.
  const metrics = useMemo(() => buildOptions(availability), [availability])
  const brandTokens = useMemo(() => (includeBrandTokens ? buildBrandTokenOptions() : NO_OPTIONS), [includeBrandTokens])
  const humanSlots = useMemo(
    () => (includeHumanSlots ? buildHumanSlotOptions(slotTokens) : NO_OPTIONS),
    [includeHumanSlots, slotTokens],
  )
  // These are the same option objects as in the pools, not copies. The groups below rely on that
  // to tell which ones were suggested.
  const suggested = useMemo(
    () => suggestedOptionsFor(spotSuggestions, [metrics, brandTokens, humanSlots]),
    [spotSuggestions, metrics, brandTokens, humanSlots],
  )
  // `matchesQuery` expects this form. As the groups depend on it and not on the raw text, a
  // trailing space doesn't rebuild them.
  const query = text.trim().toLowerCase()
  return useMemo(() => {
    // Compares by reference, so that a suggested field isn't listed a second time under its
    // source.
    const others = (options: readonly RebindPickerOption[]) => options.filter((option) => !suggested.includes(option))
    // Brand tokens and slots are only filtered and keep their order. Metrics are ranked as well.
    const found = (options: readonly RebindPickerOption[]) =>
      others(options).filter((option) => matchesQuery(option, query))
    const groups: readonly Group[] = [
      { heading: DRAWER_COPY.spotSuggestionsGroupHeading, look: 'plain', options: suggested },
      ...sourceGroups(rankMetricOptions(others(metrics), query, brief)),
      { heading: DRAWER_COPY.brandTokenGroupHeading, look: 'plain', options: found(brandTokens) },
      { heading: DRAWER_COPY.humanSlotGroupHeading, look: 'plain', options: found(humanSlots) },
    ]
    // Dropping the empty groups is what lets a length of zero stand for "no match".
    return groups.filter(({ options }) => options.length > 0)
  }, [suggested, metrics, brandTokens, humanSlots, query, brief])
}

/** Two sources of one name, such as a shop's orders and its reports, share a heading. */
function sourceGroups(ranked: readonly RebindPickerOption[]): readonly Group[] {
  const groups: Group[] = []
  for (const { connector, options } of groupMetricsBySource(ranked)) {
    const heading = connectorDisplayName(connector)
    // Only neighbours are merged, so this needs sources of the same name to follow each other in
    // the order that `groupMetricsBySource` gives.
    const last = groups.at(-1)
    if (last && last.heading === heading)
      groups[groups.length - 1] = { ...last, options: [...last.options, ...options] }
    else groups.push({ heading, look: 'source', options })
  }
  return groups
}

function claimsOf(token: string, { claimedByToken, ownFind }: RebindPickerContentProps): readonly string[] {
  // With the finds 20,861 and 507 on a field and 507 as the own find, only 20,861 counts as a
  // claim.
  return (claimedByToken?.get(token) ?? []).filter((find) => find !== ownFind)
}

/** Wraps around at both ends. */
function nextSelectableIndex(keys: readonly string[], key: string, step: 1 | -1): number {
  const current = keys.indexOf(key)
  // A key that isn't in the list enters it at the near end: the first row going down, the last
  // going up.
  if (current < 0) return step > 0 ? 0 : keys.length - 1
  // Adding the length keeps the remainder from going negative: of three keys, up from index 0
  // gives (0 - 1 + 3) % 3 = 2.
  return (current + step + keys.length) % keys.length
}
