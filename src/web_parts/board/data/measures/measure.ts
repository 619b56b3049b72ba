/** A figure that a card can name. */
export type Measure = { readonly id: string; readonly label: string }
