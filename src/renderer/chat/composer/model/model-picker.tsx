/*
 * Shows the chat's model on a chip and opens a menu to change it. What the menu holds follows the
 * state of the read: rows by section once the catalog is ready, a single default item when
 * choosing is unsupported, or a retry item after a failure. The sections are flattened into one
 * list of rows, whose positions tie together the arrow keys, the element ids and the refs. A pick
 * is saved through `choice`, and the menu closes when that succeeds.
 */
import { useEffect } from 'react'
import { heldBack } from '../../../shared/controls/held-back'
import { MenuItem, MenuRow, PopupMenu } from '../../../shared/overlays/popup-menu'
import { type PopupMenuHandle, usePopupMenu } from '../../../shared/overlays/use-popup-menu'
import { CHAT_COPY } from '../../chat-copy'
import { ChatIcon } from '../../faces/chat-icon'
import { chosenLabel, type ModelRow, type ModelSection, modelSections, unavailableNotice } from './model-sections'
import { ProviderMark } from './provider-mark'
import type { ModelChoice, ModelRead } from './use-chat-model'

const MENU_HEIGHT_PX = 480
const CHIP_CLASS =
  'flex h-7 min-w-0 max-w-full select-none items-center gap-1.5 rounded-control px-1.5 text-secondary type-caption transition-colors duration-80 usable:hover:bg-hover aria-expanded:bg-selected aria-expanded:text-primary unusable:text-muted any-pointer-coarse:h-11'
const LINE_CLASS = 'px-3.5 py-1.5 type-caption'

/** The chip that names the chat's model, and its menu. */
export function ModelPicker({ choice }: { readonly choice: ModelChoice }) {
  const { read } = choice
  const catalog = read.status === 'ready' ? read.catalog : null
  const sections = catalog ? modelSections(catalog) : []
  // The position in this list is a row's index in the menu, across the section borders.
  const rows = sections.flatMap((section) => section.rows)
  // Undefined when no row has the catalog's model id. The menu then opens on the first row.
  const chosen = rows.find(({ id }) => id === catalog?.modelId)
  // The default item and the retry item are each the one item of their menu. While the catalog
  // loads there are no rows, and the chip is held back.
  const menu = usePopupMenu({
    itemCount: read.status === 'unsupported' || read.status === 'failed' ? 1 : rows.length,
    initialIndex: chosen ? rows.indexOf(chosen) : 0,
    align: 'left',
    tallest: MENU_HEIGHT_PX,
  })
  const label = chipLabel(read)
  // When there is a notice, the chip's label is struck through, and the notice appears as its tip,
  // in the menu and in a status line for screen readers.
  const notice = catalog && unavailableNotice(catalog)
  // A failed read comes before an error of the choice itself, as the menu has one line for both.
  const error = read.status === 'failed' ? CHAT_COPY.modelListFailed : choice.error

  return (
    <div {...menu.rootProps} className="min-w-0">
      <button
        type="button"
        {...menu.triggerProps}
        aria-label={`${CHAT_COPY.modelLabel}: ${label}`}
        data-tip={read.status === 'failed' ? CHAT_COPY.modelListFailed : (notice ?? undefined)}
        className={CHIP_CLASS}
        {...heldBack(read.status === 'loading' ? CHAT_COPY.modelLoading : null)}
      >
        {chosen?.provider && <ProviderMark provider={chosen.provider} />}
        <span className={notice ? 'truncate text-warning line-through' : 'truncate'}>{label}</span>
        <ChatIcon name="chevronDown" size={12} />
      </button>
      {notice && (
        <p role="status" className="sr-only">
          {notice}
        </p>
      )}
      {menu.open && (
        // A dialog around the menu, since a menu can't hold sentences.
        <PopupMenu menu={menu} role="dialog" label={CHAT_COPY.modelLabel} width="choices">
          {error && (
            <p role="alert" className={`${LINE_CLASS} sticky -top-1 z-1 bg-elevated text-destructive`}>
              {error}
            </p>
          )}
          {notice && <p className={`${LINE_CLASS} text-warning`}>{notice}</p>}
          {read.status === 'unsupported' && <p className="px-3.5 py-1 text-muted type-label">{CHAT_COPY.modelLabel}</p>}
          <div role="menu" aria-label={CHAT_COPY.modelLabel}>
            {catalog && <ModelRows {...{ choice, menu, sections, rows, chosen }} />}
            {read.status === 'unsupported' && (
              <MenuItem menu={menu} index={0} label={CHAT_COPY.defaultModel} checked onSelect={() => {}} />
            )}
            {read.status === 'failed' && (
              <MenuItem menu={menu} index={0} label={CHAT_COPY.tryAgain} onSelect={choice.reload} />
            )}
          </div>
          {read.status === 'unsupported' && <p className={`${LINE_CLASS} text-muted`}>{CHAT_COPY.modelWhy}</p>}
        </PopupMenu>
      )}
    </div>
  )
}

/**
 * A chip without a model to name, while loading or after a failure, falls back to the general
 * label.
 */
function chipLabel(read: ModelRead): string {
  if (read.status === 'ready') return chosenLabel(read.catalog)
  return read.status === 'unsupported' ? CHAT_COPY.defaultModel : CHAT_COPY.modelLabel
}

type RowsProps = {
  readonly choice: ModelChoice
  readonly menu: PopupMenuHandle
  readonly sections: readonly ModelSection[]
  /** Those of all sections, in the order of the arrow keys. */
  readonly rows: readonly ModelRow[]
  /**
   * One of the objects in `rows`, since the check mark is set by identity.
   */
  readonly chosen: ModelRow | undefined
}

function ModelRows({ choice, menu, sections, rows, chosen }: RowsProps) {
  const { menuRef } = menu
  // Runs when the rows first appear, so a long list opens at the checked model. It finds the row
  // by its `aria-checked` attribute, which the row component has to set.
  useEffect(() => {
    menuRef.current?.querySelector('[aria-checked=true]')?.scrollIntoView({ block: 'nearest' })
  }, [menuRef])

  // Waits for the save. A pick that doesn't succeed leaves the menu open, where the error line can
  // be seen.
  async function pick({ id }: ModelRow) {
    // The person may have closed the menu during the save, and be typing by now.
    if ((await choice.pick(id)) && menuRef.current) menu.close()
  }

  // A section without a heading still needs a name for its group, and takes the general label.
  return sections.map(({ heading, provider, rows: sectionRows }) => (
    // biome-ignore lint/a11y/useSemanticElements: a menu can't hold a fieldset.
    <div
      key={provider}
      role="group"
      aria-label={heading ?? CHAT_COPY.modelLabel}
      className="border-border not-first:mt-1 not-first:border-t"
    >
      {heading && (
        <div aria-hidden className="flex items-center gap-2 px-3.5 pt-2 pb-1 text-muted type-label">
          <ProviderMark provider={provider} />
          {heading}
        </div>
      )}
      {sectionRows.map((row) => (
        <MenuRow
          key={row.id}
          id={`${menu.menuId}-${rows.indexOf(row)}`}
          ref={(element) => {
            // Looks the row up in the flat list, as its index in the section would start again at
            // 0. After a section of 2 rows, the first row of the next one goes to slot 2. When the
            // row goes away, React passes null and the slot is emptied.
            menu.itemRefs.current[rows.indexOf(row)] = element
          }}
          icon={<ProviderMark provider={row.provider} />}
          label={row.label}
          hint={row.detail ?? undefined}
          tip={choice.saving ? CHAT_COPY.modelSaving : row.title}
          checked={row === chosen}
          busy={choice.saving}
          onChoose={() => pick(row)}
        />
      ))}
    </div>
  ))
}
