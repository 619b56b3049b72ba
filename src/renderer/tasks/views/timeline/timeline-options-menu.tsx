/*
 * Draws the button and popup for the sort order and the layers. Both kinds of choice are turned
 * into one flat list of rows, so that the menu's item count, ids and element refs share the same
 * numbering. The rows hold no state: a choice goes to `choices`, and the new marks come back with
 * the next render.
 */
import { IconButton } from '../../../shared/controls/icon-button'
import { MenuRow, PopupMenu } from '../../../shared/overlays/popup-menu'
import { usePopupMenu } from '../../../shared/overlays/use-popup-menu'
import { TaskIcon } from '../../common/task-icon'
import { TASKS_COPY } from '../../common/tasks-copy'
import { TIMELINE_LAYERS, TIMELINE_SORT_OPTIONS, type TimelineChoices } from './timeline-choices'

/** It stays open after a choice, so that several can be made in one visit. */
export function TimelineOptionsMenu({ choices }: { readonly choices: TimelineChoices }) {
  // The sorts exclude one another, while the layers are marked `multiple` because each is switched
  // by itself. The first layer alone draws the rule between the two groups.
  const rows = [
    ...TIMELINE_SORT_OPTIONS.map(({ key, label }) => ({
      label,
      checked: choices.sort === key,
      onChoose: () => choices.setSort(key),
    })),
    ...TIMELINE_LAYERS.map(({ key, label }, index) => ({
      label,
      checked: choices.layers[key],
      onChoose: () => choices.toggleLayer(key),
      multiple: true,
      ruleAbove: index === 0,
    })),
  ]
  const menu = usePopupMenu({ itemCount: rows.length, align: 'end' })
  return (
    <div {...menu.rootProps} className="flex">
      <IconButton
        label={TASKS_COPY.timelineOptions}
        {...menu.triggerProps}
        {...(menu.open && { 'data-tip': undefined })}
      >
        <TaskIcon name="dots" />
      </IconButton>
      {menu.open && (
        <PopupMenu menu={menu} label={TASKS_COPY.timelineOptions}>
          {rows.map((row, index) => (
            <MenuRow
              key={row.label}
              {...row}
              id={`${menu.menuId}-${index}`}
              ref={(element) => {
                // Must be the same index as in the row's id. React passes null when the row goes,
                // which empties the slot again.
                menu.itemRefs.current[index] = element
              }}
            />
          ))}
        </PopupMenu>
      )}
    </div>
  )
}
