import { ChevronRight, History } from 'lucide-react'
import { useState } from 'react'
import { Pill } from '../../../renderer/shared/controls/pill'
import { FoundationButton } from '../../kit/controls/foundation-button'
import { FoundationEmptyState } from '../../kit/controls/foundation-surfaces'
import { ICON_SIZE, makeIcon } from '../../kit/icons/make-icon'
import { Drawer, DrawerBody, DrawerHeader } from '../../kit/overlays/drawer'
import { BriefRevisionDetailView } from './brief-revision-detail-view'
import { type HistoryTarget, type RestoredBrief, type RevisionEntry, useBriefRevisions } from './brief-revisions'
import { HISTORY_COPY, revisionOrigin, revisionTime } from './history-copy'
import { HistoryFailed, HistoryLoading } from './history-states'

const HistoryIcon = makeIcon(History)
const OpenIcon = makeIcon(ChevronRight)

type PanelProps = {
  readonly target: HistoryTarget
  /** The brief's title, for an outcome that comes once the history is closed. */
  readonly title: string
  /** The editor's text, which a version is compared with. */
  readonly currentContent: string
  /** Null for somebody who may only read. */
  readonly onRestored: ((brief: RestoredBrief) => void) | null
}

export function BriefHistoryButton({ onClick }: { onClick: () => void }) {
  return (
    <FoundationButton aria-haspopup="dialog" onClick={onClick}>
      <HistoryIcon size={ICON_SIZE.toolbar} />
      {HISTORY_COPY.history}
    </FoundationButton>
  )
}

export function BriefHistoryDrawer({ open, onClose, ...panel }: PanelProps & { open: boolean; onClose: () => void }) {
  return (
    <Drawer open={open} onClose={onClose}>
      <DrawerHeader title={HISTORY_COPY.history} />
      <DrawerBody>{open && <BriefHistoryPanel {...panel} />}</DrawerBody>
    </Drawer>
  )
}

function BriefHistoryPanel(props: PanelProps) {
  const list = useBriefRevisions(props.target)
  const [openId, setOpenId] = useState<string | null>(null)
  /** Going back puts the focus on the entry that was open. */
  const [lastOpenId, setLastOpenId] = useState<string | null>(null)

  // A list that has gone stale isn't shown while it is read again: it lacks one's own last save.
  const isLoading = list.isFetching && (!list.isFetchedAfterMount || list.isError)
  if (list.isPending || isLoading) return <HistoryLoading label={HISTORY_COPY.loading} />

  const { brief, revisions = [] } = list.data ?? {}
  const openEntry = revisions.find(({ id }) => id === openId)
  // Before the list's failure, so that a restore which failed with the connection keeps its message.
  if (brief && openEntry) {
    const back = () => {
      setLastOpenId(openId)
      setOpenId(null)
    }
    return (
      <BriefRevisionDetailView {...props} entry={openEntry} expectedLastEditedAt={brief.lastEditedAt} onBack={back} />
    )
  }
  if (list.isError) return <HistoryFailed text={HISTORY_COPY.failed} onRetry={list.refetch} />
  if (!brief || revisions.length === 0) {
    const { emptyTitle, empty } = HISTORY_COPY
    return <FoundationEmptyState surface="embedded" icon={<HistoryIcon />} title={emptyTitle} description={empty} />
  }
  return (
    <ol className="-mx-2">
      {revisions.map((entry) => (
        <EntryRow key={entry.id} entry={entry} hasFocus={entry.id === lastOpenId} onOpen={() => setOpenId(entry.id)} />
      ))}
    </ol>
  )
}

function EntryRow({ entry, hasFocus, onOpen }: { entry: RevisionEntry; hasFocus: boolean; onOpen: () => void }) {
  return (
    <li>
      <button
        type="button"
        // biome-ignore lint/a11y/noAutofocus: it returns the focus to where it came from.
        autoFocus={hasFocus}
        onClick={onOpen}
        className="flex w-full items-center gap-3 rounded-control p-2 text-start -outline-offset-2 transition-colors duration-80 hover:bg-hover hover:[--muted:var(--secondary)]"
      >
        <span className="grid min-w-0 flex-1 grid-cols-1">
          <time dateTime={entry.createdAt} className="tabular-nums type-strong">
            {revisionTime(entry.createdAt)}
          </time>
          <span className="truncate text-muted type-caption">{revisionOrigin(entry)}</span>
        </span>
        {entry.isCurrent && <Pill tone="green">{HISTORY_COPY.current}</Pill>}
        <OpenIcon size={ICON_SIZE.toolbar} className="shrink-0 text-muted" />
      </button>
    </li>
  )
}
