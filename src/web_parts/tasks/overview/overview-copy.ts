/**
 * Holds the words that the Overview shows or has read out, as plain strings or as functions of a
 * card's title. `CARD_FAILURES` is keyed by the action names that `send` in the cards hook
 * accepts, so a new kind of change needs its pair of messages here first.
 */
export const OVERVIEW_COPY = {
  addCard: 'Add card',
  addCardTitle: 'Add a card',
  removeCard: 'Remove card',
  ourSide: 'If it keeps failing, the issue is on our side.',
  reorder: (title: string) => `Reorder ${title}`,

  glance: 'At a glance',
  glanceOptions: 'At a glance options',
  glanceFailed: 'The figures couldn’t be loaded',

  lists: 'Lists',
  listsOptions: 'Lists options',
  listsFailed: 'The Lists couldn’t be loaded',
  listsEmpty: 'No Lists yet',
  columns: 'Columns',
  newList: 'New List',
  newListPrompt: 'List name',
  newListPlaceholder: 'e.g. Launch tasks',
  newListDenied: 'You need Member access here to add a List',
  confirm: 'Confirm',

  workload: 'Tasks by status',
  workloadOptions: 'Workload options',
  workloadFailed: 'The Workload couldn’t be loaded',
}

/** What is said of a change that wasn't made, and of one that may have been. */
export const CARD_FAILURES = {
  add: {
    failed: "Couldn't add the card.",
    maybe: "We couldn't reach Vemra, so the card may or may not have been added.",
  },
  save: {
    failed: "Couldn't save the card's settings.",
    maybe: "We couldn't reach Vemra, so the card's settings may or may not have been saved.",
  },
  remove: {
    failed: "Couldn't remove the card.",
    maybe: "We couldn't reach Vemra, so the card may or may not have been removed.",
  },
  move: {
    failed: "Couldn't move the card.",
    maybe: "We couldn't reach Vemra, so the card may or may not have been moved.",
  },
}
/**
 * Said when the server accepted the new card but its answer held no usable id. Without one the
 * card can't be changed or removed, so it isn't drawn.
 */
export const ADD_UNREADABLE = 'The card was probably added, but we couldn’t show it. Open the Overview again to see it.'

/**
 * The arrow keys named in the instructions are those of `KEY_STEPS` in the canvas, so the two have
 * to change together.
 */
export const CARD_DRAG_COPY = {
  instructions:
    'Press Space to pick up the card. The arrow keys choose its place. Press Space or Enter to drop it, or Escape to cancel.',
  pickedUp: (title: string) => `Picked up ${title}.`,
  // `place` counts from 1; the caller adds the 1 to its index.
  over: (title: string, place: number, count: number) => `${title} is card ${place} of ${count}.`,
  dropped: (title: string) => `Dropped ${title}.`,
  // True without any undoing, because cards change their order on a drop and not during the drag.
  cancelled: (title: string) => `${title} is back in its place.`,
}
