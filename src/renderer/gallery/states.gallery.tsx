/*
 * Renders a fixed page of sample notices, empty, failed and loading states, and spinners. It keeps
 * no state and reads no data: the close and retry handlers are empty functions, and the action
 * buttons have none, so a click leaves every sample where it is.
 */
import { Button } from '../shared/controls/button'
import { Specimen } from '../shared/gallery/specimen'
import { AreaIcon } from '../shared/icons/area-icon'
import { CallIcon } from '../shared/icons/call-icon'
import { EmptyState } from '../shared/states/empty-state'
import { FailedState } from '../shared/states/failed-state'
import { Notice } from '../shared/states/notice'
import { RefreshFailedNote } from '../shared/states/refresh-failed-note'
import { Bone, SkeletonStatus } from '../shared/states/skeleton'
import { Spinner } from '../shared/states/spinner'

export const TITLE = 'Notices and states'

/**
 * The notices differ on purpose in more than tone: amber and strong carry an action, red and
 * neutral a close handler, and strong has no body text. Keep that spread when editing, or a
 * combination drops out of the page.
 */
export function Section() {
  // Four blocks fill the grid, two to a row from the `md` width up and one below the other under
  // it. Blocks in a row stretch to the same height, so the inner grids use `content-start` to keep
  // their items packed at the top instead of spreading over the spare space.
  return (
    <div className="grid gap-6 md:grid-cols-2">
      <div className="grid content-start gap-3">
        <Notice
          tone="amber"
          icon={<CallIcon name="triangleAlert" />}
          title="Vemra needs permission to record calls"
          actions={
            <Button variant="secondary" size="bar">
              Allow
            </Button>
          }
        >
          Allow the microphone, and the next call starts by itself.
        </Notice>
        <Notice tone="red" icon={<CallIcon name="circleAlert" />} title="This call wasn't recorded" onClose={() => {}}>
          The microphone was taken away while it ran.
        </Notice>
        <Notice tone="neutral" icon={<CallIcon name="info" />} title="Weekly planning was skipped" onClose={() => {}}>
          Nobody else came.
        </Notice>
        <Notice
          tone="strong"
          icon={<CallIcon name="video" />}
          title="A call has started"
          actions={<Button size="bar">Record</Button>}
        />
      </div>
      <EmptyState
        framed
        icon={<AreaIcon area="inbox" />}
        title="You're all caught up"
        description="Questions and decisions from your agents land here."
      />
      <Specimen title="failed, in place of the content">
        <div className="w-full rounded-card border border-border bg-surface">
          <FailedState onRetry={() => {}}>Your deadlines did not load.</FailedState>
        </div>
      </Specimen>
      <div className="grid content-start gap-6">
        <Specimen title="refresh failed">
          <RefreshFailedNote text="Your calls may be out of date." onRetry={() => {}} />
        </Specimen>
        <Specimen title="loading">
          <SkeletonStatus>Loading…</SkeletonStatus>
          <Bone radius="full" className="size-8" />
          <div className="grid gap-2">
            <Bone className="h-3.5 w-48" />
            <Bone className="h-3 w-32" />
          </div>
        </Specimen>
        <Specimen title="spinners">
          <Spinner size="small" />
          <Spinner />
          <Spinner size="large" label="Loading the picture…" />
        </Specimen>
      </div>
    </div>
  )
}
