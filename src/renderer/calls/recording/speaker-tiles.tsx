/*
 * Draws the people of a call as a grid of tiles and highlights whoever speaks at the playback
 * position. The position is mapped to a transcript row, and that row's speaker goes to
 * `speakerTiles`, which splits the people into visible tiles and others. The others share one "+N"
 * tile that is hidden from screen readers, while their names stay in the list for them.
 */
import type { TranscriptRow } from '../../../bridge/calls/call-record'
import { cx } from '../../shared/cx'
import { useCallFaces } from '../../shared/faces/call-faces'
import { PersonMark } from '../../shared/faces/person-mark'
import { rowIndexAtOrBefore } from '../transcript/transcript-rows'
import { callSpeakers, speakerTiles } from './call-speakers'
import { PLAYER_COPY } from './player-copy'

export type Speakers = {
  readonly participants: readonly string[]
  readonly rows: readonly TranscriptRow[]
  /** Null while nothing plays: then nobody is highlighted. */
  readonly positionMs: number | null
}

/** The participants of an audio-only call, with the current speaker highlighted. */
export function SpeakerTiles({ participants, rows, positionMs }: Speakers) {
  // This hook has to run before the early return below, so that the order of hooks is the same on
  // each render.
  const pictureOf = useCallFaces()
  // Nobody is highlighted when the position is null, when the index falls outside the rows, or
  // when the row has no speaker.
  const litSpeaker = positionMs === null ? null : (rows[rowIndexAtOrBefore(rows, positionMs)]?.speaker ?? null)
  // Names serve as React keys in the list, so they must be distinct across both results.
  const { tiles, others } = speakerTiles(callSpeakers(participants, rows), litSpeaker)
  // Returning here leaves no empty labelled list behind.
  if (tiles.length === 0) return null
  return (
    <ul aria-label={PLAYER_COPY.speakers} className="grid w-full grid-cols-2 gap-2">
      {tiles.map(({ name, isLit }) => (
        <li
          key={name}
          data-tip={name}
          className={cx(
            'flex min-w-0 items-center gap-2.5 rounded-control border px-2 py-2 transition-colors duration-80',
            isLit ? 'border-accent bg-surface text-primary' : 'border-transparent text-secondary',
          )}
        >
          <PersonMark name={name} picture={pictureOf(name)} size={36} ring={false} />
          <span dir="auto" className="min-w-0 truncate type-strong">
            {name}
            {isLit && <span className="sr-only">, {PLAYER_COPY.speaking}</span>}
          </span>
        </li>
      ))}
      {others.map((name) => (
        <li key={name} className="sr-only">
          {name}
        </li>
      ))}
      {others.length > 0 && (
        <li aria-hidden data-tip={others.join(', ')} className="flex items-center px-2 py-2 text-secondary">
          <span className="grid size-9 place-items-center rounded-full tone-gray type-caption tabular-nums">
            +{others.length}
          </span>
        </li>
      )}
    </ul>
  )
}
