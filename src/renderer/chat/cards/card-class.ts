/** The box of every card in the log. */
export const CARD_CLASS = 'wrap-anywhere flex w-full min-w-0 max-w-md flex-col rounded-card border border-border p-3'

/** A card that waits for the person is raised. One that doesn't lies flat. */
export const cardGround = (isActive: boolean) => (isActive ? 'bg-surface shadow-card' : 'text-secondary')
