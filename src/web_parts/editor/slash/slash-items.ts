/*
 * Builds the rows of the slash menu and narrows them to what was typed. Each row carries a `run`
 * that gets the editor and the range of the typed command, and has to remove that text as well as
 * act. All but the list and emoji rows do so through `inPlaceOfQuery`, which deletes first and
 * then changes the block. The block rows are fixed; the emoji row and the widget rows follow them
 * when their flags are set.
 */
import type { ChainedCommands } from '@tiptap/core'
import { EMOJI_PICKER_COPY } from '../../kit/emoji/emoji-picker-copy'
import { openEmojiPickerTr } from '../emoji/emoji-picker-state'
import type { SuggestionRow } from '../suggestions/suggestion-row'

const WIDGET_SLASH_SECTION_LABEL = 'Embed'
const WIDGET_SLASH_ITEM_TITLE = 'Widget'
const WIDGET_SLASH_ITEM_SUB_LABEL = 'Runs live in the document'
const WIDGET_SLASH_PASTE_ROW_TITLE = 'Paste HTML'
const WIDGET_SLASH_AGENT_OUTPUT_ROW_TITLE = 'From an agent’s output'

/**
 * The helpers called here stand further down and must stay function declarations: the array is
 * built while the module loads, when a `const` arrow would not be initialised yet.
 */
const BLOCK_ITEMS: readonly SuggestionRow[] = [
  {
    key: 'text',
    title: 'Text',
    description: 'Plain paragraph',
    glyph: 'Aa',
    run: inPlaceOfQuery((chain) => chain.clearNodes().setParagraph()),
  },
  headingItem(1, 'Top-level section title'),
  headingItem(2, 'Sub-section'),
  headingItem(3, 'Sub-sub-section'),
  {
    key: 'bullet',
    title: 'Bullet list',
    description: 'Unordered list',
    glyph: '•',
    shortcut: '-',
    run: toggleList('toggleBulletList'),
  },
  {
    key: 'ordered',
    title: 'Numbered list',
    description: 'Ordered list',
    glyph: '1.',
    shortcut: '1.',
    run: toggleList('toggleOrderedList'),
  },
  {
    key: 'quote',
    title: 'Quote',
    description: 'Set apart from normal text',
    glyph: '“”',
    shortcut: '>',
    run: inPlaceOfQuery((chain) => chain.toggleBlockquote()),
  },
  {
    key: 'code',
    title: 'Code block',
    description: 'Monospace code with optional language',
    glyph: '</>',
    shortcut: '```',
    run: inPlaceOfQuery((chain) => chain.toggleCodeBlock()),
  },
  {
    key: 'divider',
    title: 'Divider',
    description: 'Horizontal rule',
    glyph: '—',
    shortcut: '---',
    run: insertBlock('horizontalRule'),
  },
]

/**
 * The deletion and the opening of the picker travel in one transaction. The deleted text began at
 * `from`, so that position still marks the place of the command afterwards.
 */
const emojiSlashItem: SuggestionRow = {
  key: 'emoji',
  title: EMOJI_PICKER_COPY.slashTitle,
  description: EMOJI_PICKER_COPY.slashDescription,
  glyph: '☺',
  // Not the chain's `focus`: it comes a frame later, and would take the focus back from the picker.
  run: ({ view }, { from, to }) => view.dispatch(openEmojiPickerTr(view.state.tr.delete(from, to), from)),
}

/**
 * The embed rows stay next to each other, because the menu prints a header wherever the section
 * changes.
 */
export function buildItems({
  widgets,
  emojiSlash,
}: Readonly<Record<'widgets' | 'emojiSlash', boolean>>): SuggestionRow[] {
  return [...BLOCK_ITEMS, ...(emojiSlash ? [emojiSlashItem] : []), ...(widgets ? buildEmbedItems() : [])]
}

/** The commands in which a word of the title, the section or the key begins with the query. */
export function filterSlashCommands(items: readonly SuggestionRow[], query: string): SuggestionRow[] {
  // An empty query keeps every row, as each word begins with it. "list" finds both lists, "ai"
  // finds "Describe it (AI)", and "embed" finds the widget rows by their section. A query with a
  // space or a hyphen finds nothing, since the words are split at both.
  const wanted = query.toLowerCase()
  return items.filter(({ key, title, section = '' }) =>
    `${key} ${title} ${section}`
      .toLowerCase()
      .split(/[ ()-]/)
      .some((word) => word.startsWith(wanted)),
  )
}

function buildEmbedItems(): SuggestionRow[] {
  const section = WIDGET_SLASH_SECTION_LABEL
  // These rows insert the same node as the featured one and differ in the tab they pass as
  // `initialTab`.
  const path = (key: string, title: string, tab: string): SuggestionRow => ({
    key,
    title,
    section,
    variant: 'path',
    run: insertBlock('widgetAuthoring', { initialTab: tab }),
  })
  return [
    {
      key: 'widget',
      title: WIDGET_SLASH_ITEM_TITLE,
      subLabel: WIDGET_SLASH_ITEM_SUB_LABEL,
      glyph: '⚡',
      section,
      variant: 'featured',
      run: insertBlock('widgetAuthoring'),
    },
    path('widget-describe', 'Describe it (AI)', 'describe'),
    path('widget-paste', WIDGET_SLASH_PASTE_ROW_TITLE, 'paste'),
    path('widget-agent-output', WIDGET_SLASH_AGENT_OUTPUT_ROW_TITLE, 'agent_output'),
  ]
}

/** With a line below it for what is written next, unless text already follows the command. */
function insertBlock(type: string, attrs?: Record<string, string>): SuggestionRow['run'] {
  return (editor, range) => {
    // Measured before the deletion, while `range.to` still fits the document. In "Above /divider"
    // the offset and the size are both 14, so a paragraph is added. With "Below" behind the
    // command the size is 19, and that text becomes the next line by itself.
    const { parent, parentOffset } = editor.state.doc.resolve(range.to)
    const line = parentOffset === parent.content.size ? [{ type: 'paragraph' }] : []
    return inPlaceOfQuery((chain) => chain.insertContent([{ type, attrs }, ...line]))(editor, range)
  }
}

function headingItem(level: 1 | 2 | 3, description: string): SuggestionRow {
  return {
    key: `h${level}`,
    title: `Heading ${level}`,
    description,
    glyph: `H${level}`,
    shortcut: '#'.repeat(level),
    run: inPlaceOfQuery((chain) => chain.setHeading({ level })),
  }
}

/**
 * Focus, deletion and command share one chain, so they are dispatched as one transaction and the
 * command acts on the block without the query.
 */
function inPlaceOfQuery(command: (chain: ChainedCommands) => ChainedCommands): SuggestionRow['run'] {
  return (editor, range) => command(editor.chain().focus().deleteRange(range)).run()
}

/** Deletes the query last: after a deletion, the library no longer lifts a line out of an outermost list. */
function toggleList(toggle: 'toggleBulletList' | 'toggleOrderedList'): SuggestionRow['run'] {
  // The toggle may shift the query, so both ends are mapped through the steps taken so far.
  // Wrapping a first paragraph in a list puts two opening tokens before it, which moves position 1
  // to 3.
  return (editor, { from, to }) =>
    editor
      .chain()
      .focus()
      [toggle]()
      .command(({ tr, commands }) => commands.deleteRange({ from: tr.mapping.map(from), to: tr.mapping.map(to) }))
      .run()
}
