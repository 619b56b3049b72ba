/** An element that a task's quick card may stand at carries this, with the task's id. */
export const CARD_ANCHOR_ATTRIBUTE = 'data-card-anchor'

export const cardOpener = (title: string, dates: string) => `${title}, ${dates}`

export function cardAnchorOf(taskId: string): HTMLElement | null {
  return document.querySelector<HTMLElement>(`[${CARD_ANCHOR_ATTRIBUTE}=${JSON.stringify(taskId)}]`)
}
