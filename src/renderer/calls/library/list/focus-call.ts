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
  const tab = library.querySelector<HTMLElement>('[role="tab"][aria-selected="true"]')
  ;(open ?? tab ?? library.querySelector('button'))?.focus({ preventScroll: true })
}
