/*
 * Defines the optional columns of the lists table, with their order, labels and widths, and the
 * menu that shows or hides them. The column builder and the minimum width filter the same slugs by
 * a visibility record, so both must be given the same record for the width to fit the columns. The
 * name column comes first and stands outside that record. Visibility and the menu's open state
 * belong to the caller, and a toggle only reports the wish.
 */
import { Columns3 } from 'lucide-react'
import { useRef } from 'react'
import { IconButton } from '../../../../renderer/shared/controls/icon-button'
import { paletteFor } from '../../../../renderer/shared/faces/avatar-tone-class'
import { nameInitials } from '../../../../renderer/shared/faces/name-initials'
import { usePersonPhoto } from '../../../../renderer/shared/faces/person-photo'
import { StripIcon } from '../../../../renderer/shared/icons/strip-icon'
import type { TableColumn } from '../../../data-table/table-model'
import { PriorityPill } from '../../../field-cells/shared-priority-picker'
import { DateLabel } from '../../../kit/dates/date-label'
import { AvatarBubble } from '../../../kit/faces/avatar-bubble'
import { Menu, MenuItem } from '../../../kit/overlays/menu'
import { Link } from '../../../runtime/navigation/link'
import { listHref } from '../../list-href'
import { OVERVIEW_COPY } from '../overview-copy'
import type { OverviewListRow } from '../overview-read'
import { ProgressCell, type ProgressMode } from './progress-cell'

const NONE = '—'
/**
 * Counts towards the table's minimum width only. The name column itself sets no width.
 */
const NAME_WIDTH_PX = 220

/** In the order of the table. The name always shows. */
export const LIST_COLUMNS = ['progress', 'start', 'end', 'priority', 'owner'] as const
/**
 * Derived from the array, so a slug added there won't compile until it has a label and a width.
 */
export type ListColumnSlug = (typeof LIST_COLUMNS)[number]
export type ListColumnVisibility = Readonly<Record<ListColumnSlug, boolean>>

export const LIST_COLUMN_LABELS: Readonly<Record<ListColumnSlug, string>> = {
  progress: 'Progress',
  start: 'Start',
  end: 'End',
  priority: 'Priority',
  owner: 'Owner',
}
const WIDTHS_PX: Readonly<Record<ListColumnSlug, number>> = {
  progress: 200,
  start: 110,
  end: 110,
  priority: 120,
  owner: 180,
}

type ColumnsInput = {
  readonly spaceId: string
  /** Of the canvas. */
  readonly folderId: string | null
  readonly mode: ProgressMode
  readonly visibility: ListColumnVisibility
}

export function buildListsWidgetColumns({ spaceId, folderId, mode, visibility }: ColumnsInput) {
  const name: TableColumn<OverviewListRow> = {
    key: 'name',
    header: 'Name',
    // On a folder's canvas the link carries that folder. On a space's canvas `folderId` is null,
    // and the link takes the row's own folder, which may be null too.
    cell: ({ id, name, folderId: ownFolderId }) => (
      <Link
        href={listHref({ spaceId, listId: id, folderId: folderId ?? ownFolderId })}
        dir="auto"
        className="rounded-control text-primary -outline-offset-2 hover:underline"
      >
        {name}
      </Link>
    ),
  }
  // Filtering the constant, not the keys of the record, keeps the table's order whatever order the
  // flags were set in.
  const shown = LIST_COLUMNS.filter((slug) => visibility[slug])
  return [
    name,
    ...shown.map(
      (slug): TableColumn<OverviewListRow> => ({
        key: slug,
        header: LIST_COLUMN_LABELS[slug],
        width: `${WIDTHS_PX[slug]}px`,
        hideable: true,
        cell: (row) => cellOf(slug, row, mode),
      }),
    ),
  ]
}

export function listsTableMinWidth(visibility: ListColumnVisibility): number {
  const shown = LIST_COLUMNS.filter((slug) => visibility[slug])
  // Starts from the name's 220. With progress, end and owner shown, the sum is 220 + 200 + 110 +
  // 180 = 710.
  return shown.reduce((width, slug) => width + WIDTHS_PX[slug], NAME_WIDTH_PX)
}

function cellOf(slug: ListColumnSlug, row: OverviewListRow, mode: ProgressMode) {
  switch (slug) {
    case 'progress':
      // The total is the sum of done and active tasks, not the row's `totalTaskCount`. A row with
      // 3 done and 5 active reads as 3 of 8.
      return <ProgressCell done={row.doneTaskCount} total={row.doneTaskCount + row.activeTaskCount} mode={mode} />
    case 'start':
      return <DateLabel iso={row.startedAt} format="short" />
    case 'end':
      return <DateLabel iso={row.endsAt} format="short" />
    case 'priority':
      // A missing priority and the explicit value `none` both show the dash.
      return row.priority && row.priority !== 'none' ? <PriorityPill priority={row.priority} /> : NONE
    case 'owner':
      return <Owner owner={row.owner} />
  }
}

function Owner({ owner }: Pick<OverviewListRow, 'owner'>) {
  // Stands before the early return because hooks must run in the same order on each render. A row
  // without an owner asks for the photo of null.
  const photo = usePersonPhoto(owner?.id ?? null)
  if (!owner) return NONE
  // The email stands in for a missing name. With neither, the bubble takes its initials from `?`
  // and the text is a dash.
  const name = owner.name ?? owner.email
  return (
    <span className="flex min-w-0 items-center gap-2">
      <AvatarBubble label={nameInitials(name ?? '?')} tone={paletteFor(owner.id)} imageUrl={photo} />
      <span dir="auto" className="truncate">
        {name ?? NONE}
      </span>
    </span>
  )
}

type ListsColumnsMenuProps = {
  readonly visibility: ListColumnVisibility
  /**
   * `show` is the state wanted, the opposite of the one displayed at the click.
   */
  readonly onToggle: (slug: ListColumnSlug, show: boolean) => void
  readonly open: boolean
  readonly onOpenChange: (open: boolean) => void
}

/**
 * Selecting an item leaves the menu open, so that several columns can be switched in one visit.
 */
export function ListsColumnsMenu({ visibility, onToggle, open, onOpenChange }: ListsColumnsMenuProps) {
  const anchorRef = useRef<HTMLButtonElement>(null)
  const label = OVERVIEW_COPY.columns
  return (
    <>
      <IconButton
        ref={anchorRef}
        label={label}
        aria-haspopup="menu"
        aria-expanded={open}
        onClick={() => onOpenChange(!open)}
      >
        <StripIcon icon={Columns3} size={16} />
      </IconButton>
      <Menu open={open} anchorRef={anchorRef} align="end" ariaLabel={label} onClose={() => onOpenChange(false)}>
        {LIST_COLUMNS.map((slug) => (
          <MenuItem
            key={slug}
            role="menuitemcheckbox"
            checked={visibility[slug]}
            showLeadingCheck
            closeOnSelect={false}
            onSelect={() => onToggle(slug, !visibility[slug])}
          >
            {LIST_COLUMN_LABELS[slug]}
          </MenuItem>
        ))}
      </Menu>
    </>
  )
}
