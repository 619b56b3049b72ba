/*
 * Shows the lists of a place in a table, with menus for its columns and progress display, and a
 * row below that adds a list. The settings are worked out from the card's config on each render
 * and go back through `onConfigChange` as a whole config. Local state holds only which menu is
 * open and the lists created here, which follow the given rows in the table. When the rows are
 * null, a failure notice replaces the table, but the row for a new list stays.
 */
import { Plus } from 'lucide-react'
import { useMemo, useState } from 'react'
import { StripIcon } from '../../../../renderer/shared/icons/strip-icon'
import { Table } from '../../../data-table/table'
import { OVERVIEW_COPY } from '../overview-copy'
import type { CardConfig, OverviewListRow } from '../overview-read'
import type { OverviewPlace } from '../use-overview-cards'
import { WidgetFailed, WidgetKebab, WidgetShell } from '../widget-shell'
import {
  buildListsWidgetColumns,
  LIST_COLUMN_LABELS,
  LIST_COLUMNS,
  type ListColumnSlug,
  type ListColumnVisibility,
  ListsColumnsMenu,
  listsTableMinWidth,
} from './lists-columns'
import { NewListRow } from './new-list-row'
import { PROGRESS_MODES, type ProgressMode } from './progress-cell'

const ROW_HEIGHT_PX = 40
const DEFAULT_VISIBILITY: ListColumnVisibility = {
  progress: true,
  start: false,
  end: true,
  priority: false,
  owner: true,
}
const DEFAULT_MODE: ProgressMode = 'bar_count'
const MODE_LABELS: Readonly<Record<ProgressMode, string>> = {
  bar: 'Bar',
  percent: 'Percentage',
  bar_percent: 'Bar and percentage',
  bar_count: 'Bar and count',
  bar_count_percent: 'Bar, count and percentage',
}

type ListsWidgetProps = {
  readonly cardId: string
  readonly config: CardConfig
  readonly scope: OverviewPlace
  readonly rows: readonly OverviewListRow[] | null
  readonly canCreateList: boolean
  readonly createListFolderId?: string
  readonly createListFolderName?: string
  readonly onListsChanged?: () => void
  readonly onConfigChange: (config: CardConfig) => void
  readonly onDelete: () => void
}

/** The lists of a place, and a form that adds one. */
export function ListsWidget(props: ListsWidgetProps) {
  const { cardId, config, scope, rows, onConfigChange } = props
  const [created, setCreated] = useState<readonly OverviewListRow[]>([])
  // One value serves both menus, so at most one of them can be open.
  const [openMenu, setOpenMenu] = useState<'columns' | 'options' | null>(null)
  const menu = (name: 'columns' | 'options') => ({
    open: openMenu === name,
    // A closing menu clears the value only while it still holds that menu's name. If `options` has
    // just opened and the columns menu then reports that it closed, `options` stays open.
    onOpenChange: (open: boolean) => setOpenMenu((now) => (open ? name : now === name ? null : now)),
  })

  const visibility = listColumnVisibility(config)
  // A missing or unknown mode in the config becomes the default.
  const mode = PROGRESS_MODES.find((known) => known === config.progressMode) ?? DEFAULT_MODE
  const folderId = scope.kind === 'folder' ? scope.folderId : null
  // With progress, end and owner shown this is `progress,end,owner`. A string compares by value,
  // so the columns keep their identity across renders until a column is switched or another
  // dependency changes.
  const shownKey = LIST_COLUMNS.filter((slug) => visibility[slug]).join()
  // biome-ignore lint/correctness/useExhaustiveDependencies: `shownKey` stands for `visibility`, a new record each time.
  const columns = useMemo(
    () => buildListsWidgetColumns({ spaceId: scope.spaceId, folderId, mode, visibility }),
    [scope.spaceId, folderId, mode, shownKey],
  )
  const all = useMemo(() => [...(rows ?? []), ...created], [rows, created])

  function setColumn(slug: ListColumnSlug, show: boolean) {
    // Stores all five flags, not just the changed one. After the first toggle the card therefore
    // has a complete record and no longer depends on the defaults.
    onConfigChange({ ...config, columnVisibility: { ...visibility, [slug]: show } })
  }
  const modeItems = PROGRESS_MODES.map(
    (one) =>
      ({
        label: MODE_LABELS[one],
        role: 'menuitemradio',
        checked: one === mode,
        // The spread keeps the card's other settings, such as its column visibility, which would
        // be lost if only the mode were passed.
        onSelect: () => onConfigChange({ ...config, progressMode: one }),
      }) as const,
  )
  return (
    <WidgetShell
      id={cardId}
      title={OVERVIEW_COPY.lists}
      fullWidth
      menu={
        <>
          <ListsColumnsMenu {...menu('columns')} visibility={visibility} onToggle={setColumn} />
          <WidgetKebab
            {...menu('options')}
            ariaLabel={OVERVIEW_COPY.listsOptions}
            items={modeItems}
            onDelete={props.onDelete}
          />
        </>
      }
    >
      {rows ? (
        <Table
          ariaLabel={OVERVIEW_COPY.lists}
          data={all}
          columns={columns}
          getRowId={({ id }) => id}
          rowHeight={ROW_HEIGHT_PX}
          minWidth={listsTableMinWidth(visibility)}
          className="[&_col:last-child]:w-11"
          emptyState={OVERVIEW_COPY.listsEmpty}
          onHideColumn={(key) => {
            // Turns the table's key back into a known slug. A key outside the optional columns,
            // such as `name`, finds nothing and changes nothing.
            const slug = LIST_COLUMNS.find((known) => known === key)
            if (slug) setColumn(slug, false)
          }}
          addColumnItems={LIST_COLUMNS.filter((slug) => !visibility[slug]).map((slug) => ({
            label: LIST_COLUMN_LABELS[slug],
            icon: <StripIcon icon={Plus} />,
            onSelect: () => setColumn(slug, true),
          }))}
        />
      ) : (
        <WidgetFailed title={OVERVIEW_COPY.listsFailed} />
      )}
      <NewListRow
        scope={scope}
        folderId={props.createListFolderId}
        folderName={props.createListFolderName}
        canCreateList={props.canCreateList}
        onCreated={(row) => setCreated((before) => [...before, row])}
        onListsChanged={props.onListsChanged}
      />
    </WidgetShell>
  )
}

/**
 * Judges each flag by itself, so one bad value doesn't cost the others. `{ start: true, end: 'no'
 * }` shows start as stored, end by its default, and leaves priority hidden.
 */
export function listColumnVisibility({ columnVisibility }: CardConfig): ListColumnVisibility {
  // `Object` turns null and undefined into an empty object, and spreading a wrapped number or
  // boolean adds no keys. A malformed setting thus ends in the defaults and doesn't throw.
  const stored: Readonly<Partial<Record<string, unknown>>> = { ...Object(columnVisibility) }
  const visible = (slug: ListColumnSlug) => {
    const own = stored[slug]
    return typeof own === 'boolean' ? own : DEFAULT_VISIBILITY[slug]
  }
  return {
    progress: visible('progress'),
    start: visible('start'),
    end: visible('end'),
    priority: visible('priority'),
    owner: visible('owner'),
  }
}
