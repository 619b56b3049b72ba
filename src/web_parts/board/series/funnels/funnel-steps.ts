/** The steps of a shopper's way through a store, in its order. Each counts the sessions that reached it. */
export const FUNNEL_STEP_MEASURES = ['sessions', 'added_to_cart', 'reached_checkout', 'completed_checkout'] as const
export type FunnelStepMeasure = (typeof FUNNEL_STEP_MEASURES)[number]

export const FUNNEL_DEFAULT_STEPS: readonly FunnelStepMeasure[] = [...FUNNEL_STEP_MEASURES]
export const FUNNEL_MIN_STEPS = 2
export const FUNNEL_MAX_STEPS = FUNNEL_STEP_MEASURES.length

export const FUNNEL_OUT_OF_ORDER_REASON = `A funnel's steps follow a shopper's way through the store: ${FUNNEL_STEP_MEASURES.join(', ')}.`

export function funnelStepsInOrder(steps: readonly FunnelStepMeasure[]): boolean {
  const places = steps.map((step) => FUNNEL_STEP_MEASURES.indexOf(step))
  return places.every((place, index) => index === 0 || place >= (places[index - 1] ?? 0))
}
