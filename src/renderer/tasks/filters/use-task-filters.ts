import { useCallback, useEffect, useEffectEvent, useMemo } from 'react'
import type { FilterCondition, FilterField, TaskFilterOffer } from '../../../bridge/tasks/task-filter'
import { usePlaceState } from '../data/use-place-state'
import { conditionReady } from './condition-rules'

const FILTER_SEND_DELAY_MS = 300
const NO_OFFER: TaskFilterOffer = { offered: false, conditions: [], fields: [] }
const NONE: readonly never[] = []

/** A condition while it is being built. It may be incomplete, or name a field that isn't offered. */
export type FilterDraft = FilterCondition & { readonly id: string }
export type FilterRow = { readonly condition: FilterDraft; readonly field: FilterField }
export type TaskFilters = ReturnType<typeof useTaskFilters>

/** The conditions of a place's list and board. The complete ones become `sent` once the person has paused. */
export function useTaskFilters(place: string | null) {
  const [drafts, updateDrafts] = usePlaceState<readonly FilterDraft[]>(place, NONE)
  const [offer, updateOffer] = usePlaceState(place, NO_OFFER)
  const { offered, fields } = offer
  const [sent, updateSent] = usePlaceState<readonly FilterCondition[]>(place, NONE)

  const ready = useMemo(
    () => rowsOf(drafts, fields).filter(({ condition, field }) => conditionReady(condition, field.type)),
    [drafts, fields],
  )
  const toSend = ready.map(({ condition }) => plainCondition(condition))
  const [wantedText, sentText] = [JSON.stringify(toSend), JSON.stringify(sent)]
  const send = useEffectEvent(() => updateSent(() => toSend))
  useEffect(() => {
    if (wantedText === sentText) return
    const timer = setTimeout(send, FILTER_SEND_DELAY_MS)
    return () => clearTimeout(timer)
  }, [wantedText, sentText])

  return {
    offered,
    /** False until a read of this place has said what it offers. */
    isKnown: offer !== NO_OFFER,
    fields,
    drafts,
    setDrafts: useCallback((next: readonly FilterDraft[]) => updateDrafts(() => next), [updateDrafts]),
    ready,
    sent,
    remove: (draftId: string) => updateDrafts((now) => now.filter(({ id }) => id !== draftId)),
    clear: () => updateDrafts(() => NONE),
    /** Takes the offer that a read of this place answered. */
    know: useCallback((next: TaskFilterOffer) => updateOffer(() => next), [updateOffer]),
  }
}

/** The drafts whose field is offered. */
export function rowsOf(drafts: readonly FilterDraft[], fields: readonly FilterField[]): FilterRow[] {
  return drafts.flatMap((condition) => {
    const field = fields.find(({ key }) => key === condition.field)
    return field ? [{ condition, field }] : []
  })
}

export const toDraft = (condition: FilterCondition): FilterDraft => ({ ...condition, id: crypto.randomUUID() })

/** As it is sent and saved. */
export function plainCondition({ field, op, value, match }: FilterCondition): FilterCondition {
  return { field, op, value, ...(match !== undefined && { match }) }
}
