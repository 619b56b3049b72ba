/** Focuses a call in the list without scrolling. */
export function focusCall(library: HTMLElement, callId: string) {
  focusCardOrTab(library, cardOf(library, callId))
}

/** Moves focus to a deleted call's neighbour before the call leaves the list. */
export function focusOffGoneCard(library: HTMLElement, callId: string) {
  const cards = cardsIn(library)
  const place = cards.findIndex((card) => card.dataset.callId === callId && card.contains(document.activeElement))
  if (place >= 0) focusCardOrTab(library, cards[place + 1] ?? cards[place - 1])
}

export const cardOf = (library: HTMLElement, callId: string) =>
  cardsIn(library).find(({ dataset }) => dataset.callId === callId)

const cardsIn = (library: HTMLElement) => [...library.querySelectorAll<HTMLElement>('[data-call-id]')]

function focusCardOrTab(library: HTMLElement, card: HTMLElement | undefined) {
  const open = card?.querySelector<HTMLElement>('[data-open-call]')
  const target = open ?? focusAfterDelete(library)
  target?.focus({ preventScroll: true })
}

/** Where the focus goes when no card is left to take it. */
function focusAfterDelete(library: HTMLElement): HTMLElement | null {
  return library.querySelector<HTMLElement>('[role="tab"][aria-selected="true"]') ?? library.querySelector('button')
}
