import { useEffect, useLayoutEffect, useRef, useState } from 'react'
import { ScreenHeader } from '../shared/controls/screen-header'
import { leaveField } from '../shared/focus/leave-field'
import { AreaIcon } from '../shared/icons/area-icon'
import { InAreaColumn } from '../shared/layout/area-column'
import { useNavigationTarget } from '../shared/navigation/navigation'
import { createKeptSlot } from '../shared/reads/create-kept-slot'
import { useKeptStore } from '../shared/reads/kept-pages'
import { systemOf, useAppInfo } from '../shared/reads/use-app-info'
import { EmptyState } from '../shared/states/empty-state'
import { FailedState } from '../shared/states/failed-state'
import { ClipView } from './clip-view'
import { ClipsColumn } from './clips-column'
import { CLIPS_COPY } from './clips-copy'
import { type ClipLibraryView, useClipLibrary } from './use-clip-library'
import { useClipSharing } from './use-clip-share'
import { useShortcutLabel } from './use-shortcut-label'

/** `newestAt`: when the newest clip was made, of those that were there while this one was open. */
type OpenClip = { readonly id: string; readonly newestAt: string }
const keptOpenClip = () => ({ ...createKeptSlot<OpenClip>(), keepOnly() {} }) // Clips belong to no workspace.

/** The clips on this computer: listed in the column, and one at a time on the page. */
export function ClipsPage() {
  const { library, reread } = useClipLibrary()
  const availability = useClipSharing()
  const isMac = systemOf(useAppInfo()) === 'mac'
  const [pickedId, setPickedId] = useState<string | null>(null)
  const clips = library.status === 'ready' ? library.clips : []
  const [askedId, setAskedId] = useState<string | null>(null)
  const { store } = useKeptStore(keptOpenClip)
  const last = store?.read('')
  const newestAt = clips[0]?.createdAt ?? ''
  const shownId = pickedId ?? (last && newestAt <= last.newestAt ? last.id : null)
  const clip = clips.find(({ id }) => id === askedId) ?? clips.find(({ id }) => id === shownId) ?? clips[0]
  const openId = clip?.id ?? null
  // A clip that is saved while this one is in sight must not take its place. One that was saved before this visit does.
  const isListed = library.status === 'ready' && !library.isKept
  if (isListed && openId !== pickedId && openId !== null) setPickedId(openId)
  useEffect(() => {
    if (pickedId) store?.keep('', { id: pickedId, newestAt })
  }, [store, pickedId, newestAt])
  const shortcutLabel = useShortcutLabel()

  function pick(clipId: string) {
    setAskedId(null)
    setPickedId(clipId)
  }
  useNavigationTarget('clips', ({ clipId }) => {
    // A half-typed title is saved for its own clip. Its field goes with that, and would hear of no blur.
    if (document.activeElement instanceof HTMLInputElement) leaveField(document.activeElement)
    setAskedId(clipId)
    void reread() // It may have been saved a moment ago.
  })

  // A deleted clip takes the focused button with it. The next Tab then starts here, not at the window's top.
  const page = useRef<HTMLDivElement>(null)
  useLayoutEffect(() => {
    if (openId && document.activeElement === document.body) page.current?.focus()
  }, [openId])

  return (
    <div ref={page} tabIndex={-1} className="flex min-h-0 flex-1 flex-col outline-hidden">
      <InAreaColumn>
        <ClipsColumn library={library} shortcutLabel={shortcutLabel} openId={openId} onPick={pick} />
      </InAreaColumn>
      {clip ? (
        <ClipView key={clip.id} clip={clip} isMac={isMac} availability={availability} onChanged={reread} />
      ) : (
        <WithoutClips status={library.status} shortcutLabel={shortcutLabel} onRetry={reread} />
      )}
    </div>
  )
}

type WithoutClipsProps = { status: ClipLibraryView['status']; shortcutLabel: string | null; onRetry: () => void }

function WithoutClips({ status, shortcutLabel, onRetry }: WithoutClipsProps) {
  return (
    <>
      <ScreenHeader title={CLIPS_COPY.title} />
      <div className="px-4 sm:px-8">
        {status === 'loading' && (
          <p role="status" className="text-muted">
            {CLIPS_COPY.loading}
          </p>
        )}
        {status === 'failed' && <FailedState onRetry={onRetry}>{CLIPS_COPY.loadFailed}</FailedState>}
        {status === 'ready' && (
          <EmptyState
            icon={<AreaIcon area="clips" />}
            title={CLIPS_COPY.empty}
            description={CLIPS_COPY.emptyHint(shortcutLabel)}
          />
        )}
      </div>
    </>
  )
}
