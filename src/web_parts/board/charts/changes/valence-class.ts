import type { Valence } from '../../series/comparison/measure-polarity'

/** A change is coloured by whether it is good news, not by its direction. */
export const VALENCE_TONE_CLASS: Readonly<Record<Valence, string>> = {
  good: 'tone-green',
  bad: 'tone-red',
  neutral: 'tone-gray',
}

export const VALENCE_TEXT_CLASS: Readonly<Record<Valence, string>> = {
  good: 'text-success',
  bad: 'text-destructive',
  neutral: 'text-muted',
}
