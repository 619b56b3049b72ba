/*
 * Draws the top of the tasks screen from the placed scope: the title, the crumbs above the open
 * place, and the buttons that act on it. It holds no state of its own. A crumb turns into a scope
 * and goes out through `onOpen`, and the other buttons call what the caller passed in. The
 * skeleton at the end repeats the same heights for the time before there is a place.
 */
import type { ReactNode } from 'react'
import { errorName } from '../../../bridge/error-name'
import type { TreeList } from '../../../bridge/tasks/space-tree'
import type { TaskScope } from '../../../bridge/tasks/task-view'
import { Button } from '../../shared/controls/button'
import { IconButton } from '../../shared/controls/icon-button'
import { cx } from '../../shared/cx'
import { ErrorBoundary } from '../../shared/layout/error-boundary'
import { lazyComponent } from '../../shared/layout/lazy-component'
import { Bone } from '../../shared/states/skeleton'
import { TaskIcon } from '../common/task-icon'
import { LINK_COPY } from '../common/task-web-links'
import { TASKS_COPY, UNDO_COPY } from '../common/tasks-copy'
import type { UndoOffer } from '../common/tasks-note'
import { AllListsMenu, CRUMB_CLASS } from './all-lists-menu'
import { folderScope, ownPlace, type PlacedScope, spaceScope } from './placed-scope'
import { TAB_NAMES } from './tasks-place'
import { TasksToolsSkeleton } from './tasks-tools'

/**
 * The import runs only when the icon is asked for. That is why `TitleWithIcon` needs both a
 * fallback for the wait and a boundary for a load that fails.
 */
const WebListIcon = lazyComponent(
  async () => (await import('../../../web_parts/tasks/icons/web-list-icon')).WebListIcon,
)

/** The title stands where `ScreenHeader` has it. */
const HEADER_CLASS = 'window-drag shrink-0 px-4 pt-5.5 sm:px-8'
/**
 * The smaller limit wins. In a path 400px wide, with a root size of 16px, the space gets 30%, or
 * 120px, and not its 160px. From about 533px on, the fixed 10rem holds.
 */
const CRUMB_WIDTHS = { space: 'max-w-[min(10rem,30%)] shrink-0', folder: 'max-w-[min(12rem,35%)] shrink-0' }

type TasksHeaderProps = {
  readonly placed: PlacedScope
  readonly undo: UndoOffer | null
  readonly onOpen: (scope: TaskScope) => void
  readonly onCopyLink: (() => void) | null
  readonly onShare: () => void
  /** The button of the automations. */
  readonly automate: ReactNode
  /** Null where lists have no icons. */
  readonly listIcon: ListIconSettings | null
}
type ListIconSettings = { readonly canEdit: boolean; readonly onSaved: () => void }

/** The open place's name, the path to it, and what can be done with it. */
export function TasksHeader(props: TasksHeaderProps) {
  const { placed, undo, onOpen, onCopyLink, onShare, automate, listIcon } = props
  const { space, folder, list } = placed
  // Null when the space itself is open. For a list in a folder both crumbs can be pressed; for an
  // open folder only the space can.
  const openSpace = folder || list ? () => onOpen(spaceScope(space.id)) : null
  // A list whose folder has no row comes with a null folder, so there is no folder crumb to open.
  const openFolder = folder && list ? () => onOpen(folderScope(space.id, folder.id)) : null
  return (
    <header data-screen-header className={HEADER_CLASS}>
      <div className="mr-(--window-controls) flex min-h-7 min-w-0 items-center gap-1.5">
        {list && listIcon ? <TitleWithIcon list={list} settings={listIcon} /> : <Title name={ownPlace(placed).name} />}
      </div>
      <nav aria-label={TASKS_COPY.path} className="flex min-h-8 flex-wrap items-center gap-1">
        <div className="-ml-1.5 flex min-w-56 flex-1 items-center pr-2">
          <Crumb name={space.name} width="space" onOpen={openSpace} />
          {folder && <Crumb name={folder.name} width="folder" onOpen={openFolder} />}
          <AllListsMenu placed={placed} onOpen={onOpen} />
        </div>
        <div className="flex items-center gap-1">
          <TasksUndoButton offer={undo} />
          {onCopyLink && (
            <IconButton label={LINK_COPY.copyViewLink} onClick={onCopyLink}>
              <TaskIcon name="link" />
            </IconButton>
          )}
          {automate}
          <Button variant="secondary" size="bar" aria-haspopup="dialog" className="ml-1" onClick={onShare}>
            <TaskIcon name="share" />
            {TASKS_COPY.share}
          </Button>
        </div>
      </nav>
    </header>
  )
}

/**
 * `dir="auto"` takes the reading direction from the name, and `text-left` keeps a right-to-left
 * name at the same edge as the others.
 */
const Title = ({ name }: { readonly name: string }) => (
  <h1 dir="auto" data-tip-cut className="truncate text-left type-page">
    {name}
  </h1>
)

type TitleWithIconProps = { readonly list: TreeList; readonly settings: ListIconSettings }

/** The icon stands beside the heading, whose name is the list's alone. Without its code there is the title. */
function TitleWithIcon({ list: { id, name, icon }, settings }: TitleWithIconProps) {
  // One element serves as the child, as the fallback during the load and as the one after a
  // failure, so the name can be read at each stage.
  const title = <Title name={name} />
  // The key gives each list its own boundary: a failure under one list doesn't leave the next
  // without its icon. During the load an empty box holds the icon's room, but only for a list that
  // has one, so the title doesn't shift when it comes.
  return (
    <ErrorBoundary
      key={id}
      fallback={() => title}
      onError={(error) => console.error('tasks.list_icon_load_failed', { error: errorName(error) })}
    >
      <WebListIcon
        listId={id}
        listName={name}
        stored={icon}
        {...settings}
        fallback={
          <>
            {icon && <span className="size-7 shrink-0" />}
            {title}
          </>
        }
      >
        {title}
      </WebListIcon>
    </ErrorBoundary>
  )
}

type CrumbProps = {
  readonly name: string
  readonly width: keyof typeof CRUMB_WIDTHS
  /** Null for the level that is open. */
  readonly onOpen: (() => void) | null
}

/**
 * Without `onOpen` the crumb is plain text marked as the current location, since a button there
 * would lead nowhere. The slash follows the last crumb too, because the lists menu comes after it,
 * and it is hidden from screen readers.
 */
function Crumb({ name, width, onOpen }: CrumbProps) {
  const text = (
    <span dir="auto" data-tip-cut className="truncate">
      {name}
    </span>
  )
  return (
    <>
      {onOpen ? (
        <button type="button" onClick={onOpen} className={cx(CRUMB_CLASS, CRUMB_WIDTHS[width], 'text-muted')}>
          {text}
        </button>
      ) : (
        <span aria-current="location" className={cx('flex min-w-0 px-1.5 text-secondary', CRUMB_WIDTHS[width])}>
          {text}
        </span>
      )}
      <span aria-hidden className="text-edge">
        /
      </span>
    </>
  )
}

/**
 * The button stays when there is nothing to undo and gives that as its reason for being disabled,
 * so its neighbours don't move as offers come and go.
 */
function TasksUndoButton({ offer }: { offer: UndoOffer | null }) {
  return (
    <IconButton
      label={UNDO_COPY.undo}
      data-tip={offer && UNDO_COPY.undoChange(offer.message)}
      disabledReason={offer ? null : UNDO_COPY.nothingToUndo}
      onClick={offer?.run}
    >
      <TaskIcon name="undo" />
    </IconButton>
  )
}

/** In the places of the title, the path, the tabs and the tools. */
export function TasksHeaderSkeleton() {
  // The sizes add up to those of the real header: a bone of 1.25rem with 0.25rem above and below
  // makes the title row's 1.75rem, and `h-8` matches the path row. A change of height there has to
  // be made here as well, or the page jumps when it loads.
  return (
    <>
      <div aria-hidden data-screen-header className={HEADER_CLASS}>
        <Bone className="my-1 h-5 w-48" />
        <div className="flex h-8 items-center">
          <Bone className="h-3.5 w-64" />
        </div>
      </div>
      <div
        aria-hidden
        data-tabs-row
        className="flex h-10 shrink-0 items-center gap-5 border-border border-b px-4 sm:px-8"
      >
        {TAB_NAMES.slice(0, 5).map((name) => (
          <Bone key={name} className="h-3.5 w-16" />
        ))}
      </div>
      <TasksToolsSkeleton />
    </>
  )
}
