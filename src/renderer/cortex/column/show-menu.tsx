/*
 * Offers the choice between all places, recent documents and starred ones as a popup menu behind
 * an icon button. The chosen filter lives with the caller: it comes in as a prop, decides which
 * item is checked and where the menu starts, and a new choice goes out through a callback.
 */
import { IconButton } from '../../shared/controls/icon-button'
import { CortexIcon } from '../../shared/icons/cortex-icon'
import { MenuItem, PopupMenu } from '../../shared/overlays/popup-menu'
import { usePopupMenu } from '../../shared/overlays/use-popup-menu'
import { CORTEX_COPY } from '../cortex-copy'

/**
 * The order is the order on screen, and each position is the item's index in the menu: with
 * `starred` chosen, the menu starts at index 2. The ids also pick the labels from the copy.
 */
const FILTERS = ['all', 'recent', 'starred'] as const
export type CortexFilter = (typeof FILTERS)[number]

type ShowMenuProps = {
  filter: CortexFilter
  /**
   * Null means that there is no number to show, as for `all` or while the tree loads; 0 is a real
   * count.
   */
  counts: Readonly<Record<CortexFilter, number | null>>
  onChoose: (filter: CortexFilter) => void
}

/**
 * The button's tooltip is taken away while the menu is open, as the menu shows the same words as
 * its heading.
 */
export function ShowMenu({ filter, counts, onChoose }: ShowMenuProps) {
  const menu = usePopupMenu({ itemCount: FILTERS.length, initialIndex: FILTERS.indexOf(filter), align: 'end' })
  return (
    <div {...menu.rootProps} className="flex">
      <IconButton
        label={CORTEX_COPY.showMenu}
        data-tip={menu.open ? undefined : CORTEX_COPY.show}
        {...menu.triggerProps}
      >
        <CortexIcon name="filter" />
      </IconButton>
      {menu.open && (
        <PopupMenu menu={menu} label={CORTEX_COPY.show}>
          <p aria-hidden className="px-3.5 py-1 text-secondary type-label">
            {CORTEX_COPY.show}
          </p>
          {FILTERS.map((id, index) => (
            <MenuItem
              key={id}
              menu={menu}
              index={index}
              label={CORTEX_COPY[id]}
              count={counts[id]}
              checked={id === filter}
              onSelect={() => onChoose(id)}
            />
          ))}
        </PopupMenu>
      )}
    </div>
  )
}
