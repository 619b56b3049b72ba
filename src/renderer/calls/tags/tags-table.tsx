/*
 * Draws the workspace's tags as a table, one row per tag and a last row for calls without a tag.
 * It keeps no state: it takes a finished read and reports presses through two callbacks, one to
 * filter by a tag and one to edit or delete it. A null `onManage` removes the menu column from all
 * rows, and `goneId` makes one row inert while the read still contains it. The column of readers
 * and the reason against deletion take their names from the same helper.
 */
import { Pencil, Trash2 } from 'lucide-react'
import type { CallTag } from '../../../bridge/calls/call-tags'
import { cx } from '../../shared/cx'
import { CallIcon } from '../../shared/icons/call-icon'
import { StripIcon } from '../../shared/icons/strip-icon'
import { ActionsMenu } from '../../shared/overlays/actions-menu'
import { CallTagPill, callTagPillClass } from './call-tag'
import { TAGS_COPY, tagReadersReason, tagRowMenuLabel } from './tags-copy'

type OnManage = (kind: 'edit' | 'delete', tag: CallTag) => void
export type TagsTableProps = {
  /**
   * `dashboardsEnabled` decides whether dashboards appear in the column of readers. It has no say
   * in the reason why a tag can't be deleted.
   */
  readonly read: { readonly tags: readonly CallTag[]; readonly noTagCount: number; readonly dashboardsEnabled: boolean }
  /**
   * Dims the table and marks it busy, but leaves its buttons working.
   */
  readonly pending: boolean
  /** A tag that is known to be deleted, until the next read drops its row. */
  readonly goneId: string | null
  readonly onFilterByTag: (tag: CallTag) => void
  /** Null for a person who may not manage tags. */
  readonly onManage: OnManage | null
}

/**
 * Header, tag rows and last row must agree on the number of columns: five with `onManage`, four
 * without. The last row has one cell for both the readers and the menu, hence its span of 2 or 1.
 */
export function TagsTable({ read, pending, goneId, onFilterByTag, onManage }: TagsTableProps) {
  return (
    <table
      aria-label={TAGS_COPY.tableLabel}
      aria-busy={pending}
      className={cx(
        'w-full table-fixed text-left [&_:is(td,th)]:py-2 [&_:is(td,th):not(:last-child)]:pr-4',
        pending && 'opacity-60',
      )}
    >
      <thead className="border-border border-b text-secondary">
        <tr className="*:type-label">
          <th scope="col" className="w-1/4">
            {TAGS_COPY.columnTag}
          </th>
          <th scope="col">{TAGS_COPY.columnDescription}</th>
          <th scope="col" className="w-16 text-right">
            {TAGS_COPY.columnCalls}
          </th>
          <th scope="col" className="w-1/5 pl-4">
            {TAGS_COPY.columnReadBy}
          </th>
          {onManage && <td className="w-8" />}
        </tr>
      </thead>
      <tbody className="divide-y divide-divider wrap-anywhere">
        {read.tags.map((tag) => (
          <TagRow
            key={tag.id}
            isGone={tag.id === goneId}
            dashboardsEnabled={read.dashboardsEnabled}
            {...{ tag, onFilterByTag, onManage }}
          />
        ))}
        <tr>
          <th scope="row">
            <CallTagPill tag={null} />
          </th>
          <td className="text-muted">{TAGS_COPY.noTagDescription}</td>
          <td className="text-right tabular-nums">{read.noTagCount}</td>
          <td colSpan={onManage ? 2 : 1} />
        </tr>
      </tbody>
    </table>
  )
}

/**
 * Picked from the table's props, so that the null case of `onManage` reaches the row.
 */
type TagRowProps = Pick<TagsTableProps, 'onFilterByTag' | 'onManage'> & {
  readonly tag: CallTag
  readonly isGone: boolean
  readonly dashboardsEnabled: boolean
}

/**
 * A gone row keeps its figures, but its name is no longer a button and its menu cell stays empty.
 * The cell itself remains, or the row would be one column short. An empty list of readers joins to
 * an empty string, which is falsy and so brings up the “Nothing” text.
 */
function TagRow({ tag, isGone, dashboardsEnabled, onFilterByTag, onManage }: TagRowProps) {
  return (
    <tr aria-disabled={isGone || undefined} className="aria-disabled:opacity-60">
      <th scope="row">
        <div className="flex flex-wrap items-center gap-x-2">
          {isGone ? (
            <CallTagPill tag={tag} />
          ) : (
            <button type="button" onClick={() => onFilterByTag(tag)} className={callTagPillClass(tag)}>
              <span dir="auto" data-tip-cut className="truncate">
                {tag.name}
              </span>
            </button>
          )}
          {tag.defaultKind && <span className="text-muted type-caption">{TAGS_COPY.defaultMark}</span>}
        </div>
      </th>
      <td className="text-secondary">{tag.description}</td>
      <td className="text-right tabular-nums">{tag.callCount}</td>
      <td className="pl-4">
        {tagReaderNames(tag, dashboardsEnabled).join(' · ') || (
          <span className="text-muted">{TAGS_COPY.nothingReads}</span>
        )}
      </td>
      {onManage && <td>{!isGone && <TagRowMenu tag={tag} onManage={onManage} />}</td>}
    </tr>
  )
}

/**
 * Both items report through the one callback, told apart by the kind. The delete item is there for
 * a tag in use as well, and then carries a reason instead of null.
 */
function TagRowMenu({ tag, onManage }: { readonly tag: CallTag; readonly onManage: OnManage }) {
  return (
    <ActionsMenu
      label={tagRowMenuLabel(tag.name)}
      icon={<CallIcon name="more" className="size-4" />}
      items={[
        { label: TAGS_COPY.edit, icon: <StripIcon icon={Pencil} />, onSelect: () => onManage('edit', tag) },
        {
          label: TAGS_COPY.delete,
          icon: <StripIcon icon={Trash2} />,
          tone: 'danger',
          ruleAbove: true,
          disabledReason: tagDeleteBlockedReason(tag),
          onSelect: () => onManage('delete', tag),
        },
      ]}
    />
  )
}

/**
 * Order is the named dashboard, then agents, then the hidden dashboard, which has no name to show.
 * Weekly, the agent Triage and a hidden dashboard give “Weekly”, “Triage”, “a dashboard”. With
 * dashboards off, just “Triage” is left.
 */
function tagReaderNames({ readers: { dashboard, agents, hiddenDashboard } }: CallTag, dashboardsEnabled: boolean) {
  const names = [...(dashboard && dashboardsEnabled ? [dashboard] : []), ...agents].map(({ name }) => name)
  return hiddenDashboard && dashboardsEnabled ? [...names, TAGS_COPY.aDashboard] : names
}

/**
 * Null means that nothing blocks the deletion. The names are asked for with `true`, even where the
 * table leaves dashboards out: otherwise a tag read by a dashboard alone would yield an empty list
 * and a broken sentence. Without a named reader, the general sentence about a dashboard is used.
 */
function tagDeleteBlockedReason(tag: CallTag): string | null {
  if (tag.canDelete) return null
  const hasNamedReader = tag.readers.dashboard !== null || tag.readers.agents.length > 0
  return hasNamedReader ? tagReadersReason(tagReaderNames(tag, true)) : TAGS_COPY.dashboardReads
}
