import { type RefObject, useEffect, useEffectEvent, useRef } from 'react'
import { motionSafeScrollIntoView } from '../../../../renderer/shared/layout/motion-safe-scroll-into-view'
import { useTransientState } from '../../../../renderer/shared/use-transient-state'

/** Carries the id that a link to a card names. */
export const CARD_ANCHOR_ATTRIBUTE = 'data-card-anchor'
const CARD_HIGHLIGHT_MS = 2400

/** Brings the card that a link names into view, once for each id. Answers the id to highlight. */
export function useCardDeepLink(
  root: RefObject<HTMLElement | null>,
  anchorId: string | null | undefined,
  onUsed: (() => void) | undefined,
): string | null {
  const usedId = useRef<string | null>(null)
  const [highlighted, highlight] = useTransientState<{ readonly id: string }>(CARD_HIGHLIGHT_MS)
  const reportUsed = useEffectEvent(() => onUsed?.())

  useEffect(() => {
    if (!anchorId || anchorId === usedId.current || !root.current) return
    usedId.current = anchorId
    reportUsed()
    const cards = [...root.current.querySelectorAll<HTMLElement>(`[${CARD_ANCHOR_ATTRIBUTE}]`)]
    const card = cards.find((element) => element.getAttribute(CARD_ANCHOR_ATTRIBUTE) === anchorId)
    if (!card) return
    motionSafeScrollIntoView(card, { block: 'center' })
    card.focus({ preventScroll: true })
    highlight({ id: anchorId })
  }, [root, anchorId, highlight])

  return highlighted?.id ?? null
}
