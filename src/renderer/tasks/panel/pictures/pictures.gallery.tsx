/*
 * Shows `PictureCover` with a drawn curve, so that it can be looked at without a task or a read.
 */
import { Specimen } from '../../../shared/gallery/specimen'
import { PictureCover } from './panel-pictures'

/**
 * The markup is percent-encoded, as its quotes, spaces and angle brackets don't belong in an
 * address.
 */
const CURVE = `data:image/svg+xml,${encodeURIComponent(
  '<svg xmlns="http://www.w3.org/2000/svg" width="320" height="180"><rect width="320" height="180" fill="white"/><path d="M20 30 120 110l20-45 20 70 140 25" fill="none" stroke="teal" stroke-width="3"/></svg>',
)}`

export const TITLE = 'Task pictures'

export function Section() {
  return (
    <div className="max-w-120">
      <Specimen title="cover">
        <PictureCover title="Find the late echo" picture={CURVE} />
      </Specimen>
    </div>
  )
}
