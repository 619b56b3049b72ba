import type { CallListItem } from '../../../../bridge/calls/call-list'
import { cx } from '../../../shared/cx'
import { formatCallDuration } from '../../../shared/dates/format-call-duration'
import { GuestInitials } from '../../../shared/faces/guest-stacks'
import { PersonMark } from '../../../shared/faces/person-mark'
import { PersonPhoto } from '../../../shared/faces/person-photo'
import { CallsMockIcon } from '../../../shared/icons/calls-mock-icon'
import { CallSourceIcon } from './call-signs'

export function CallCardPicture({ item, className }: { item: CallListItem; className: string }) {
  const { thumbnailUrl, isAudioOnly, recorderName, recorderPicture, people, peopleTotal, durationMs } = item
  const face = !isAudioOnly && recorderName && (
    <PersonMark name={recorderName} picture={recorderPicture} size={28} ring={false} />
  )
  return (
    <div className={cx('relative aspect-video overflow-hidden [content-visibility:auto] bg-subtle', className)}>
      {isAudioOnly && <CallAudioWaveform />}
      <PersonPhoto
        key={thumbnailUrl}
        picture={thumbnailUrl}
        shape=""
        className="absolute inset-0 size-full"
        fallback={<div className="absolute inset-0 grid place-items-center">{face}</div>}
      />
      <span className="absolute top-2 left-2 grid size-6 place-items-center rounded-control bg-surface">
        <CallSourceIcon source={item.meetingSource} />
      </span>
      <span className="absolute inset-x-2 bottom-2 flex items-end gap-1">
        {people && people.length > 0 && (
          // The margin keeps the rings of the avatars whole.
          <span className="flex min-w-0 overflow-clip [overflow-clip-margin:2px]">
            <GuestInitials guests={people} total={peopleTotal} />
          </span>
        )}
        {durationMs !== null && (
          <span className="ml-auto shrink-0 rounded-tick bg-slab px-1.5 py-0.5 text-on-slab tabular-nums type-caption">
            {formatCallDuration(durationMs)}
          </span>
        )}
      </span>
      <span
        aria-hidden="true"
        className="absolute inset-0 m-auto grid size-10 place-items-center rounded-full bg-slab text-on-slab opacity-0 transition-opacity duration-80 group-hover:opacity-100"
      >
        <CallsMockIcon name="play" className="ml-0.5 size-4 fill-current" />
      </span>
    </div>
  )
}

const WAVE_HEIGHTS = [8, 18, 30, 14, 40, 52, 26, 12, 34, 46, 20, 10, 28, 56, 38, 16, 24, 44, 30, 12, 36, 22, 48, 18, 8]
const WAVE_PATH = WAVE_HEIGHTS.map((height, place) => `M${6 + place * 12} ${32 - height / 2}v${height}`).join('')

/** The placeholder for a call without a picture. */
function CallAudioWaveform() {
  return (
    <svg
      aria-hidden="true"
      viewBox="0 0 300 64"
      preserveAspectRatio="none"
      className="absolute inset-0 m-auto h-1/2 w-full px-8 text-edge"
    >
      <path d={WAVE_PATH} fill="none" stroke="currentColor" strokeWidth={3} strokeLinecap="round" />
    </svg>
  )
}
