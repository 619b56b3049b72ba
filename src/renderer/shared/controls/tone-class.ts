/** The classes of the colour tones. Each domain decides which tone its things get. */
export const TONE_CLASS = {
  green: 'tone-green',
  amber: 'tone-amber',
  red: 'tone-red',
  blue: 'tone-blue',
  gray: 'tone-gray',
  slate: 'tone-slate',
  terra: 'tone-terra',
  olive: 'tone-olive',
  purple: 'tone-purple',
  pink: 'tone-pink',
  brown: 'tone-brown',
  orange: 'tone-orange',
  yellow: 'tone-yellow',
  leaf: 'tone-leaf',
  default: 'tone-default inset-ring inset-ring-current/20',
}
export type Tone = keyof typeof TONE_CLASS
