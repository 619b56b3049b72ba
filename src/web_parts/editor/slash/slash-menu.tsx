/*
 * Connects the suggestion plugin to a React menu that opens on a typed "/". The rows are built
 * when the plugin is made, and the plugin's renderer then calls `draw` with the live props
 * whenever the menu has to be drawn. `MatchingCommands` narrows the rows by the query and hands
 * them to the popover, and a picked row's `run` gets the editor and the range of the typed text.
 */
import { Extension } from '@tiptap/core'
import { Suggestion, SuggestionPluginKey } from '@tiptap/suggestion'
import { useMemo } from 'react'
import { allowTrigger } from '../suggestions/allow-trigger'
import {
  createSuggestionMenuRender,
  type MenuDrawing,
  SLASH_MENU_QUERY_CLASS,
} from '../suggestions/create-suggestion-menu-render'
import type { SuggestionRow } from '../suggestions/suggestion-row'
import { buildItems, filterSlashCommands } from './slash-items'
import { SlashMenuPopoverImpl } from './slash-menu-popover'

const SLASH_MENU_MATCH_OPTIONS = { char: '/', allowedPrefixes: [' '] }
const SLASH_MENU_SEARCH_HINT = 'Type to search'

type SlashMenuOptions = { widgets: boolean; taskMgmtRedesign: boolean; emojiSlash: boolean }

/** Typing "/" offers the kinds of blocks. */
export const SlashMenu = Extension.create<SlashMenuOptions>({
  name: 'slashMenu',
  addOptions: () => ({ widgets: false, taskMgmtRedesign: false, emojiSlash: false }),

  addProseMirrorPlugins() {
    // Built once per plugin, so `items` keeps its identity between draws and the filter below runs
    // again only for a new query.
    const items = buildItems(this.options)
    const redesign = this.options.taskMgmtRedesign
    return [
      Suggestion({
        ...SLASH_MENU_MATCH_OPTIONS,
        editor: this.editor,
        allow: allowTrigger,
        decorationClass: SLASH_MENU_QUERY_CLASS,
        decorationContent: SLASH_MENU_SEARCH_HINT,
        render: createSuggestionMenuRender({
          pluginKey: SuggestionPluginKey,
          redesign,
          draw: (drawing) => <MatchingCommands {...drawing} items={items} redesign={redesign} />,
        }),
      }),
    ]
  },
})

type CommandsProps = MenuDrawing & { items: readonly SuggestionRow[]; redesign: boolean }

function MatchingCommands({ items, props: { editor, range, query }, handleRef, close, ...look }: CommandsProps) {
  // `onSelect` gives an index into this list, not into `items`, so the popover has to keep this
  // order.
  const matching = useMemo(() => filterSlashCommands(items, query), [items, query])
  return (
    <SlashMenuPopoverImpl
      ref={handleRef}
      items={matching}
      redesign={look.redesign}
      maxHeight={look.maxHeight}
      owner={editor.view.dom}
      onSelect={(index) => matching[index]?.run(editor, range)}
      onClose={close}
    />
  )
}
