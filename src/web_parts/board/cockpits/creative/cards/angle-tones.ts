import { createContext, useContext } from 'react'
import { TONE_CLASS } from '../../../../../renderer/shared/controls/tone-class'
import type { ReadyClientBoard } from '../records'

/** An angle is what an advertisement speaks about. It has one colour on all cards of a board. */
export const ANGLE_TONES = [
  TONE_CLASS.blue,
  TONE_CLASS.terra,
  TONE_CLASS.leaf,
  TONE_CLASS.purple,
  TONE_CLASS.orange,
  TONE_CLASS.pink,
  TONE_CLASS.slate,
  TONE_CLASS.olive,
] as const

/** The place of each angle's colour in `ANGLE_TONES`. */
export type AngleTones = ReadonlyMap<string, number>

export function boardAngleTones(board: ReadyClientBoard, angleOrder: readonly string[] = []): AngleTones {
  const { sprint, messaging, winningAds, topAds, launches } = board
  const rows = [
    ...sprint,
    ...messaging,
    ...winningAds,
    ...topAds,
    ...launches.zarnLastWeek,
    ...launches.allNewWithTraction,
  ]
  const angles = new Set([...angleOrder, ...rows.flatMap(({ angle }) => angle ?? [])])
  return new Map([...angles].map((angle, index) => [angle, index % ANGLE_TONES.length]))
}

const AngleTonesContext = createContext<AngleTones>(new Map())
export const AngleTonesProvider = AngleTonesContext.Provider

export function useAngleTone(angle: string): string {
  const place = useContext(AngleTonesContext).get(angle)
  return (place !== undefined && ANGLE_TONES[place]) || TONE_CLASS.gray
}
