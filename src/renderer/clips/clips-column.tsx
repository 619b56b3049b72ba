/*
 * Fills the side column of the clips page with a New clip button and, below it, the clips grouped
 * by day. The library's status decides what follows the button: placeholder bones while it loads,
 * the list once it holds a clip, and nothing when it failed or is empty, since the page beside it
 * tells that. The clips are flattened into one run of heading and clip rows, which VirtualList
 * draws. No choice is kept here: the open clip's id comes in from the parent, and a click goes
 * back out through onPick.
 */
import { useMemo } from 'react'
import type { LibraryClip } from '../../bridge/clips/clip'
import { formatClock } from '../../bridge/time/format-clock'
import { Pill } from '../shared/controls/pill'
import { useLocalToday } from '../shared/dates/local-day'
import { FormError } from '../shared/fields/form-error'
import { COLUMN_ROW_CLASS } from '../shared/layout/column-row-class'
import { VirtualList } from '../shared/layout/virtual-list'
import { useAction } from '../shared/reads/use-action'
import { Bone, SkeletonStatus } from '../shared/states/skeleton'
import { clipDay } from './clip-facts'
import { CLIPS_COPY } from './clips-copy'
import type { ClipLibraryView } from './use-clip-library'

/**
 * Each width is also the React key of its bone, so no two may be equal.
 */
const BONE_WIDTHS = ['w-40', 'w-48', 'w-32', 'w-44']
const ROW_HEIGHT = 32

/**
 * Headings and clips share one list, told apart by `kind`. The key is a clip's id or a day's
 * label.
 */
type Row = { readonly key: string } & (
  | { readonly kind: 'day'; readonly label: string }
  | { readonly kind: 'clip'; readonly clip: LibraryClip }
)
type Picking = { openId: string | null; onPick: (clipId: string) => void }

type ClipsColumnProps = Picking & { library: ClipLibraryView; shortcutLabel: string | null }

export function ClipsColumn({ library, shortcutLabel, ...picking }: ClipsColumnProps) {
  return (
    <nav aria-label={CLIPS_COPY.listLabel} className="min-h-0 flex-1 overflow-y-auto px-2 pb-4">
      <NewClipRow shortcutLabel={shortcutLabel} />
      {library.status === 'loading' && (
        <div className="grid gap-5 px-2 pt-4">
          <SkeletonStatus>{CLIPS_COPY.loading}</SkeletonStatus>
          {BONE_WIDTHS.map((width) => (
            <Bone key={width} className={`h-3 max-w-full ${width}`} />
          ))}
        </div>
      )}
      {library.status === 'ready' && library.clips.length > 0 && <ClipsByDay clips={library.clips} {...picking} />}
    </nav>
  )
}

function NewClipRow({ shortcutLabel }: { shortcutLabel: string | null }) {
  // A failed opening doesn't throw into the click: it comes back as `error` and is shown under the
  // button.
  const { error, run } = useAction(() => vemra.clips.openPanel(), {
    failed: CLIPS_COPY.newClipFailed,
    logName: 'clips.open_panel_failed',
  })
  return (
    <>
      <button type="button" onClick={() => run()} className={COLUMN_ROW_CLASS}>
        <span aria-hidden className="size-2 shrink-0 rounded-full bg-live" />
        <span className="flex-1 whitespace-nowrap font-medium text-primary">{CLIPS_COPY.newClip}</span>
        {shortcutLabel && <kbd className="truncate font-sans text-muted type-caption">{shortcutLabel}</kbd>}
      </button>
      {error && (
        <div className="px-2 py-1">
          <FormError>{error}</FormError>
        </div>
      )}
    </>
  )
}

function ClipsByDay({ clips, openId, onPick }: Picking & { clips: readonly LibraryClip[] }) {
  const today = useLocalToday()
  // The day labels depend on today as well as on the clips, so a new day rebuilds the rows even
  // when the clips are unchanged.
  const rows = useMemo(() => rowsOf(clips, today), [clips, today])
  return (
    <VirtualList label={CLIPS_COPY.title} items={rows} sizeOf={rowHeight}>
      {(row) =>
        row.kind === 'day' ? (
          <h2 className="px-2 pt-3 pb-1 text-secondary type-label">{row.label}</h2>
        ) : (
          <ClipRow clip={row.clip} isOpen={row.clip.id === openId} onPick={() => onPick(row.clip.id)} />
        )
      }
    </VirtualList>
  )
}

/**
 * The duration is compared with null, so a length of 0 still shows a time. formatClock is given
 * seconds: 61,900 ms goes in as 61.9.
 */
function ClipRow({ clip, isOpen, onPick }: { clip: LibraryClip; isOpen: boolean; onPick: () => void }) {
  return (
    <button type="button" aria-current={isOpen ? 'page' : undefined} onClick={onPick} className={COLUMN_ROW_CLASS}>
      <span dir="auto" data-tip-cut className="min-w-0 flex-1 truncate text-left">
        {clip.title}
      </span>
      {clip.share.status === 'shared' && (
        <span data-tip={CLIPS_COPY.sharedTip} className="flex shrink-0">
          <Pill tone="green">{CLIPS_COPY.shared}</Pill>
        </span>
      )}
      {clip.durationMs !== null && (
        <span className="text-muted tabular-nums type-caption">{formatClock(clip.durationMs / 1000)}</span>
      )}
    </button>
  )
}

/** The clips in their order, with a heading wherever another day begins. */
function rowsOf(clips: readonly LibraryClip[], today: Date): Row[] {
  const rows: Row[] = []
  let day: string | null = null
  for (const clip of clips) {
    const label = clipDay(clip.createdAt, today)
    // Compares only with the clip just before, so clips of one day must be neighbours. Labels
    // Today, Today, Yesterday give five rows: heading, clip, clip, heading, clip. A day that came
    // back further down would get a second heading with the same key.
    if (label !== day) rows.push({ kind: 'day', key: label, label })
    rows.push({ kind: 'clip', key: clip.id, clip })
    day = label
  }
  return rows
}

/**
 * Headings and clip rows report the same size, so the row itself isn't looked at.
 */
const rowHeight = () => ROW_HEIGHT
